// Replaces the database's rows with those of a full backup. After any failure nothing has changed.
#pragma once

#include "archive/archivo_de_tablas.h"
#include "runtime/datawindow/store.h"
#include "runtime/window/window.h"

// The window never appears: it does all its work while it opens, and then closes.
class w_backup_v2_restaurar : public Window {
  Q_OBJECT

 public:
  w_backup_v2_restaurar() : Window(Kind::Response, "Untitled", 1531, 668) {}

  // Gives the party whose NIT is empty, and his documents, the NIT "(@^!%|+)". The restore doesn't need this,
  // because the NIT may stay empty.
  static int wf_correcciones_v1(DataStore& clientes, DataStore& documentos);

 public slots:
  void on_open() override {
    restaurar();
    close_window();
  }

 private:
  void restaurar();
  void restaurar(const Text& ruta, ArchivoDeTablas::Clase clase);
  // Returns 1 if the backup was restored, 0 if the user decided against it, and -1 after a message.
  int wf_importar_datos(const Text& ruta, ArchivoDeTablas::Clase clase);
  // These write in the main connection's transaction. The caller commits it, or rolls it back after a fault.
  Fault wf_borrar_datos_v2();
  Fault wf_asegurar_datos(ArchivoDeTablas& archivo);

  DataStore filas_;  // rows of the table being stored; if that fails, the user can save them to a file
};
