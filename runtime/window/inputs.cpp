// Fields tell their owner what the user did.
#include "runtime/window/inputs.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLayout>
#include <QPainter>
#include <QPushButton>
#include <QSignalBlocker>
#include <algorithm>

#include "runtime/database/faults.h"
#include "runtime/values/reading.h"
#include "runtime/window/editing/choices.h"
#include "runtime/window/editing/figureline.h"
#include "runtime/window/editing/typedline.h"
#include "runtime/window/keys.h"

LineEdit::LineEdit(QWidget& owner, const char* name, const Place& place, QWidget* parent)
    : Control(owner, name, place, parent) {
  connect(this, &QLineEdit::textEdited, this, [this](const QString& typed) {
    const Typing::Line line = in_one_line({typed, cursorPosition()});
    if (isRedoAvailable()) {
      deselect();  // Undo has selected the text, and the next letter would replace it
    } else if (line.text != typed) {
      const QSignalBlocker quiet(this);
      undo();  // takes back the pasted text, so that the user's Undo leads to the text before it
      selectAll();
      insert(line.text);
      setCursorPosition(line.cursor);
    }
    tell("changed");
  });
}

void LineEdit::mousePressEvent(QMouseEvent* event) {
  QLineEdit::mousePressEvent(event);
  tell("clicked");
}

void LineEdit::keyPressEvent(QKeyEvent* event) {
  if (is_lost_digit(*event)) return;
  const QPointer<LineEdit> alive(this);
  if (tell("key", key_code(*event), key_flags(*event)) != 0 || !alive) return;
  QLineEdit::keyPressEvent(event);
}

NumberField::NumberField(QWidget& owner, const char* name, int lowest, int highest, const Place& place,
                         QWidget* parent)
    : Control(owner, name, place, parent) {
  setLineEdit(new FigureLine(this));
  setRange(lowest, highest);
  setValue(QSpinBox::value());  // shows the number in the new FigureLine
  told_ = QSpinBox::value();
  // Qt sends this signal at every Enter, but `changed` only reports a new number.
  connect(this, &QSpinBox::valueChanged, this, [this](int value) {
    if (std::exchange(told_, value) != value) tell("changed");
  });
  // refuse() replaces the text, so it runs after QLineEdit has handled the key, but before the next key.
  connect(lineEdit(), &QLineEdit::inputRejected, this, [this] { post(*this, [this] { refuse(); }); });
}

void NumberField::keyPressEvent(QKeyEvent* event) {
  if (!is_lost_digit(*event)) QSpinBox::keyPressEvent(event);
}

void NumberField::focusInEvent(QFocusEvent* event) {
  former_ = QSpinBox::value();
  const Qt::FocusReason reason = event->reason();
  const bool goes_on = reason == Qt::ActiveWindowFocusReason || reason == Qt::PopupFocusReason;
  if (!goes_on) lineEdit()->setModified(false);
  QSpinBox::focusInEvent(event);
  if (reason == Qt::MouseFocusReason) selectAll();  // selects the number even after a click on its border
}

// Accepts only digits. Qt itself would drop a typed blank, and turn "2 3" into 23.
QValidator::State NumberField::validate(QString& text, int& cursor) const {
  const bool is_number = std::ranges::all_of(text, [](QChar sign) { return sign.isDigit(); });
  const bool fits = is_number && QSpinBox::validate(text, cursor) != QValidator::Invalid;
  return fits ? QValidator::Acceptable : QValidator::Invalid;
}

// An empty field, or a number that is too low, stands for the number before the user typed. Qt itself would
// return the last digits that he has deleted.
int NumberField::valueFromText(const QString& text) const {
  return text.isEmpty() || text.toInt() < minimum() ? former_ : text.toInt();
}

void NumberField::refuse() {
  setValue(former_);
  selectAll();
  report_fault("Lo que tecleó no se ingresó",
               QString("Aquí va un número de %1 a %2.").arg(minimum()).arg(maximum()));
}

void NumberField::set_value(const Number& value) {
  const QSignalBlocker quiet(this);
  setValue(value);
  former_ = told_ = QSpinBox::value();
}

DropDownList::DropDownList(QWidget& owner, const char* name, const std::vector<Text>& items,
                           const Place& place, QWidget* parent)
    : Control(owner, name, place, parent) {
  for (const Text& item : items) addItem(item.text());
  connect(this, &QComboBox::activated, this, [this](int index) { tell("selectionchanged", index + 1); });
}

DropDownList::~DropDownList() = default;

// Typed letters find an entry, as in a DataWindow's drop-down lists. If none fits, the former entry stays.
void DropDownList::keyPressEvent(QKeyEvent* event) {
  if (is_lost_digit(*event)) return;
  const QString letter = event->text();
  if (letter.isEmpty() || !letter[0].isPrint() || letter == u" ") {
    typed_.clear();
    return QComboBox::keyPressEvent(event);
  }
  if (typed_.isEmpty()) {
    former_ = selected();
    QStringList texts;
    for (int i = 0; i < count(); ++i) texts << itemText(i);
    choices_ = std::make_unique<Choices>(texts);
  }
  typed_ += letter;
  const int found = choices_->find(typed_), shown = selected();
  if (found == 0) QApplication::beep();
  select(found > 0 ? found : former_);
  if (selected() != shown) tell("selectionchanged", selected());
}

void DropDownList::focusOutEvent(QFocusEvent* event) {
  typed_.clear();
  QComboBox::focusOutEvent(event);
}

