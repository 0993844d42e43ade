// The first days: users, companies, and all that their books need.
#include "tests/office/un_ano.h"

// The administrator adds three companies, and a colleague who will keep their books.
void UnAno::abren_la_oficina() {
  // No company exists yet, so the administrator enters without naming one. `clave` is the initial
  // password of "admin", which un_ano.h reads from the installation values.
  entrar("admin", clave);
  // These choices decide how the years are closed later. With "12 meses" the closing entry of El
  // Roble goes into December itself, while cierran_el_ano gives El Cedro and La Esquina a separate
  // month, "Cierre de ...". El Cedro's year begins in July, so its months run from mes(7) to
  // mes(18). The NIT of El Roble is typed again when the company is deleted, and its ID when it is
  // imported.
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
  // F11 is pressed here for the user and once more below for the access levels. The password is
  // typed right after the two texts that llenar puts in, and it must be the one that "ana" enters
  // with below.
  usuarios.tecla(Key::F4).llenar({"ana", "Ana Castillo"}).teclear("clave de Ana").tecla(Key::F11);
  // Rows 1 to 3 stand for the three companies added above, with one click for each. Ana needs all
  // of them, because she later changes to El Cedro and La Esquina to copy, write and close their
  // books.
  for (const int empresa : {1, 2, 3}) usuarios.clic("nivel_de_acceso", empresa);
  usuarios.tecla(Key::F11).cerrar();
  salir();
  // From here on Ana does the work, until the year is closed and en_la_oficina enters as "admin"
  // again. El Roble is open when this step ends, and preparan_el_roble relies on that.
  entrar("ana", "clave de Ana", roble);
}

