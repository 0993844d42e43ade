// A window as its user has it before him: he types, presses keys, clicks and reads. What he couldn't do,
// because a field is hidden, locked or not there, fails the test.
#pragma once

#include <gtest/gtest.h>

#include <QPointer>

#include "runtime/window/datawindow.h"
#include "runtime/window/keys.h"

// So that a failed comparison can be read.
inline void PrintTo(const QString& text, std::ostream* out) { *out << '"' << text.toStdString() << '"'; }

class Linea;

class Ventana {
 public:
  explicit Ventana(Window* ventana) : ventana_(ventana) {}
  Window* operator->() const { return ventana_; }

  // Into a field of the window, or of the current row of one of its DataWindows, called by its name or by its
  // title.
  Ventana& escribir(const Name& campo, const QString& texto);
  Ventana& tecla(int tecla, int flags = 0);
  Ventana& teclear(const QString& texto, Qt::KeyboardModifiers con = {});  // where the cursor stands
  // Field after field, as the cursor comes to them.
  Ventana& llenar(const QStringList& campos);
  // A button by its name, by what it says or by its tip.
  Ventana& pulsar(const QString& boton);
  // A cell, or anything else that a DataWindow draws; row 0 is the current one.
  Ventana& clic(const Name& objeto, int fila = 0);
  Ventana& doble_clic(const Name& objeto, int fila = 0);
  // The last line of the list that one types into, begun with its first field.
  Linea linea(const QString& texto);

  QString titulo() const;
  QString texto(const Name& control) const;  // of a label, a button or a field
  QString celda(const Name& objeto, int fila = 0) const;
  int filas(const Name& datawindow = "dw_1") const;
  bool abierta() const { return ventana_ && !ventana_->is_closed(); }
  Message respuesta() const;  // of a response window that has closed

  bool pide(const Name& campo) const;  // whether it is shown, open or locked

  // Whether something with this text can be chosen: a button, or a row that shows it.
  bool ofrece(const QString& texto) const;
  Ventana& elegir(const QString& texto);

  Ventana& cerrar();
  const Ventana& foto(const QString& archivo) const;

 private:
  friend class Linea;
  struct Celda {
    DataWindow* datawindow = nullptr;
    int fila = 0;
  };
  Name nombre_de(const Name& campo) const;

  bool activar();
  QWidget* control(const Name& nombre) const;
  QAbstractButton* boton(const QString& boton) const;
  std::vector<DataWindow*> datawindows() const;  // those in view
  Celda con_objeto(const Name& objeto, int fila) const;
  Celda con_texto(const QString& texto) const;
  Ventana& escribir(const Celda& celda, const Name& campo, const QString& texto);
  Ventana& clic(const Celda& celda, const Name& objeto, bool doble);
  Ventana& clic(QWidget& control, QPoint punto, bool doble);

  QPointer<Window> ventana_;
};

// One line of a list, typed field by field: hoja.linea("1-01-001").debe("1120.00").
class Linea {
 public:
  Linea(Ventana& ventana, DataWindow& lista, int fila) : ventana_(ventana), lista_(lista), fila_(fila) {}

  Linea& escribir(const Name& campo, const QString& texto);
  // An amount ends the line.
  void debe(const QString& cantidad) { terminar("debe", cantidad); }
  void haber(const QString& cantidad) { terminar("haber", cantidad); }

 private:
  void terminar(const Name& campo, const QString& cantidad) {
    escribir(campo, cantidad);
    ventana_.tecla(Key::Enter);
  }

  Ventana& ventana_;
  DataWindow& lista_;
  int fila_;
};

// Lets the program do all that is due, without waiting for anything.
void esperar();
