// Saving several lists: everything or nothing, whatever fails.
#include "common/salvar.h"

#include "app/conexiones.h"
#include "runtime/datawindow/store.h"
#include "runtime/window/unattended.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"

// Saves two lists and a note in one go, failing one statement later on each attempt until nothing
// fails. After a failure the database must be unchanged and the lists must still hold their
// changes; after success the opposite is true.
TEST(Salvar, lo_que_falla_no_deja_nada_a_medias_y_todo_espera) {
  Oficina oficina;
  Connection& bd = conexionbd.of_bd();
  DataStore tipos("dw_documentos"), usuarios("d_usuarios");
  for (DataStore* lista : {&tipos, &usuarios}) lista->set_transaction(bd);
  ASSERT_GT(tipos.retrieve("0000000001"), 3);
  ASSERT_EQ(usuarios.retrieve(), 1);
  tipos.set(1, "nombre", "Cambiado");
  tipos.set(2, "nombre", "Cambiado");
  tipos.set(tipos.insert(), "id_documento", "Nuevo");
  usuarios.set(1, "nombre", "Cambiado");
  const auto guardar = [&] {
    // The extra step reports success with an empty Fault and failure with the database's own text,
    // which the user then sees.
    return salvar_listas({&tipos, &usuarios}, [&]() -> Fault {
      if (bd.execute("INSERT INTO notas (id_nota, titulo) VALUES ('1', 'Cambiado')") == 1) return {};
      return bd.sqlerrtext();
    });
  };
  const auto guardados = [&] {
    return oficina.filas("documentos WHERE nombre = 'Cambiado' OR id_documento = 'Nuevo'") +
           oficina.filas("usuarios WHERE nombre = 'Cambiado'") + oficina.filas("notas");
  };

  // While the user reads the message, no row is locked.
  unattended().at_window = [&, contestar = unattended().at_window](Window& mensaje) {
    EXPECT_GT(oficina.otra_estacion().execute("UPDATE documentos SET nombre = nombre"), 3);
    oficina.otra_estacion().rollback();
    return contestar(mensaje);
  };
  int pasos = 0;
  for (bool fallo = true; fallo; ++pasos) {
    const FailingStatement falla(bd, pasos + 1);
    const int respuesta = guardar();
    esperar();
    fallo = falla.has_failed();
    EXPECT_EQ(respuesta, fallo ? -1 : 1) << pasos;
    EXPECT_EQ(oficina.mensaje().texto, fallo ? "El disco está lleno." : "") << pasos;
    // Five saved rows: two renamed types, a new one, a user and a note. The note isn't in a list,
    // so four changes remain pending after a failure.
    EXPECT_EQ(guardados(), fallo ? 0 : 5) << pasos;
    EXPECT_EQ(tipos.modified_count() + usuarios.modified_count(), fallo ? 4 : 0) << pasos;
  }
  EXPECT_EQ(pasos, 7);  // six attempts fail: at a note, at four rows and at the commit
}
