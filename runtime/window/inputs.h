// Controls for typing and choosing, besides the DataWindow. Only the user's own changes cause events.
#pragma once

#include <QCalendarWidget>
#include <QComboBox>
#include <QLineEdit>
#include <QPointer>
#include <QScrollBar>
#include <QSpinBox>

#include "runtime/window/control.h"

class LineEdit : public Control<QLineEdit> {
 public:
  LineEdit(QWidget& owner, const char* name, const Place& place, QWidget* parent = nullptr);
  std::vector<const char*> events() const override {
    return {"clicked()",
            "changed()",      // at every change of the text
            "key(int,int)"};  // key and flags; if the function returns 1, the field ignores the key
  }
  Text text() const { return QLineEdit::text(); }
  void set_text(const Text& text) { setText(text.text()); }

 protected:
  void mousePressEvent(QMouseEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;
};

// A field for a whole number between limits, with arrows. A text such as "2-3" is refused as a whole, with a
// message: without the dash it would be 23.
class NumberField : public Control<QSpinBox> {
 public:
  NumberField(QWidget& owner, const char* name, int lowest, int highest, const Place& place,
              QWidget* parent = nullptr);
  std::vector<const char*> events() const override { return {"changed()"}; }
  Number value() const { return QSpinBox::value(); }
  void set_value(const Number& value);
  void take_focus() {  // selects the number, so that the next digit replaces it
    Control::take_focus();
    selectAll();
  }

 protected:
  void keyPressEvent(QKeyEvent* event) override;
  void focusInEvent(QFocusEvent* event) override;
  QValidator::State validate(QString& text, int& cursor) const override;
  int valueFromText(const QString& text) const override;

 private:
  void refuse();

  int told_ = 0;
  // The number before the user typed: it replaces a refused text, and an empty one.
  int former_ = 0;
};

class Choices;

class DropDownList : public Control<QComboBox> {
 public:
  DropDownList(QWidget& owner, const char* name, const std::vector<Text>& items, const Place& place,
               QWidget* parent = nullptr);
  ~DropDownList() override;
  std::vector<const char*> events() const override { return {"selectionchanged(int)"}; }  // the new entry
  void select(int number) { setCurrentIndex(number - 1); }                                // from 1; 0 = none
  int selected() const { return currentIndex() + 1; }

 protected:
  void keyPressEvent(QKeyEvent* event) override;
  void focusOutEvent(QFocusEvent* event) override;

 private:
  QString typed_;  // letters typed to find an entry
  int former_ = 0;
  std::unique_ptr<Choices> choices_;
};

// Arrows and clicks beside the slider only send events: the program moves the slider.
class ScrollBar : public Control<QScrollBar> {
 public:
  ScrollBar(QWidget& owner, const char* name, int lowest, int highest, const Place& place,
            QWidget* parent = nullptr);
  std::vector<const char*> events() const override {
    // moved(): the user drags the slider.
    return {"lineleft()", "lineright()", "pageleft()", "pageright()", "moved()"};
  }
  int position() const { return sliderPosition(); }  // also while the user drags the slider
  void set_position(int position) { setValue(position); }
};

class TypedLine;

// Shows a month to choose a day from. Today is circled, and the button below the days returns to it. A day
// can also be typed, as in date fields: 20, 20/5 or 200524.
class MonthCalendar : public Control<QCalendarWidget> {
 public:
  MonthCalendar(QWidget& owner, const char* name, const Place& place, QWidget* parent = nullptr);
  std::vector<const char*> events() const override {
    return {"datechanged()", "doubleclicked()"};
  }  // Enter causes doubleclicked, too
  Date date() const { return selectedDate(); }
  void set_date(const Date& date) { setSelectedDate(date.date()); }
  // A date typed without its year means the latest one up to `day`; by default, the one nearest to the chosen
  // month.
  void set_last_meant(const Date& day) { last_meant_ = day.date(); }
  // Whether the user has typed the chosen day without its year, as "15/3". "15" is a day of the shown month.
  bool lacks_year() const { return selectedDate() == without_year_; }

 protected:
  void paintCell(QPainter* painter, const QRect& place, QDate day) const override;
  bool eventFilter(QObject* receiver, QEvent* event) override;

 private:
  bool type(QKeyEvent& key);

  QDate last_meant_;
  QDate without_year_;            // the last day that was typed without its year
  bool has_clicked_day_ = false;  // whether the last click was on a day
  QWidget* today_;
  QPointer<TypedLine> typed_;  // the field for typing a day; covers the button for today
};
