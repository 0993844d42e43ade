// A year in one office, through the windows: from the first start of the program to the year that follows.
#include "runtime/files/settings.h"
#include "tests/office/contador.h"

namespace {

class UnAno : public Contador {
 protected:
  void abren_la_oficina();
  void preparan_el_roble();
  void copian_para_las_demas();
  void anotan_el_ano_del_roble();
  void anotan_el_de_las_demas();
  void corrigen_un_mes_cerrado();
  void concilian_el_banco();
  void cierran_el_ano();
  void borran_y_recuperan_el_roble();
  void llevan_el_roble_a_otra_oficina();

  const QTemporaryDir memoria;  // that they carry about
  const QString clave = installation_value("ContrasenaInicialAdmin")->text();
  const Campos respuestas{{"Año fiscal", "Año fiscal " + ano}, {"Período de inicio", mes(11)},
                          {"Período final", mes(11)},          {"Fecha inicial", fecha(1, 1)},
                          {"Fecha final", fecha(31, 12)},      {"NIT", "576937-K"},
                          {"Cuenta inicial", "101002"},        {"Cuenta final", "101002"}};

  const QString roble = "Comercial El Roble", cedro = "Librería El Cedro", esquina = "Tienda La Esquina";
};

}  // namespace

TEST_F(UnAno, en_la_oficina) {
  abren_la_oficina();
  preparan_el_roble();
  copian_para_las_demas();
  anotan_el_ano_del_roble();
  anotan_el_de_las_demas();
  corrigen_un_mes_cerrado();
  concilian_el_banco();
  cierran_el_ano();
  salir();

  entrar("admin", clave, roble);
  const Paginas antes = reportes(respuestas);
  borran_y_recuperan_el_roble();
  EXPECT_EQ(reportes(respuestas), antes);
  llevan_el_roble_a_otra_oficina();
  EXPECT_EQ(reportes(respuestas), antes);
  salir();
}

// The administrator enters three companies, and a colleague who is to keep their books.
void UnAno::abren_la_oficina() {
  entrar("admin", clave);
  agregar("Empresas", {{{"ID", "ROBLE"},
                        {"Nombre", roble},
                        {"Razón social", "Comercial El Roble, Sociedad Anónima"},
                        {"NIT", "1234567-9"},
                        {"El año se contabiliza en", "12 meses"}},
                       {{"ID", "CEDRO"},
                        {"Nombre", cedro},
                        {"NIT", "2345678-7"},
                        {"El año se contabiliza en", "13 meses"},
                        {"Primer mes de año fiscal", "Julio"}},
                       {{"ID", "ESQUINA"},
                        {"Nombre", esquina},
                        {"NIT", "998877-7"},
                        {"Régimen ISR", "Opcional simplificado"}}});

  Ventana usuarios = oficina.menu("Configuración > Usuarios");
  usuarios.tecla(Key::F4).llenar({"ana", "Ana Castillo"}).teclear("clave de Ana").tecla(Key::F11);
  for (const int empresa : {1, 2, 3}) usuarios.clic("nivel_de_acceso", empresa);
  usuarios.tecla(Key::F11).cerrar();
  salir();
  entrar("ana", "clave de Ana", roble);
}

