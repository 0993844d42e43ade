// Uses a window as its user would: types, presses keys, clicks and reads. A test fails if it does something
// that the user can't, such as typing into a field that is hidden, locked or missing.
#pragma once

#include <gtest/gtest.h>

#include <QPointer>

#include "runtime/window/datawindow.h"
#include "runtime/window/keys.h"

// Prints texts readably when a comparison fails.
inline void PrintTo(const QString& text, std::ostream* out) { *out << '"' << text.toStdString() << '"'; }

class Linea;

class Ventana {
 public:
  explicit Ventana(Window* ventana) : ventana_(ventana) {}
  Window* operator->() const { return ventana_; }

  // Types into a field of the window, or of the current row of one of its DataWindows. `campo` is the name or
  // the title of the field.
  Ventana& escribir(const Name& campo, const QString& texto);
  Ventana& tecla(int tecla, int flags = 0);
  Ventana& teclear(const QString& texto, Qt::KeyboardModifiers con = {});  // types at the cursor
  // Types into one field after another, with Enter after each.
  Ventana& llenar(const QStringList& campos);
  // Presses the button with this name, text or tooltip.
  Ventana& pulsar(const QString& boton);
  // Clicks a field, or anything else that a DataWindow draws. Row 0 is the current row.
  Ventana& clic(const Name& objeto, int fila = 0);
  Ventana& doble_clic(const Name& objeto, int fila = 0);
  // Types into the first field of the last line of the window's list, and returns that line.
  Linea linea(const QString& texto);

  QString titulo() const;
  QString texto(const Name& control) const;  // `control` may be a label, a button or a field
  QString celda(const Name& objeto, int fila = 0) const;
  int filas(const Name& datawindow = "dw_1") const;
  bool abierta() const { return ventana_ && !ventana_->is_closed(); }
  Message respuesta() const;  // the answer with which the window has closed

  bool pide(const Name& campo) const;  // whether the field is shown, even if it is locked

  // Whether the window has a button or a row with this text.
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
  std::vector<DataWindow*> datawindows() const;  // only visible DataWindows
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
  // Types an amount and ends the line with Enter.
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

// Processes all pending events, without waiting for new ones.
void esperar();
