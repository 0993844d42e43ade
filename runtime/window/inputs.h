// What the user types into or chooses from, outside of DataWindows. Only what he does himself raises their
// events.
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
            "key(int,int)"};  // key and flags, before the field has it; 1 consumes it
  }
  Text text() const { return QLineEdit::text(); }
  void set_text(const Text& text) { setText(text.text()); }

 protected:
  void mousePressEvent(QMouseEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;
};

// A whole number between limits, with arrows. Of a text that is none, such as "2-3", it takes nothing and
// says so: without the dash it would be another number.
class NumberField : public Control<QSpinBox> {
 public:
  NumberField(QWidget& owner, const char* name, int lowest, int highest, const Place& place,
              QWidget* parent = nullptr);
  std::vector<const char*> events() const override { return {"changed()"}; }
  Number value() const { return QSpinBox::value(); }
  void set_value(const Number& value);
  void take_focus() {  // the next digit takes the number's place
    Control::take_focus();
    selectAll();
  }

 protected:
  void keyPressEvent(QKeyEvent* event) override;
  void focusInEvent(QFocusEvent* event) override;
  QValidator::State validate(QString& text, int& cursor) const override;

 private:
  void refuse();

  int told_ = 0;
  int former_ = 0;  // before the typing
};

class Choices;

class DropDownList : public Control<QComboBox> {
 public:
  DropDownList(QWidget& owner, const char* name, const std::vector<Text>& items, const Place& place,
               QWidget* parent = nullptr);
  ~DropDownList() override;
  std::vector<const char*> events() const override { return {"selectionchanged(int)"}; }  // its number
  void select(int number) { setCurrentIndex(number - 1); }                                // from 1; 0 = none
  int selected() const { return currentIndex() + 1; }

 protected:
  void keyPressEvent(QKeyEvent* event) override;
  void focusOutEvent(QFocusEvent* event) override;

 private:
  QString typed_;  // to find an entry
  int former_ = 0;
  std::unique_ptr<Choices> choices_;
};

// Steps do nothing by themselves.
class ScrollBar : public Control<QScrollBar> {
 public:
  ScrollBar(QWidget& owner, const char* name, int lowest, int highest, const Place& place,
            QWidget* parent = nullptr);
  std::vector<const char*> events() const override {
    return {"lineleft()", "lineright()", "pageleft()", "pageright()", "moved()"};  // the last while he drags
  }
  int position() const { return sliderPosition(); }  // also while he drags
  void set_position(int position) { setValue(position); }
};

class TypedLine;

// A month to choose a day from; today is circled, and the line below the days goes back to it. The day may be
// typed as in the fields for dates: 20, 20/5 or 200524.
class MonthCalendar : public Control<QCalendarWidget> {
 public:
  MonthCalendar(QWidget& owner, const char* name, const Place& place, QWidget* parent = nullptr);
  std::vector<const char*> events() const override {
    return {"datechanged()", "doubleclicked()"};
  }  // or Enter
  Date date() const { return selectedDate(); }
  void set_date(const Date& date) { setSelectedDate(date.date()); }
  // The last day that may be meant without its year. Else it is near the chosen one.
  void set_last_meant(const Date& day) { last_meant_ = day.date(); }

 protected:
  void paintCell(QPainter* painter, const QRect& place, QDate day) const override;
  bool eventFilter(QObject* receiver, QEvent* event) override;

 private:
  bool type(QKeyEvent& key);

  QDate last_meant_;
  QWidget* today_;
  QPointer<TypedLine> typed_;  // over the line for today
};