void UnAno::preparan_el_roble() {
  agregar("Sucursales",
          {{{"Sucursal", "1"}, {"Nombre", "Zona 1"}}, {{"Sucursal", "10"}, {"Nombre", "Zona 10"}}});
  agregar_cuentas({{"100000", "Activo", "Caja"},
                   {"101000", "Activo corriente", "Caja"},
                   {"101001", "Caja general", "Caja"},
                   {"101002", "Banco del Altiplano", "Caja"},
                   {"101003", "Clientes", "Cuentas por cobrar"},
                   {"101004", "IVA por cobrar", "Otros activos corrientes"},
                   {"101005", "Mercaderías", "Inventario"},
                   {"200000", "Pasivo", "Cuentas por pagar"},
                   {"201000", "Pasivo corriente", "Cuentas por pagar"},
                   {"201001", "Proveedores", "Cuentas por pagar"},
                   {"201002", "IVA por pagar", "Deudas a corto plazo"},
                   {"201003", "ISR por pagar", "Deudas a corto plazo"},
                   {"300000", "Patrimonio", "Patrimonio"},
                   {"301000", "Capital y utilidades", "Patrimonio"},
                   {"301001", "Capital", "Patrimonio"},
                   {"301002", "Reserva legal", "Patrimonio"},
                   {"301003", "Utilidades por distribuir", "Utilidades retenidas"},
                   {"301004", "Utilidad del año", "Utilidades del período"},
                   {"400000", "Ingresos", "Ingresos"},
                   {"401000", "Ingresos de operación", "Ingresos"},
                   {"401001", "Ventas", "Ingresos"},
                   {"500000", "Costos", "Costo de ventas"},
                   {"501000", "Costos de operación", "Costo de ventas"},
                   {"501001", "Costo de mercaderías", "Costo de ventas"},
                   {"600000", "Gastos", "Gastos"},
                   {"601000", "Gastos de operación", "Gastos"},
                   {"601001", "Sueldos", "Gastos"},
                   {"601002", "Alquileres", "Gastos"}});
  Ventana catalogo = oficina.menu("Configuración > Catálogo de cuentas contables");
  catalogo.pulsar("Ultimo").escribir("Sucursal", "1").tecla(Key::F11).cerrar();  // the only rented shop
  agregar("Clientes y proveedores", {{{"NIT", "CF"}, {"Razon Social", "Consumidor final"}},
                                     {{"NIT", "576937-K"}, {"Razon Social", "Distribuidora La Ceiba"}},
                                     {{"NIT", "998877-7"}, {"Razon Social", esquina}, {"Pequeño", ""}}});
  agregar("Cuentas bancarias", {{{"Cuenta", "ALTIPLANO"},
                                 {"Nombre", "Banco del Altiplano"},
                                 {"Cta contable", "Banco del Altiplano"}}});
  agregar("Tipos de documentos", {{{"Abreviatura", "PDA"}, {"Nombre descriptivo", "Partida de diario"}},
                                  {{"Abreviatura", "APE"},
                                   {"Nombre descriptivo", "Asiento de apertura"},
                                   {"Este tipo se usará", "Asientos de apertura"}},
                                  {{"Abreviatura", "CIE"},
                                   {"Nombre descriptivo", "Asiento de cierre"},
                                   {"Este tipo se usará", "Asientos de cierre"}},
                                  {{"Abreviatura", "VEN"},
                                   {"Nombre descriptivo", "Factura de venta"},
                                   {"Relación con el IVA", "VENTAS factura"},
                                   {"Cuenta para el total", "Clientes"},
                                   {"Cuenta complemento", "Ventas"},
                                   {"Cuenta IVA", "IVA por pagar"},
                                   {"En reportes de CxC", "incrementa el saldo"},
                                   {"Sucursal", "editarlo solo en documentos nuevos"}},
                                  {{"Abreviatura", "NCV"},
                                   {"Nombre descriptivo", "Nota de crédito a un cliente"},
                                   {"Relación con el IVA", "VENTAS nota de crédito"},
                                   {"Cuenta para el total", "Clientes"},
                                   {"Cuenta complemento", "Ventas"},
                                   {"Cuenta IVA", "IVA por pagar"},
                                   {"En reportes de CxC", "disminuye el saldo"}},
                                  {{"Abreviatura", "COM"},
                                   {"Nombre descriptivo", "Factura de compra"},
                                   {"Relación con el IVA", "COMPRAS factura"},
                                   {"Cuenta para el total", "Proveedores"},
                                   {"Cuenta complemento", "Mercaderías"},
                                   {"Cuenta IVA", "IVA por cobrar"},
                                   {"En reportes de CxP", "incrementa el saldo"}},
                                  {{"Abreviatura", "CHE"},
                                   {"Nombre descriptivo", "Cheque"},
                                   {"Cuenta bancaria", "Banco del Altiplano"},
                                   {"Cuenta para el total", "Banco del Altiplano"},
                                   {"Librado", "editarlo solo en documentos nuevos"}},
                                  {{"Abreviatura", "DEP"},
                                   {"Nombre descriptivo", "Depósito"},
                                   {"Cuenta para el total", "Banco del Altiplano"},
                                   {"Cuenta complemento", "Clientes"},
                                   {"signo_contable", "debe"},
                                   {"Cuenta bancaria", "Banco del Altiplano"},
                                   {"En reportes de CxC", "disminuye el saldo"}}});
  oficina.elegir("Aceptar");
  abrir_ano();
}

