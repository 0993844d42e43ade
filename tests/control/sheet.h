// A window with a form above a list, like most windows of the program. It records the events that it gets,
// and answers them as the test says.
#pragma once

#include <functional>

#include "tests/driver/ventana.h"

class w_sheet : public Window {
  Q_OBJECT

 public:
  w_sheet() : Window(Kind::Main, "Prueba", 2600, 2400) {}

  DataWindow dw_1{*this, "dw_1", "", {9, 8, 2500, 900}};
  DataWindow dw_2{*this, "dw_2", "", {9, 920, 2500, 1300}};

  std::function<int(const QString& column, const QString& data)> changing;  // runs at the event itemchanged
  std::function<int(int key)> key;                                          // runs at the event ue_tecla
  int silent = 0;                                                           // 1: a refusal shows no message
  // Accepts the form's text when the form loses the focus.
  bool checks_form = false;
  QStringList told;

 public slots:
  int dw_1_itemchanged(int row, Text column, Text data) { return dw_2_itemchanged(row, column, data); }
  int dw_2_itemchanged(int, Text column, Text data);
  int dw_2_itemerror(int, Text column, Text data);
  int dw_1_textrefused(Text help) { return dw_2_textrefused(help); }
  int dw_2_textrefused(Text help);
  void dw_2_rowfocuschanged(int row) { told += "row " + QString::number(row); }
  void dw_2_itemfocuschanged(int, Text column) { told += "cell " + column.text(); }
  void dw_2_doubleclicked(int row) { told += "double click " + QString::number(row); }
  void dw_2_clicked(int row, Text object) { told += "clicked " + QString::number(row) + ' ' + object.text(); }
  void dw_2_buttonclicked(int row, Text name) {
    told += "button " + QString::number(row) + ' ' + name.text();
  }
  void dw_1_losefocus() {
    if (checks_form) dw_1.accept();
  }
  void dw_2_losefocus() { dw_2.accept(); }
  int dw_1_ue_tecla(int pressed, int flags) { return dw_2_ue_tecla(pressed, flags); }
  int dw_2_ue_tecla(int pressed, int) { return key ? key(pressed) : 0; }
};

// Opens the sheet for each test, and closes it afterwards.
class ControlTest : public testing::Test {
 protected:
  ControlTest();
  ~ControlTest() override;

  // Parses a definition and shows it in `datawindow`.
  static void show(DataWindow& datawindow, const QString& source);

  w_sheet* sheet;
  Ventana window{nullptr};
  QStringList messages;  // error messages that the user would see
};

// The lines of a journal entry: account code, description, debit, credit and date.
extern const char* const journal_lines;
