// Sends a window the same keys and clicks that the desktop would send it.
#include "tests/driver/ventana.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QLabel>
#include <QLineEdit>
#include <QTabBar>
#include <QTest>

namespace {

// Finds controls and DataWindow fields by name, title or shown text, and drives them with
// synthetic key and mouse events. Typing into a field first clicks it, so the program's own focus
// and row changes run before the keys arrive. After sending input, the methods let esperar() drain
// the event queue, so the next step sees the settled window. A key or click may close or destroy
// the window, which is why abierta() is asked again before the pointer is used. What can't be
// found or done is recorded as a test failure and the test goes on; only linea() throws.
QString sin_marca(QString texto) { return texto.remove(u'&'); }

bool es_del_teclado_numerico(int codigo) { return codigo >= Key::Multiply && codigo <= Key::Divide; }

// Returns Qt's key for one of the program's key codes.
Qt::Key tecla_de(int codigo) {
  // The keypad codes are mapped by their distance from Multiply, so Multiply gives Key_Asterisk.
  // This holds only while the codes up to Divide follow the order of Qt's keys from the asterisk
  // on.
  if (es_del_teclado_numerico(codigo)) return Qt::Key(codigo - Key::Multiply + Qt::Key_Asterisk);
  // Inverts key_code() by trying Qt's special keys in turn, so there is no second table to keep in
  // step with it. The first key that gives the code wins.
  for (int tecla = Qt::Key_Escape; tecla <= Qt::Key_F12; ++tecla)
    if (key_code(QKeyEvent(QEvent::KeyPress, tecla, Qt::NoModifier)) == codigo) return Qt::Key(tecla);
  return Qt::Key(codigo);  // a letter, a digit or a space
}

// Removes the key from the end of a tooltip such as "Agregar (F4)".
QString sin_tecla(const QString& tip) { return tip.endsWith(u')') ? tip.section(" (", 0, -2) : tip; }

QString texto_de(const QWidget& control) {
  // The first property that the control has decides, even if its text is empty. A "&" is removed
  // from whatever is found, also from text typed into a field.
  for (const char* propiedad : {"text", "title", "currentText"})
    if (const QVariant texto = control.property(propiedad); texto.isValid())
      return sin_marca(texto.toString());
  return {};
}

}  // namespace

void esperar() {
  // Limited, so that a program that never comes to rest fails the test instead of blocking it.
  for (int vueltas = 0; vueltas < 10'000; ++vueltas) {
    // processEvents() doesn't carry out deferred deletes. Without this line, widgets given to
    // deleteLater() would still turn up in findChildren().
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    // Returns false once a pass finds nothing to do, which ends the wait. No flag asks it to block
    // for new events.
    if (!QAbstractEventDispatcher::instance()->processEvents(QEventLoop::AllEvents)) return;
  }
  ADD_FAILURE() << "The program doesn't come to rest";
}

// ---- finding things in the window

QWidget* Ventana::control(const Name& nombre) const {
  if (!abierta()) return nullptr;
  // Hidden controls are found too, unlike in boton(), so a caller that needs a usable control must
  // check that itself.
  for (auto* control : ventana_->findChildren<QWidget*>())
    if (!control->objectName().isEmpty() && Name(control->objectName()) == nombre) return control;
  return nullptr;
}

QAbstractButton* Ventana::boton(const QString& boton) const {
  if (!abierta()) return nullptr;
  // The first visible button whose name, text or tooltip matches wins. A disabled one is returned
  // as well, and pulsar() turns it down.
  for (auto* uno : ventana_->findChildren<QAbstractButton*>())
    if (uno->isVisible() && (Name(uno->objectName()) == Name(boton) || texto_de(*uno) == boton ||
                             sin_tecla(uno->toolTip()) == boton))
      return uno;
  return nullptr;
}

std::vector<DataWindow*> Ventana::datawindows() const {
  std::vector<DataWindow*> visibles;
  if (!abierta()) return visibles;
  for (auto* datawindow : ventana_->findChildren<DataWindow*>())
    if (datawindow->isVisible()) visibles.push_back(datawindow);
  return visibles;
}