void UnAno::copian_para_las_demas() {
  for (const QString& empresa : {cedro, esquina}) {
    cambiar_a(empresa);
    copiar_cuentas_de(roble);
    copiar_tipos({{"Partida de diario", {}},
                  {"Factura de venta",
                   {{"Cuenta para el total", "Clientes"},
                    {"Cuenta complemento", "Ventas"},
                    {"Cuenta IVA", "IVA por pagar"}}},
                  {"Asiento de cierre", {}}});
    oficina.elegir("Aceptar");
    abrir_ano();
  }
  cambiar_a(roble);
}

void UnAno::anotan_el_ano_del_roble() {
  Ventana diario = abrir_diario(mes(1), "APE");
  anotar(
      diario, {{"Fecha", fecha(1, 1)}, {"Descripción", "Asiento de apertura"}},
      {{"101001", "5000", ""}, {"101002", "45000", ""}, {"101005", "50000", ""}, {"301001", "", "100000"}});
  diario.cerrar();

  for (int m = 1; m <= 12; ++m) {
    diario = abrir_diario(mes(m), "VEN");
    for (const char* sucursal : {"1", "10"}) {
      reportar_en(Key::Subtract);
      anotar(diario, {{"Fecha", fecha(10, m)},
                      {"NIT", "576937-K"},
                      {"Serie", sucursal},
                      {"Numero", QString::number(100 + m)},
                      {"Descripción", "Ventas"},
                      {"Valor", QString::number(11200 + 112 * m)},
                      {"Sucursal", sucursal}});
    }
    cambiar_tipo(diario, "COM");
    for (const char* nit : {"576937-K", "998877-7"}) {
      reportar_en(Key::Subtract);
      anotar(diario, {{"Fecha", fecha(12, m)},
                      {"NIT", nit},
                      {"Serie", "C"},
                      {"Numero", QString::number(m)},
                      {"Descripción", "Mercaderías"},
                      {"Valor", "5600"}});
    }
    cambiar_tipo(diario, "CHE");
    for (const auto& [librado, valor, cuenta] :
         {std::tuple("Inmobiliaria Zona 1", "2000", "601002"), {"Pedro Tzoc", "3000", "601001"}})
      anotar(diario,
             {{"Fecha", fecha(15, m)}, {"Librado", librado}, {"Descripción", "Pago"}, {"Valor", valor}},
             {{cuenta, valor, ""}});
    cambiar_tipo(diario, "DEP");
    anotar(diario,
           {{"Fecha", fecha(20, m)}, {"NIT", "576937-K"}, {"Descripción", "Abono"}, {"Valor", "10000"}});
    cambiar_tipo(diario, "NCV");
    reportar_en(Key::Subtract);
    anotar(diario,
           {{"Fecha", fecha(25, m)}, {"NIT", "576937-K"}, {"Descripción", "Devolución"}, {"Valor", "112"}});
    cambiar_tipo(diario, "PDA");
    anotar(diario, {{"Fecha", fecha(31, m)}, {"Descripción", "Costo de lo vendido"}, {"Valor", "8000"}},
           {{"501001", "8000", ""}, {"101005", "", "8000"}});
    diario.cerrar();
  }
}

void UnAno::anotan_el_de_las_demas() {
  for (const auto& [empresa, primer_mes] : {std::pair(cedro, 7), {esquina, 1}}) {
    cambiar_a(empresa);
    for (int m = primer_mes; m < primer_mes + 12; ++m) {
      Ventana diario = abrir_diario(mes(m), "VEN");
      reportar_en(Key::Subtract);
      anotar(diario,
             {{"Fecha", fecha(31, m)}, {"NIT", "CF"}, {"Descripción", "Ventas del mes"}, {"Valor", "2240"}});
      cambiar_tipo(diario, "PDA");
      anotar(diario, {{"Fecha", fecha(31, m)}, {"Descripción", "Sueldos"}, {"Valor", "900"}},
             {{"601001", "900", ""}, {"101001", "", "900"}});
      diario.cerrar();
    }
  }
  cambiar_a(roble);
}