// Fills the catalogues in the order in which they refer to each other: branches before the account
// that belongs to one, accounts before the bank account and the document types that choose them by
// name, and the year last. The other companies copy their accounts and types from here, so this
// step must come before copian_para_las_demas.
void UnAno::preparan_el_roble() {
  agregar("Sucursales",
          {{{"Sucursal", "1"}, {"Nombre", "Zona 1"}}, {{"Sucursal", "10"}, {"Nombre", "Zona 10"}}});
  // Later steps use both columns: documents are written with codes, such as "601002" for the rent,
  // while the bank account and the document types choose accounts by name. A change to either must
  // be repeated there. Codes that end in 000 are titles; no document is written to them.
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
  // "Ultimo" reaches 601002 because it has the highest code and was added last. If another account
  // were added behind it, that one would get the branch instead.
  Ventana catalogo = oficina.menu("Configuración > Catálogo de cuentas contables");
  // The last account, "Alquileres", is only for branch 1.
  catalogo.pulsar("Ultimo").escribir("Sucursal", "1").tecla(Key::F11).cerrar();
  // "576937-K" is both a customer and a supplier in the documents of El Roble. "998877-7" is La
  // Esquina under the NIT it has as a company, here as a supplier. "CF" serves the sales of the
  // other two companies, for which no customers are added.
  agregar("Clientes y proveedores", {{{"NIT", "CF"}, {"Razon Social", "Consumidor final"}},
                                     {{"NIT", "576937-K"}, {"Razon Social", "Distribuidora La Ceiba"}},
                                     {{"NIT", "998877-7"}, {"Razon Social", esquina}, {"Pequeño", ""}}});
  // "Cta contable" ties the bank account to account 101002, which has the same name. The types
  // APE, CHE and DEP refer to this bank account, and concilian_el_banco marks their documents.
  agregar("Cuentas bancarias", {{{"Cuenta", "ALTIPLANO"},
                                 {"Nombre", "Banco del Altiplano"},
                                 {"Cta contable", "Banco del Altiplano"}}});
  // A type decides which lines a document gets by itself. A sale of 11,312 puts the total in
  // "Clientes", 1,212 in "IVA por pagar" and 10,100 in "Ventas". CHE has no "Cuenta complemento",
  // so the other side of a cheque is typed as a Partida. PDA names no account, so both sides are
  // typed.
  std::vector<Campos> tipos{{{"Abreviatura", "PDA"}, {"Nombre descriptivo", "Partida de diario"}},
                            {{"Abreviatura", "APE"},
                             {"Nombre descriptivo", "Asiento de apertura"},
                             {"Cuenta bancaria", "Banco del Altiplano"},
                             {"Este tipo se usará", "Asientos de apertura"},
                             {"signo_contable", "debe"}},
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
                             {"En reportes de CxC", "disminuye el saldo"},
                             {"Sucursal", "editarlo solo en documentos nuevos"}},
                            {{"Abreviatura", "COM"},
                             {"Nombre descriptivo", "Factura de compra"},
                             {"Relación con el IVA", "COMPRAS factura"},
                             {"Cuenta para el total", "Proveedores"},
                             {"Cuenta complemento", "Mercaderías"},
                             {"Cuenta IVA", "IVA por cobrar"},
                             {"En reportes de CxP", "incrementa el saldo"},
                             {"Sucursal", "editarlo solo en documentos nuevos"}},
                            {{"Abreviatura", "NCC"},
                             {"Nombre descriptivo", "Nota de crédito de un proveedor"},
                             {"Relación con el IVA", "COMPRAS nota de crédito"},
                             {"Cuenta para el total", "Proveedores"},
                             {"Cuenta complemento", "Mercaderías"},
                             {"Cuenta IVA", "IVA por cobrar"},
                             {"En reportes de CxP", "disminuye el saldo"},
                             {"Sucursal", "editarlo solo en documentos nuevos"}},
                            {{"Abreviatura", "CHE"},
                             {"Nombre descriptivo", "Cheque"},
                             {"Cuenta bancaria", "Banco del Altiplano"},
                             {"Cuenta para el total", "Banco del Altiplano"},
                             {"signo_contable", "haber"},
                             {"Librado", "editarlo solo en documentos nuevos"}},
                            {{"Abreviatura", "DEP"},
                             {"Nombre descriptivo", "Depósito"},
                             {"Cuenta para el total", "Banco del Altiplano"},
                             {"Cuenta complemento", "Clientes"},
                             {"signo_contable", "debe"},
                             {"Cuenta bancaria", "Banco del Altiplano"},
                             {"En reportes de CxC", "disminuye el saldo"}}};
  // These fields of documents may stay empty.
  for (Campos& tipo : tipos)
    for (const char* campo : {"serie", "nit", "referencia", "comentario", "valor"})
      tipo.emplace_back(QString("requiere_") + campo, "opcional");
  agregar("Tipos de documentos", tipos);
  abrir_primer_ano();
}

// `esquina` is a small taxpayer, which sells without VAT.
void UnAno::copian_para_las_demas() {
  // The one field of "Factura de venta" in which the two companies differ. El Cedro chooses its
  // VAT account again. La Esquina replaces the copied "VENTAS factura" with "no hay", so it needs
  // no VAT account, and anotan_el_de_las_demas chooses no VAT column for it.
  const std::pair<QString, Campos::value_type> sus_ventas[] = {{cedro, {"Cuenta IVA", "IVA por pagar"}},
                                                               {esquina, {"Relación con el IVA", "no hay"}}};
  for (const auto& [empresa, iva] : sus_ventas) {
    cambiar_a(empresa);
    // The accounts come first, because copiar_tipos chooses among them by name.
    copiar_cuentas_de(roble);
    // The types go by the descriptive names typed in preparan_el_roble, not by their
    // abbreviations. Only the sales type has accounts to choose again. Together the three cover
    // what these companies do later: wages, sales and the closing entry.
    copiar_tipos(
        {{"Partida de diario", {}},
         {"Factura de venta", {iva, {"Cuenta para el total", "Clientes"}, {"Cuenta complemento", "Ventas"}}},
         {"Asiento de cierre", {}}});
    abrir_primer_ano();
  }
  // anotan_el_ano_del_roble begins without changing the company, so El Roble must be open again.
  cambiar_a(roble);
}