// Row 0 stands for the current row, raised to 1 if the DataWindow reports none. A result without a
// DataWindow means that no visible one has the object.
Ventana::Celda Ventana::con_objeto(const Name& objeto, int fila) const {
  for (DataWindow* datawindow : datawindows())
    if (datawindow->object(objeto).exists())
      return {datawindow, fila ? fila : std::max(1, datawindow->row())};
  return {};
}

// Returns the name of a field. `campo` may also be its title, the text beside it.
Name Ventana::nombre_de(const Name& campo) const {
  // Each DataWindow is searched by name and then by title before the next one, so a title in the
  // first wins over a name in the second. Titles count only for objects with a tab order above 0.
  // A text that matches neither comes back unchanged, so that the caller can still look for a
  // control or report it.
  for (DataWindow* datawindow : datawindows()) {
    if (datawindow->object(campo).exists()) return campo;
    for (const DrawingObject& objeto : datawindow->definition().objects)
      if (objeto.tab > 0 && Name(datawindow->definition().title_of(objeto.name)) == campo) return objeto.name;
  }
  return campo;
}

// Compares the whole text as it is displayed, not the stored value, and looks only at the detail
// band. With duplicates, the topmost row of the first DataWindow is returned.
Ventana::Celda Ventana::con_texto(const QString& texto) const {
  for (DataWindow* datawindow : datawindows())
    for (int fila = 1; fila <= datawindow->row_count(); ++fila)
      for (const DrawingObject& objeto : datawindow->definition().objects)
        if (objeto.band == Band::Detail && datawindow->shown_text(fila, objeto) == texto)
          return {datawindow, fila};
  return {};
}

// ---- reading

QString Ventana::titulo() const { return abierta() ? ventana_->windowTitle() : QString(); }

QString Ventana::texto(const Name& control) const {
  const QWidget* encontrado = this->control(control);
  if (!encontrado) ADD_FAILURE() << "There is no " << control.folded().toStdString();
  return encontrado ? texto_de(*encontrado) : QString();
}

QString Ventana::celda(const Name& objeto, int fila) const {
  const Celda celda = con_objeto(objeto, fila);
  if (celda.datawindow)
    return celda.datawindow->shown_text(celda.fila, *celda.datawindow->object(objeto).operator->());
  ADD_FAILURE() << "No DataWindow shows " << objeto.folded().toStdString();
  return {};
}

int Ventana::filas(const Name& datawindow) const {
  for (const DataWindow* uno : datawindows())
    if (Name(uno->objectName()) == datawindow) return uno->row_count();
  ADD_FAILURE() << "There is no " << datawindow.folded().toStdString();
  return 0;
}

// Gives an empty Message while the window is open, and also after it has been destroyed, because
// the QPointer is null by then.
Message Ventana::respuesta() const {
  return ventana_ && ventana_->is_closed() ? ventana_->answer() : Message();
}

const Ventana& Ventana::foto(const QString& archivo) const {
  if (!abierta() || !ventana_->grab().save(archivo)) ADD_FAILURE() << "No picture " << archivo.toStdString();
  return *this;
}

// ---- keys and clicks

// Activates the window, as the desktop does when a dialog in front of it closes.
bool Ventana::activar() {
  if (!abierta()) {
    ADD_FAILURE() << "The window is closed";
    return false;
  }
  if (!ventana_->isActiveWindow()) ventana_->activateWindow();
  esperar();
  return true;
}

Ventana& Ventana::tecla(int tecla, int flags) {
  if (!activar()) return *this;
  const Qt::KeyboardModifiers modificadores =
      (flags & Key::Shift ? Qt::ShiftModifier : Qt::NoModifier) |
      (flags & Key::Ctrl ? Qt::ControlModifier : Qt::NoModifier) |
      (es_del_teclado_numerico(tecla) ? Qt::KeypadModifier : Qt::NoModifier);
  // The key goes to the native window of the top-level widget, not to a control, so Qt itself
  // delivers it to whatever has the focus.
  QTest::keyClick(ventana_->window()->windowHandle(), tecla_de(tecla), modificadores);
  esperar();
  return *this;
}