// In May they see that the rent of March was booked as wages.
void UnAno::corrigen_un_mes_cerrado() {
  cerrar_hasta(mes(4));
  reabrir(mes(3));
  Ventana diario = abrir_diario(mes(3), "CHE");
  oficina.elegir("Inmobiliaria Zona 1").elegir("Si").elegir("Si");
  diario.pulsar("Recuperar").clic("debe", 2).pulsar("Eliminar detalle contable");
  diario.linea("601002").debe("2000");
  diario.tecla(Key::F11).cerrar();
  cerrar_hasta(mes(4));
}

// Month by month, with the bank's statement at hand. The newest documents stand first.
void UnAno::concilian_el_banco() {
  for (const auto& [tipo, por_mes] : {std::pair("Cheque", 2), {"Depósito", 1}})
    for (int m = 1; m <= 12; ++m) {
      oficina.elegir(tipo).elegir(mes(m));
      Ventana documentos = oficina.menu("Operación > Conciliaciones");
      const int primera = por_mes * (12 - m) + 1;
      for (int fila = primera; fila < primera + por_mes; ++fila) documentos.doble_clic("fecha", fila);
      documentos.tecla(Key::F11).cerrar();
    }
  EXPECT_TRUE(reporte("Reportes > Bancos > Conciliación", {{"Período de inicio", mes(12)}})
                  .contains("Sin documentos en circulación"));
}

// The others have a month of their own for the closing entry.
void UnAno::cierran_el_ano() {
  const struct {
    QString empresa, ultimo, del_cierre;
  } anos[] = {{cedro, mes(18), "Cierre de " + mes(18).right(4)},
              {esquina, mes(12), "Cierre de " + ano},
              {roble, mes(11), mes(12)}};
  for (const auto& [empresa, ultimo, del_cierre] : anos) {
    cambiar_a(empresa);
    cerrar_hasta(ultimo);
    asentar_el_cierre();
    cerrar_hasta(del_cierre);
    abrir_ano();
  }
  // Of 254,400 that were sold; goods cost 96,000, rent and wages 60,000.
  const QString balance = reporte("Reportes > Balance general", {{"Período final", mes(12)}});
  EXPECT_TRUE(balance.contains("4,920.00") && balance.contains("93,480.00")) << balance.toStdString();

  Ventana diario = abrir_diario(mes(13), "VEN");
  reportar_en(Key::Subtract);
  anotar(diario, {{"Fecha", fecha(2, 13)},
                  {"NIT", "CF"},
                  {"Descripción", "La primera venta del año"},
                  {"Valor", "112"}});
  EXPECT_EQ(diario.celda("secuencia"), "1");
  diario.cerrar();
}

void UnAno::borran_y_recuperan_el_roble() {
  const QString copia = memoria.filePath("diciembre.K2B");
  oficina.elegir(copia).elegir("Si");
  oficina.menu("Archivo > Backup interno");
  EXPECT_TRUE(oficina.mensaje().texto.endsWith("con un backup completo de la base de datos"));

  cambiar_a(cedro);
  eliminar_empresa(roble, "1234567-9");
  cambiar_a("*** SIN EMPRESA ***");
  EXPECT_EQ(oficina.mensaje(), "No se ha seleccionado empresa");
  oficina.elegir("Si").elegir("No").elegir("Si").elegir(copia).elegir("Cancelar");
  oficina.menu("Archivo > Restaurar backup interno");
  EXPECT_EQ(oficina.mensaje(), "Información restaurada completamente");
  cambiar_a(roble);
}

void UnAno::llevan_el_roble_a_otra_oficina() {
  const QString archivo = memoria.filePath("roble.KC2");
  oficina.elegir(roble).elegir(archivo);
  oficina.menu("Archivo > Exportar los datos de una empresa");
  EXPECT_TRUE(oficina.mensaje().texto.endsWith("con la información de [ROBLE]"));

  cambiar_a(cedro);
  eliminar_empresa(roble, "1234567-9");
  oficina.elegir(archivo).en_el_dialogo([this](Ventana& ventana) {
    oficina.elegir("Si");
    ventana.escribir("id_nuevo", "ROBLE").pulsar("pb_1");
  });
  oficina.menu("Archivo > Importar los datos de una empresa");
  EXPECT_EQ(oficina.mensaje(), "He terminado de insertar los datos que han quedado bajo el ID ROBLE");
  cambiar_a(roble);
}
