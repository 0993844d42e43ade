// Lines after those of another document.
#include "app/conexiones.h"
#include "tests/journal/editor.h"
#include "tests/support/failing_statement.h"

namespace {

class Plantillas : public Editor {
 protected:
  Plantillas() {
    write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 4, 3},
                {{"601002", 100, "Un tercio"}, {"601003", 200, "Dos tercios"}, {"101001", -300, "Pago"}},
                {{"descripcion", "Modelo"}, {"idf_nit", "CF"}, {"secuencia_mes_fiscal", 1}});
    EXPECT_FALSE(oficina.otra_estacion().commit());
  }
  Value plantilla() {
    return oficina.valor("SELECT LIST(idf_nit || ' ' || idf_documento_contable) FROM empresas_cyp");
  }
};

}  // namespace

TEST_F(Plantillas, las_lineas_copiadas_siguen_el_valor_que_se_esta_tecleando) {
  Ventana hoja = abrir("PDA");
  hoja.tecla(Key::F4);
  teclear(hoja, {"03/05/2024", "CF", "", "8", "", "Copia"}).teclear("100");
  oficina.elegir("Modelo");
  hoja.pulsar("Copiar el detalle contable de un documento del mismo tipo ya ingresado");
  EXPECT_EQ(lineas(hoja), QStringList({"601002 33.33", "601003 66.67", "101001 -100.00"}));
}

TEST_F(Plantillas, la_plantilla_de_un_nit_agrega_las_cuentas_que_faltan) {
  Ventana hoja = abrir("PDA", "Abril de 2024");
  oficina.elegir("Modelo");
  hoja.pulsar("Recuperar").tecla(Key::F7, Key::Shift);
  EXPECT_EQ(oficina.mensaje(), "He creado una plantilla en base a este documento para el NIT [CF] ");
  EXPECT_EQ(plantilla(), "CF PDA-7");

  hoja.tecla(Key::F4);
  teclear(hoja, {"03/04/2024", "CF", "", "8", "", "Otra", "150", ""});
  hoja.teclear("601002").tecla(Key::Enter).tecla(Key::Enter).teclear("50").tecla(Key::Enter);
  oficina.elegir("Si");
  hoja.tecla(Key::F7);
  EXPECT_EQ(lineas(hoja).filter(".").join(", "), "601002 50.00, 601003 100.00, 101001 -150.00");
}

TEST_F(Plantillas, una_que_no_se_puede_leer_no_se_reemplaza) {
  insert(oficina.otra_estacion(), "empresas_cyp",
         {{"idf_empresa", "0000000001"}, {"idf_nit", "CF"}, {"idf_documento_contable", "de antes"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("PDA", "Abril de 2024");
  oficina.elegir("Modelo");
  hoja.pulsar("Recuperar");
  {
    const FailingStatement falla(conexionbd.of_bd(), 1);
    hoja.tecla(Key::F7, Key::Shift);
  }
  EXPECT_EQ(oficina.mensaje(), "El disco está lleno.");
  EXPECT_EQ(plantilla(), "CF de antes");
}