Ventana& Ventana::teclear(const QString& texto, Qt::KeyboardModifiers con) {
  if (!activar()) return *this;
  for (const QChar letra : texto) {
    // A letter can trigger something that closes the window. The remaining letters are then
    // dropped, as the next line would use a window that is gone.
    if (!abierta()) break;
    QTest::sendKeyEvent(QTest::Click, ventana_->window()->windowHandle(), Qt::Key(letra.toUpper().unicode()),
                        letra, con);
  }
  esperar();
  return *this;
}

Ventana& Ventana::llenar(const QStringList& campos) {
  for (const QString& texto : campos) teclear(texto).tecla(Key::Enter);
  return *this;
}

Ventana& Ventana::clic(QWidget& control, QPoint punto, bool doble) {
  QWindow* ventana = control.window()->windowHandle();
  // The event is sent to the top-level window, so the point must be converted from the control's
  // coordinates to that window's.
  const QPoint lugar = control.mapTo(control.window(), punto);
  if (doble)
    QTest::mouseDClick(ventana, Qt::LeftButton, {}, lugar);
  else
    QTest::mouseClick(ventana, Qt::LeftButton, {}, lugar);
  esperar();
  return *this;
}

Ventana& Ventana::clic(const Celda& celda, const Name& objeto, bool doble) {
  if (celda.datawindow) {
    // Scrolling comes first because the place of a row depends on the scroll position. An empty
    // rectangle means there is nothing to click, which is reported below.
    celda.datawindow->scroll_to_row(celda.fila);
    const QRect lugar = celda.datawindow->place_of(celda.fila, objeto);
    if (!lugar.isEmpty()) return clic(*celda.datawindow->viewport(), lugar.center(), doble);
  }
  ADD_FAILURE() << "There is no " << objeto.folded().toStdString() << " to click in row " << celda.fila;
  return *this;
}

Ventana& Ventana::clic(const Name& objeto, int fila) { return clic(con_objeto(objeto, fila), objeto, false); }

Ventana& Ventana::doble_clic(const Name& objeto, int fila) {
  return clic(con_objeto(objeto, fila), objeto, true);
}

Ventana& Ventana::pulsar(const QString& boton) {
  QAbstractButton* encontrado = this->boton(boton);
  // Clicks near the left edge, because a checkbox or radio button reacts only on its mark and its text.
  if (encontrado && encontrado->isEnabled())
    return clic(*encontrado, {std::min(8, encontrado->width() / 2), encontrado->height() / 2}, false);
  ADD_FAILURE() << "There is no button " << boton.toStdString() << " to press";
  return *this;
}

// ---- typing

bool Ventana::pide(const Name& campo) const {
  const Name nombre = nombre_de(campo);
  const Celda celda = con_objeto(nombre, 0);
  // `visible` is evaluated for the current row, so the same field may be asked for in one row and
  // not in another.
  return celda.datawindow &&
         celda.datawindow->object(nombre)->visible.of(celda.datawindow->context(celda.fila)).is_true();
}

Ventana& Ventana::escribir(const Name& campo, const QString& texto) {
  const Name nombre = nombre_de(campo);
  // A DataWindow field takes precedence over a line edit. The line edit below is found by its
  // object name only, not by a title.
  if (const Celda celda = con_objeto(nombre, 0); celda.datawindow) return escribir(celda, nombre, texto);
  auto* control = qobject_cast<QLineEdit*>(this->control(campo));
  if (!control || !control->isVisible() || !control->isEnabled()) {
    ADD_FAILURE() << "There is no field " << campo.folded().toStdString() << " to type into";
    return *this;
  }
  clic(*control, control->rect().center(), false);
  // Selects the old text, so that the first typed letter replaces it.
  control->selectAll();
  teclear(texto);
  return *this;
}

