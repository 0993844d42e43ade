// A catalogue window with two lists: one of the company, and one that all companies share.
#include "app/globales.h"
#include "common/empresa_actual.h"
#include "tests/driver/oficina.h"
#include "ui/base/w_base_1_entidad.h"

namespace {

class w_dos_listas : public w_base_1_entidad {
  Q_OBJECT

 public:
  w_dos_listas() : w_base_1_entidad("Dos listas", "d_usuarios", Filas::DeTodos) {
    // This stands in the constructor's body because `dw_2` is built only after the base class. The
    // `entidad` text completes the question "Borrar el tipo".
    wf_agregar_lista({.dw = &dw_2, .llave = "id_documento", .entidad = "el tipo", .nombre = "nombre"});
  }

 public slots:
  int dw_1_ue_recuperar() override {
    // The rows of `dw_2` depend on the open company, those of `dw_1` don't. If the first read
    // fails, -1 is returned and the second isn't tried.
    if (dw_2.retrieve(empresa.id()) < 0) return -1;
    return dw_1.retrieve();
  }

 private:
  // Must stay above `dw_2`, which is placed on this page.
  TabPage tabpage_2{tab_1, "tabpage_2", "De la empresa"};
  DataWindow dw_2{*this, "dw_2", "dw_documentos", {}, &tabpage_2};
};

class DosListas : public testing::Test {
 protected:
  // Counts in the database, so a change that is still only on the screen doesn't count.
  Value tipos(const char* nombre) {
    return oficina.valor("SELECT COUNT(*) FROM documentos WHERE nombre = :nombre", nombre);
  }
  Oficina oficina;
  Ventana ventana = oficina.abrir<w_dos_listas>();
};

}  // namespace

TEST_F(DosListas, las_teclas_y_los_botones_van_a_la_que_se_usa) {
  // `usuarios` is counted before the tab changes; afterwards the second list is the one in use.
  const int usuarios = ventana.filas("dw_1"), documentos = ventana.elegir("De la empresa").filas("dw_2");
  ventana.tecla(Key::F4).teclear("UNO").escribir("nombre", "Uno").tecla(Key::F11);
  EXPECT_EQ(tipos("Uno"), 1);

  oficina.elegir("Si");
  ventana.pulsar("Eliminar");
  EXPECT_EQ(oficina.pregunta().titulo, "Borrar el tipo");
  // Deleting takes the row off the list, and F11 saves that.
  ventana.tecla(Key::F11);
  EXPECT_EQ(ventana.filas("dw_2"), documentos);
  EXPECT_EQ(ventana.elegir("Básicos").filas("dw_1"), usuarios);
}

TEST_F(DosListas, los_cambios_de_la_que_no_se_ve_tambien_cuentan) {
  ventana.elegir("De la empresa").escribir("nombre", "Cambiado").elegir("Básicos");
  // "No" answers the question about unsaved changes and keeps the window open. After F11 saves the
  // hidden list too, closing needs no answer.
  oficina.elegir("No");
  EXPECT_TRUE(ventana.cerrar().abierta());
  ventana.tecla(Key::F11).cerrar();
  EXPECT_FALSE(ventana.abierta());
  EXPECT_EQ(tipos("Cambiado"), 1);
}

TEST_F(DosListas, lo_que_no_se_acepta_se_corrige_donde_se_ve) {
  ventana.elegir("De la empresa").escribir("poliza_resumen", "0").elegir("Básicos").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "El valor debe estar entre 1 y 10000.");
  // The refused value's tab has come to the front, so the 5 lands in that field without a click.
  ventana.teclear("5").tecla(Key::F11);
  EXPECT_EQ(ventana.celda("poliza_resumen"), "5");
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM documentos WHERE poliza_resumen = 5"), 1);
}

TEST_F(DosListas, la_que_no_es_de_la_empresa_se_guarda_aunque_haya_otra) {
  cerrar_empresa();
  EXPECT_EQ(ventana.titulo(), "Dos listas (Comercial El Roble)");
  ventana.escribir("nombre", "El de siempre").tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM usuarios WHERE nombre = 'El de siempre'"), 1);

  // With the company closed, saving is refused but the edit stays in the window. Once the same
  // company is open again, F11 stores it.
  ventana.elegir("De la empresa").escribir("nombre", "Cambiado").tecla(Key::F11);
  EXPECT_EQ(tipos("Cambiado"), 0);
  EXPECT_EQ(oficina.mensaje().titulo, "Restricción del sistema");
  ASSERT_FALSE(abrir_empresa("0000000001"));
  EXPECT_EQ(ventana.titulo(), "Dos listas");
  ventana.tecla(Key::F11);
  EXPECT_EQ(tipos("Cambiado"), 1);
}

#include "listas.moc"
