// Puts a whole backup in the place of the database's rows: all of it, or after any failure nothing.
#pragma once

#include "archive/archivo_de_tablas.h"
#include "runtime/datawindow/store.h"
#include "runtime/window/window.h"

// It asks and works while it opens, and closes before it was ever shown.
class w_backup_v2_restaurar : public Window {
  Q_OBJECT

 public:
  w_backup_v2_restaurar() : Window(Kind::Response, "Untitled", 1531, 668) {}

 public slots:
  void on_open() override {
    restaurar();
    close_window();
  }

 private:
  void restaurar();
  void restaurar(const Text& ruta, ArchivoDeTablas::Clase clase);
  // 1 once the archive's rows are stored, 0 when the user doesn't want them after all, or -1 after a message
  // where there is something to tell.
  int wf_importar_datos(const Text& ruta, ArchivoDeTablas::Clase clase);
  // Within the transaction of the main connection.
  Fault wf_borrar_datos_v2();
  Fault wf_asegurar_datos(ArchivoDeTablas& archivo);

  DataStore filas_;  // of the table that is being stored; empty when it isn't to blame for a failure
};
