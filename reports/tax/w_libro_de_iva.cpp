// The VAT books of a month.
#include "reports/tax/w_libro_de_iva.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/empresas.h"
#include "common/messagebox.h"
#include "common/periodos.h"
#include "reports/tax/ventas_por_dia.h"
#include "runtime/database/faults.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"

// ---- of the company or of a branch

void w_libro_de_iva::ue_recuperar() {
  if (elegir_forma())
    w_ruzavoz_reporte::ue_recuperar();
  else
    messagebox("Error", conexionbd.of_bd().sqlerrtext(), icon::StopSign);
}

// After a change of company, opens the book of a branch if the new company has branches, otherwise that of
// the whole company. If the user had chosen the whole company's book although there were branches, he gets
// that book again.
bool w_libro_de_iva::elegir_forma() {
  const char* por_sucursal = libro_.de_sucursal.definicion;
  ib_de_sucursal = por_sucursal && dw_1.definition().name == por_sucursal;
  if (!por_sucursal || is_empresa == gs_id_empresa) return true;
  const auto hay_sucursales = [](const Text& empresa) { return f_conteo_sucursales(empresa) > 0; };
  if (!ib_de_sucursal && hay_sucursales(is_empresa)) ib_consolidado = true;
  ib_de_sucursal = !ib_consolidado && hay_sucursales(gs_id_empresa);
  return !conexionbd.of_bd().fault();
}

void w_libro_de_iva::tomar_forma() {
  const Forma& forma = ib_de_sucursal ? libro_.de_sucursal : libro_.de_la_empresa;
  if (dw_1.definition().name == forma.definicion) return;
  dw_1.set_definition(forma.definicion);
  dw_1.set_transaction(conexionbd.of_bd());
  set_title(forma.titulo);
}

w_ruzavoz_reporte::Preguntas w_libro_de_iva::preguntas() {
  Preguntas preguntas{libro_.es_de_ventas ? "IVA Débito" : "IVA Crédito",
                      {{"periodo_inicio", is_periodo_inicio}, {"folio", il_folio}}};
  preguntas.es_de_cada_mes = true;
  if (ib_de_sucursal) preguntas.campos.push_back({"sucursal", is_sucursal});
  return preguntas;
}

// ---- its documents

int w_libro_de_iva::dw_1_ue_recuperar() {
  tomar_forma();
  const int documentos = libro_.por_dia ? reunir_por_dia() : leer(dw_1);
  if (documentos == 0) sin_movimiento();
  return documentos;
}

int w_libro_de_iva::leer(DataStore& documentos, const Text& sucursal) const {
  return documentos.retrieve(gs_id_empresa, sucursal, is_periodo_inicio, il_folio, libro_.version);
}

// Names the month's documents that have no branch. The user couldn't find them otherwise, because no list
// shows which ones they are.
Text w_libro_de_iva::sin_sucursal() const {
  constexpr int caben = 200;
  DataStore documentos(dw_1.definition().name);
  documentos.set_transaction(conexionbd.of_bd());
  const int cuantos = leer(documentos, "ninguna");
  if (cuantos <= 0) return "";
  QStringList cuales;
  for (int fila = 1; fila <= std::min(cuantos, caben); ++fila)
    cuales << trim(documentos.get(fila, "tipo_de_documento_abreviatura") + " " +
                   coalesce(documentos.get(fila, "serie_y_numero"), ""))
                  .text();
  return "Documentos del mes sin sucursal: " + Value(cuantos).text() +
         ". No están en este libro, sino en el consolidado: Reportes > IVA compras y ventas (otros "
         "reportes).\r\n\r\n" +
         cuales.join(", ") + (cuantos > caben ? QString(" y %1 más").arg(cuantos - caben) : QString());
}

// Warns about documents in the ledger that the filed book would lack, or whose VAT it would show wrongly.
Text w_libro_de_iva::wf_aviso_de_datos_omitidos() const {
  const QString los_suyos = libro_.es_de_ventas
                                ? Definition::piece("en_libro_de_ventas t")
                                : Definition::piece("es_de_compras t") + " AND d.estado_del_documento <> '2'";
  Number sin_nit, de_pequenos;
  conexionbd.of_bd()
      .select(R"(
      SELECT COUNT(IIF(c.nit IS NULL, 1, NULL)),
             COUNT(IIF(c.pequeno_contribuyente = 'S' AND (d.bienes <> 0 OR d.combustibles <> 0
                                                          OR d.servicios <> 0 OR d.importaciones <> 0), 1, NULL))
        FROM documentos_contables d
        JOIN documentos t ON t.id_documento = d.idf_documento || ''
        LEFT OUTER JOIN clientes_y_proveedores c ON c.nit = d.idf_nit
       WHERE d.idf_periodo_mensual = :mes AND t.idf_empresa = :empresa AND )" +
                  los_suyos,
              is_periodo_inicio, gs_id_empresa)
      .into(sin_nit, de_pequenos);
  if (const Fault fallo = conexionbd.of_bd().fault()) report_fault("Error de base de datos", fallo.text());
  QStringList faltan;
  if (const Text documentos = ib_de_sucursal ? sin_sucursal() : Text(""); documentos != "")
    faltan << documentos.text();
  if (!libro_.es_de_ventas && libro_.version < 3 && de_pequenos > 0)
    faltan << "Documentos del mes de pequeños contribuyentes: " + Value(de_pequenos).text() +
                  ". Este libro cuenta su IVA como crédito fiscal; el de Reportes > IVA compras, no.";
  if (sin_nit > 0)
    faltan << "Documentos del mes que no están en los libros de IVA, porque les falta el NIT o no está en "
              "Configuración > Clientes y proveedores: " +
                  Value(sin_nit).text() + ".";
  return faltan.join("\r\n\r\n");
}

int w_libro_de_iva::reunir_por_dia() {
  DataStore documentos(dw_1.definition().name);
  documentos.set_transaction(conexionbd.of_bd());
  const int filas = leer(documentos);
  dw_1.reset();
  for (const Definition::Argument& argumento : dw_1.definition().arguments)
    dw_1.set_argument(argumento.name, documentos.argument(argumento.name));
  reunir_ventas_por_dia(documentos, dw_1);
  return filas;
}

// The law requires a book even for a month without documents.
void w_libro_de_iva::sin_movimiento() {
  f_poner_encabezados(dw_1);
  const int fila = dw_1.insert();
  dw_1.set(fila, "mes_iva", f_inicio_periodo_mensual(is_periodo_inicio));
  dw_1.set(fila, "fecha", null);
  dw_1.set(fila, "razon_social", "SIN MOVIMIENTO");
  dw_1.pin(fila);
}