Ventana& Ventana::escribir(const Celda& celda, const Name& campo, const QString& texto) {
  // `celda` must have a DataWindow: it is used below without a check. The click moves the cursor
  // as a user would, and the comparison that follows catches fields that refuse it, before keys
  // land in another field.
  clic(celda, campo, false);
  if (celda.datawindow->row() != celda.fila || Name(celda.datawindow->column_name()) != campo) {
    ADD_FAILURE() << "The cursor can't enter " << campo.folded().toStdString();
    return *this;
  }
  // Radio buttons take no text. Each press of the space bar selects the next one.
  if (const EditStyle& edicion = celda.datawindow->object(campo)->edit;
      edicion.kind == EditStyle::Kind::RadioButtons) {
    // Presses the space bar at most once for each choice, so three choices allow three presses, a
    // full round. A text that isn't among them ends the loop and fails the comparison below.
    for (std::size_t i = 0; i < edicion.codes->size() && this->celda(campo) != texto; ++i) tecla(Key::Space);
    EXPECT_EQ(this->celda(campo), texto);
    return *this;
  }
  // Starts at the first character with a length beyond the end, 106 for "120.50", so that the
  // selection covers the old text and typing replaces it.
  celda.datawindow->select_text(1, int(celda.datawindow->edit_text().text().size()) + 100);
  teclear(texto);
  return *this;
}

Linea Ventana::linea(const QString& texto) {
  const DrawingObject* primero = nullptr;
  DataWindow* lista = nullptr;
  for (DataWindow* datawindow : datawindows()) {
    const Definition& definicion = datawindow->definition();
    if (definicion.kind != Definition::Kind::List && definicion.kind != Definition::Kind::Grid) continue;
    for (const DrawingObject& objeto : definicion.objects)
      if (objeto.tab > 0 && (lista != datawindow || objeto.tab < primero->tab)) {
        lista = datawindow;
        primero = &objeto;
      }
  }
  // Throws instead of recording a failure, because a Linea holds a reference to a list and can't
  // be made without one.
  if (!lista) throw std::logic_error("The window has no list to type into");
  // Clicks below the last line. Some windows add a line when the user enters the list.
  clic(*lista->viewport(), lista->viewport()->rect().bottomLeft() - QPoint(-2, 2), false);
  // The rows are counted after the click, which may have added one. The Linea keeps this row
  // number and references to this window and the list, so it must not outlive them.
  Linea linea(*this, *lista, lista->row_count());
  linea.escribir(primero->name, texto);
  return linea;
}

Linea& Linea::escribir(const Name& campo, const QString& texto) {
  // Uses the stored row rather than the current one, so the fields of one line stay together even
  // if the cursor has moved.
  ventana_.escribir({&lista_, fila_}, campo, texto);
  return *this;
}

// ---- choosing

bool Ventana::ofrece(const QString& texto) const { return boton(texto) || con_texto(texto).datawindow; }

Ventana& Ventana::elegir(const QString& texto) {
  // Buttons come before tabs, and tabs before rows. A disabled button with this text therefore
  // fails in pulsar(), even if a row shows the same text.
  if (boton(texto)) return pulsar(texto);
  if (abierta())
    for (auto* pestanas : ventana_->findChildren<QTabBar*>())
      for (int i = 0; i < pestanas->count(); ++i)
        if (pestanas->isTabVisible(i) && pestanas->tabText(i) == texto)
          return clic(*pestanas, pestanas->tabRect(i).center(), false);
  const Celda celda = con_texto(texto);
  if (!celda.datawindow) {
    ADD_FAILURE() << "Nothing says " << texto.toStdString();
    return *this;
  }
  // con_texto() tells only the row, so the object that shows the text is looked up again. It is
  // double-clicked, while buttons and tabs get a single click.
  for (const DrawingObject& objeto : celda.datawindow->definition().objects)
    if (objeto.band == Band::Detail && celda.datawindow->shown_text(celda.fila, objeto) == texto)
      return clic(celda, objeto.name, true);
  return *this;
}

Ventana& Ventana::cerrar() {
  // Closing a window that is already closed is no failure. The program may react to close() with a
  // dialog or refuse it, so callers check abierta() if the result matters.
  if (abierta()) ventana_->close();
  esperar();
  return *this;
}
