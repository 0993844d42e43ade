// The functions that the program's code and its expressions share, with the same names.
// They return null if an argument that they need is null.
#pragma once

#include "runtime/values/value.h"

// Texts. Positions count from 1.
Value upper(const Value& text);
Value lower(const Value& text);
Value wordcap(const Value& text);  // first letter of each word upper, the rest lower
Value left(const Value& text, const Value& count);
Value right(const Value& text, const Value& count);
Value mid(const Value& text, const Value& start);
Value mid(const Value& text, const Value& start, const Value& count);
Value trim(const Value& text);
Value righttrim(const Value& text);
Value fill(const Value& text, const Value& length);  // the text, repeated until it has `length` characters
Value space(const Value& length);
Value replace(const Value& text, const Value& from, const Value& to);  // replaces every occurrence of `from`
Value len(const Value& text);
Value pos(const Value& text, const Value& sought);  // 0 if `text` doesn't contain `sought`
// Returns a text to sort by, so that texts with a number at the beginning come first, in the order of this
// number: 99, 100, 100-A, A-1.
Value bynumber(const Value& text);
Value plaincode(const Value& text);  // the text in capitals, without dashes and leading zeros: 576937K
// Whether the text contains the pattern; see runtime/values/pattern.h. Accents don't count.
Value match(const Value& text, const Value& pattern);

// Returns a value as text, through a display format if there is one.
Value string(const Value& value);
Value string(const Value& value, const Value& format);

// Functions for numbers.
Value abs(const Value& number);
Value round(const Value& number, const Value& places);
Value mod(const Value& number, const Value& divisor);
Value integer(const Value& number);  // fraction cut toward zero
bool is_number(const Value& value);  // a number, or a text that reads as one

// Dates. A text that holds no date reads as 01/01/1900.
Value date(const Value& text);
Value date(int year, int month, int day);
Value time(const Value& text);
Value year(const Value& date);
Value month(const Value& date);
Value day(const Value& date);
bool is_date(const Value& value);
Value today();
Value now();  // the date with the time

// A colour as the books store it: red + 256 × green + 65536 × blue.
Value rgb(const Value& red, const Value& green, const Value& blue);

inline Value coalesce(const Value& value, const Value& other) { return value.is_null() ? other : value; }