ScrollBar::ScrollBar(QWidget& owner, const char* name, int lowest, int highest, const Place& place,
                     QWidget* parent)
    : Control(owner, name, place, parent) {
  setOrientation(Qt::Horizontal);
  setRange(lowest, highest);
  setSingleStep(0);
  setPageStep(0);
  connect(this, &QAbstractSlider::actionTriggered, this, [this](int action) {
    switch (action) {
      case SliderSingleStepSub: tell("lineleft"); break;
      case SliderSingleStepAdd: tell("lineright"); break;
      case SliderPageStepSub: tell("pageleft"); break;
      case SliderPageStepAdd: tell("pageright"); break;
      default: break;
    }
  });
  connect(this, &QAbstractSlider::sliderMoved, this, [this] { tell("moved"); });
}

MonthCalendar::MonthCalendar(QWidget& owner, const char* name, const Place& place, QWidget* parent)
    : Control(owner, name, place, parent) {
  setLocale(QLocale(QLocale::Spanish, QLocale::Guatemala));
  setVerticalHeaderFormat(NoVerticalHeader);
  setStyleSheet("QToolButton::menu-indicator { image: none; }");  // hides an arrow that looks like a comma
  for (const Qt::DayOfWeek day : {Qt::Saturday, Qt::Sunday}) setWeekdayTextFormat(day, {});
  auto* today = new QPushButton("&Hoy: " + Value(QDate::currentDate()).text(), this);
  today->setFlat(true);
  layout()->addWidget(today);
  connect(today, &QPushButton::clicked, this, [this] {
    delete typed_;
    set_date(QDate::currentDate());
    setFocus();
    tell("datechanged");
  });
  today_ = today;
  connect(this, &QCalendarWidget::clicked, this, [this] {
    has_clicked_day_ = true;
    delete typed_;
    tell("datechanged");
  });
  connect(this, &QCalendarWidget::activated, this, [this] { tell("doubleclicked"); });
  // The chosen day moves to the month shown, so that it is always in view.
  connect(this, &QCalendarWidget::currentPageChanged, this, [this](int year, int month) {
    const QDate day = selectedDate();
    setSelectedDate(day.addMonths(12 * (year - day.year()) + month - day.month()));
  });
  setDateEditEnabled(false);  // Qt's own field for dates doesn't accept 20/05/2024
  for (QWidget* part : findChildren<QWidget*>()) part->installEventFilter(this);
}

// Handles the calendar's keys, and drops the mouse wheel, which would choose another month. While a year is
// typed, Qt sends the events of the whole program here, so keys for other fields are ignored.
bool MonthCalendar::eventFilter(QObject* receiver, QEvent* event) {
  if (event->type() == QEvent::Wheel) return true;
  if (event->type() == QEvent::MouseButtonPress) has_clicked_day_ = false;
  // The first click on a grey day turns to that day's month, so the second click lies over another day. Qt
  // would ignore it.
  if (event->type() == QEvent::MouseButtonDblClick && has_clicked_day_) return tell("doubleclicked"), true;
  if (receiver != focusProxy()) return QCalendarWidget::eventFilter(receiver, event);
  if (event->type() == QEvent::FocusOut) delete typed_;
  return (event->type() == QEvent::KeyPress && type(static_cast<QKeyEvent&>(*event))) ||
         QCalendarWidget::eventFilter(receiver, event);
}

bool MonthCalendar::type(QKeyEvent& key) {
  if (is_lost_digit(key)) return true;
  const bool is_part = key.text().size() == 1 && QStringView(u"0123456789/-.").contains(key.text());
  if (is_part && !typed_) {
    DatesMeant meant = DatesMeant::near(selectedDate());
    if (last_meant_.isValid()) meant.last = last_meant_;
    typed_ = new TypedLine(this, typing_for({}, {Value::Kind::Date}, {}, meant));
    typed_->setFocusPolicy(Qt::NoFocus);
    typed_->setContextMenuPolicy(Qt::NoContextMenu);  // a menu would take the focus, and so end the typing
    typed_->setAlignment(Qt::AlignCenter);
    typed_->setGeometry(today_->geometry());
    typed_->show();
  }
  if (!typed_) return false;
  const int code = key_code(key);
  const bool changes = is_part || code == Key::Backspace;
  if (changes) QCoreApplication::sendEvent(typed_, &key);
  const std::optional<QDate> day = read_date(typed_->plain());
  if (day) setSelectedDate(*day);
  without_year_ = typed_->text().count(u'/') == 1 ? selectedDate() : QDate();
  if (changes) return true;
  if (code == Key::Enter && !day && !typed_->text().isEmpty()) return QApplication::beep(), true;
  // Enter ends the typing, and so do arrows and the like, which move on from the typed day. Other keys don't,
  // such as Shift, which Spanish keyboards need for a slash.
  if (code == Key::Enter || (code >= Key::PageUp && code <= Key::Down)) delete typed_;
  return false;
}

void MonthCalendar::paintCell(QPainter* painter, const QRect& place, QDate day) const {
  QCalendarWidget::paintCell(painter, place, day);
  if (day != QDate::currentDate()) return;
  painter->save();
  painter->setRenderHint(QPainter::Antialiasing);
  painter->setPen(QPen(Qt::red, 1.5));
  painter->setBrush(Qt::NoBrush);
  painter->drawEllipse(QRectF(place).adjusted(2, 1, -2, -1));
  painter->restore();
}
