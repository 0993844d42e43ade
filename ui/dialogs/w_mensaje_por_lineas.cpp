// The texts of the windows that show only a list of lines.
#include "ui/dialogs/w_mensaje_por_lineas.h"

// Fills a list with fixed rows when its window opens. The base constructor takes the title and the
// name of the list's definition, and makes one button both the default and the cancel button. Each
// derived window's on_open adds its rows through wf_agrega_linea and sorts once at the end, so the
// numbers given to the rows, not the order of the calls, decide where the lines stand.
w_mensaje_por_lineas::w_mensaje_por_lineas(const Text& titulo, const char* lista)
    : Window(Kind::Response, titulo, 3118, 1520), dw_1(*this, "dw_1", lista, {18, 20, 3050, 1196}) {
  pb_1.set_default();
  pb_1.set_cancel();
}

// Fills a new row through the row number that insert returns, and always returns 1. It doesn't
// move the row to its place, so the caller has to sort after adding its last line.
int w_mensaje_por_lineas::wf_agrega_linea(const Text& as_version, int ai_correlativo, const Text& as_cambio) {
  const int fila = dw_1.insert();
  dw_1.set(fila, "version", as_version);
  dw_1.set(fila, "orden", ai_correlativo);
  dw_1.set(fila, "descripcion", as_cambio);
  return 1;
}

// The numbers start again at 1 for each version, so lines for a new version don't require
// renumbering the older ones.
void w_historia_de_versiones::on_open() {
  wf_agrega_linea("10.02.09a", 1, "Permitir eliminar detalles contables aunque no sean de la misma sesión");
  wf_agrega_linea("10.02.09a", 2, "Hacer opcional la certificación de los estados financieros");
  wf_agrega_linea("10.02.09a", 3, "Opción de historial de versiones en el menú de ayuda");
  wf_agrega_linea("10.02.09a", 4,
                  "Cambios en la pantalla de registro de la empresa para facilitar el copiar al "
                  "portapapeles (clipboard)");
  wf_agrega_linea("10.02.09a", 5,
                  "Mejoras en la pantalla de RadeviVizad.  Ahora hay un botón que abre una ventana con el "
                  "contenido del campo");
  wf_agrega_linea("10.02.02a", 1,
                  "Corrección de descuadre al grabar un documento en el que se había usado F5");
  wf_agrega_linea("10.01.31a", 1,
                  "Hemos eliminado el historial anterior del programa y comenzamos una nueva secuencia de "
                  "mejoras");
  dw_1.sort();
}

void w_instructivo_backup::on_open() {
  for (const int vacia : {1, 2, 4, 99, 99, 99, 99, 99}) wf_agrega_linea("", vacia, "");
  wf_agrega_linea(
      "", 3, "La base de datos de Zerozez Uvirurur se encuentra almacenada en el archivo: Ruzavozv2.FDB");
  wf_agrega_linea(
      "", 5,
      "Para sacar un backup de toda la base de datos DEBE SALIR de Zerozez Uvirurur y copiar el archivo");
  wf_agrega_linea(
      "", 100,
      "Velbrook no se hace responsable por pérdida de datos ocasionada por la manipulación de la base de "
      "datos");
  dw_1.sort();
}

void w_instructivo_nerd::on_open() {
  wf_agrega_linea(
      "", 3, "Zerozez Uvirurur se conecta con la base de datos por ODBC (configurable por ODBCAD32.exe)");
  wf_agrega_linea("", 5, "El DSN de Zerozez Uvirurur Versión 2 se llama Ruzavozv2");
  wf_agrega_linea("", 6, "El DSN de Zerozez Uvirurur Versión 2 está en la pestaña DSN del Sistema");
  wf_agrega_linea("", 97, "La base de datos de Zerozez Uvirurur Versión 2 se maneja con ");
  wf_agrega_linea("", 98, "Firebird SQL (https://firebirdsql.org) es Open Source y gratuita");
  wf_agrega_linea(
      "", 101, "(Pst: Las computadoras de 64 bits tienen dos programas ODBCAD32.exe totalmente diferentes)");
  wf_agrega_linea(
      "", 103,
      "Velbrook no se hace responsable por pérdida de datos ocasionada por la manipulación de la base de "
      "datos");
  // Spacers can follow the texts because the sort comes last: 95 and 96 end up between 6 and 97.
  for (const int vacia : {2, 4, 95, 96, 98, 99, 102}) wf_agrega_linea("", vacia, "");
  dw_1.sort();
}
