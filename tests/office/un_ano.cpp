// A year in one office, through the windows.
#include "runtime/files/settings.h"
#include "tests/office/contador.h"

TEST_F(Contador, un_ano) {
  entrar("admin", installation_value("ContrasenaInicialAdmin")->text());

  agregar("Empresas", {{{"ID", "ROBLE"},
                        {"Nombre", "Comercial El Roble"},
                        {"Razón social", "Comercial El Roble, Sociedad Anónima"},
                        {"NIT", "1234567-9"}}});
  cambiar_a("Comercial El Roble");

  agregar_cuentas({{"100000", "Activo", "Otros activos"},
                   {"101000", "Activo corriente", "Otros activos"},
                   {"101001", "Caja general", "Caja"},
                   {"101002", "Clientes", "Cuentas por cobrar"},
                   {"200000", "Pasivo", "Cuentas por pagar"},
                   {"201000", "Pasivo corriente", "Cuentas por pagar"},
                   {"201001", "IVA por pagar", "Cuentas por pagar"},
                   {"400000", "Ingresos", "Ingresos"},
                   {"401000", "Ingresos de operación", "Ingresos"},
                   {"401001", "Ventas", "Ingresos"}});
  agregar("Tipos de documentos", {{{"Abreviatura", "VEN"},
                                   {"Nombre descriptivo", "Factura de venta"},
                                   {"Relación con el IVA", "VENTAS factura"},
                                   {"Cuenta para el total", "Clientes"},
                                   {"Cuenta complemento", "Ventas"},
                                   {"Cuenta IVA", "IVA por pagar"}}});
  oficina.elegir("Aceptar");
  agregar("Períodos contables anuales y mensuales", {{}});

  Ventana diario = abrir_diario("Enero de " + ano, "VEN");
  reportar_en(Key::Subtract);
  anotar(diario, {{"Fecha", "06/01/" + ano}, {"Descripción", "Venta de contado"}, {"Valor", "1120"}});
  diario.cerrar();
  cerrar_hasta("Enero de " + ano);
  salir();
}
