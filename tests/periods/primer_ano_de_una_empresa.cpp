// From an empty program to the first closed year, the way a new user does it.
#include "catalogs/accounts/w_cuentas_contables.h"
#include "catalogs/companies/w_empresas.h"
#include "catalogs/documents/w_documentos.h"
#include "common/saldos.h"
#include "journal/w_documentos_contables.h"
#include "periods/w_cierre_anual.h"
#include "periods/w_periodos_fiscales.h"
#include "periods/w_proceso_abrir_cerrar_periodos.h"
#include "runtime/values/functions.h"
#include "tests/driver/oficina.h"

namespace {

// Empties five tables through the connection of another station, with a commit after each one.
// execute_and_commit() returns something false when it worked. The function returns void because
// an ASSERT needs that, and a failed ASSERT leaves only this function, not the test that called
// it.
void vaciar(Oficina& oficina) {
  oficina.elegir_empresa("");
  Connection& bd = oficina.otra_estacion();
  for (const char* tabla :
       {"periodos_mensuales", "periodos_anuales", "documentos", "cuentas_contables", "empresas"})
    ASSERT_FALSE(bd.execute_and_commit(QString("DELETE FROM %1").arg(tabla)));
}

// Adds a row, and types one field after the other.
void agregar(Ventana& ventana, const std::vector<const char*>& campos) {
  // Enter moves on to the next field, so the texts must come in the order of the fields in the
  // window. Nothing is saved here: the caller presses F11, once for any number of rows.
  ventana.tecla(Key::F4);
  for (const char* texto : campos) ventana.teclear(texto).tecla(Key::Enter);
}

}  // namespace

TEST(Empresa, nueva_lleva_y_cierra_su_primer_ano) {
  Oficina oficina;
  vaciar(oficina);

  Ventana empresas = oficina.abrir<w_empresas>();
  agregar(empresas, {"CEDRO"});
  empresas.escribir("nombre", "Librería El Cedro").tecla(Key::F11);
  empresas.cerrar();
  oficina.elegir_empresa("CEDRO");

  Ventana cuentas = oficina.abrir<w_cuentas_contables>();
  // Groups come before the accounts under them, as in 100000, 101000, 101001. The sales are later
  // booked by number on 101001 and 401001, but the closing window finds 301001 and 301002 by their
  // names.
  for (const std::vector<const char*>& cuenta : {std::vector{"100000", "Activo", "Caja"},
                                                 {"101000", "Efectivo", "Caja"},
                                                 {"101001", "Caja", "Caja"},
                                                 {"300000", "Patrimonio", "Patrimonio"},
                                                 {"301000", "Utilidades", "Utilidades"},
                                                 {"301001", "Por distribuir", "Utilidades retenidas"},
                                                 {"301002", "Reserva legal", "Utilidades"},
                                                 {"400000", "Ingresos", "Ingresos"},
                                                 {"401000", "Ventas", "Ingresos"},
                                                 {"401001", "Ventas de libros", "Ingresos"}})
    agregar(cuentas, cuenta);
  cuentas.tecla(Key::F11);
  EXPECT_EQ(oficina.filas("cuentas_contables"), 10);
  cuentas.cerrar();

  Ventana tipos = oficina.abrir<w_documentos>();
  tipos.tecla(Key::F4).escribir("abreviatura", "VTA").escribir("nombre", "Ventas");
  // These are made optional so that a sale can be saved below with just a description and an
  // amount.
  for (const char* campo : {"requiere_serie", "requiere_nit", "requiere_referencia", "requiere_comentario"})
    tipos.escribir(campo, "opcional").tecla(Key::Tab);
  tipos.tecla(Key::F11);
  tipos.tecla(Key::F4).escribir("abreviatura", "CIE").escribir("nombre", "Cierre");
  tipos.clic("solo_cierre_y_apertura").tecla(Key::Right).tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos"), 2);
  tipos.cerrar();

  Ventana anos = oficina.abrir<w_periodos_fiscales>();
  // Answers are lined up before the action that asks for them. This one is for the question that
  // F4 brings up.
  oficina.elegir("Aceptar");
  anos.tecla(Key::F4);
  // Twelve months and a thirteenth period, in which the closing entry ends up.
  EXPECT_EQ(anos.filas("dw_2"), 13);
  // The test doesn't fix the year, so it reads the name from the window; 2024 would give "Enero de
  // 2024".
  const QString primer_mes = "Enero de " + anos.celda("nombre_corto", 1);
  anos.cerrar();

  Ventana diario = oficina.abrir<w_documentos_contables>(primer_mes, "VTA");
  for (const char* valor : {"1000", "500"}) {
    diario.tecla(Key::F4).escribir("descripcion", "Venta").escribir("valor", valor).tecla(Key::Enter);
    diario.linea("101001").debe(valor);
    diario.linea("401001").haber(valor);
    diario.tecla(Key::F11);
  }
  EXPECT_EQ(oficina.filas("detalles_de_diario"), 4);
  diario.cerrar();

  Ventana meses = oficina.abrir<w_proceso_abrir_cerrar_periodos>();
  // Each round closes the month in the current row and goes down one. The thirteenth period stays
  // open, so the count is 12 and not 13.
  for (int mes = 1; mes <= 12; ++mes) {
    oficina.elegir("Si");
    meses.tecla(Key::Enter).tecla(Key::Down);
  }
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM periodos_mensuales WHERE periodo_abierto = 'N'"), 12);
  meses.cerrar();

  Ventana cierre = oficina.abrir<w_cierre_anual>();
  cierre.escribir("cuenta_reserva_legal", "Reserva legal").tecla(Key::Tab);
  cierre.escribir("cuenta_utilidad_x_distribuir", "Por distribuir").tecla(Key::Tab);
  cierre.escribir("id_documento", "Cierre").tecla(Key::Tab);
  cierre.pulsar("Ejecutar ahora el proceso de generación del asiento contable de cierre anual");
  EXPECT_EQ(oficina.mensaje(), "Se ha generado el asiento contable 1");
  cierre.cerrar();

  QStringList saldos;
  // Only one year exists so far, so one period has the number 13. This has to come before the
  // second year is added below.
  const Saldos al_final = saldos_al_fin_del_mes(
      oficina.valor("SELECT id_periodo_mensual FROM periodos_mensuales WHERE correlativo = 13"));
  ASSERT_TRUE(al_final);
  for (const SaldoDeCuenta& s : *al_final) saldos << (s.nombre + " " + string(s.saldo, "0.00")).text();
  // Debits are positive and credits negative. Of the sales, 1000 + 500 = 1500, the legal reserve
  // gets 5%, which is 75, and the other 1425 wait to be distributed. The sales account is back at
  // 0 but stays in the list.
  EXPECT_EQ(saldos, QStringList({"Caja 1500.00", "Por distribuir -1425.00", "Reserva legal -75.00",
                                 "Ventas de libros 0.00"}));

  anos = oficina.abrir<w_periodos_fiscales>();
  anos.tecla(Key::F4);
  EXPECT_EQ(anos.filas("dw_1"), 2);
}
