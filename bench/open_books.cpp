// Opens the program's two connections.
#include "bench/open_books.h"

#include <QFile>

#include "app/conexiones.h"
#include "runtime/database/sources.h"

// Directs both global connections to the books or to a fresh copy, and ends the program if one
// can't connect; the destructor disconnects them before it deletes that copy.
OpenBooks::OpenBooks(const QString& database, As as) {
  if (as == As::Copy) {
    copy_ = database + ".copy";
    // QFile::copy() doesn't overwrite a file, so a leftover copy would make it fail.
    QFile::remove(copy_);
    if (!QFile::copy(database, copy_)) qFatal("The books can't be copied");
  }
  set_own_database("Csbwfnjh7", as == As::Copy ? copy_ : database);
  for (n_administrador_de_conexiones* connection : {&conexionbd, &conexionalternabd})
    if (connection->of_conectar("ConnectString='UXX=Csbwfnjh7;USER=SYSDBA;PASSWORD='") != 1)
      qFatal("%s", qUtf8Printable(connection->of_error().text()));
}

OpenBooks::~OpenBooks() {
  conexionbd.of_desconectar();
  conexionalternabd.of_desconectar();
  if (!copy_.isEmpty()) QFile::remove(copy_);
}
