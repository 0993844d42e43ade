// The changes, version by version. They may stand in any order: the list sorts them.
#include "ui/dialogs/w_historia_de_versiones.h"

void w_historia_de_versiones::on_open() {
  wf_agrega_historia("10.02.09a", 1,
                     "Permitir eliminar detalles contables aunque no sean de la misma sesión");
  wf_agrega_historia("10.02.09a", 2, "Hacer opcional la certificación de los estados financieros");
  wf_agrega_historia("10.02.09a", 3, "Opción de historial de versiones en el menú de ayuda");
  wf_agrega_historia("10.02.09a", 4,
                     "Cambios en la pantalla de registro de la empresa para facilitar el copiar al "
                     "portapapeles (clipboard)");
  wf_agrega_historia("10.02.09a", 5,
                     "Mejoras en la pantalla de RadeviVizad.  Ahora hay un botón que abre una ventana con el "
                     "contenido del campo");
  wf_agrega_historia("10.02.02a", 1,
                     "Corrección de descuadre al grabar un documento en el que se había usado F5");
  wf_agrega_historia("10.01.31a", 1,
                     "Hemos eliminado el historial anterior del programa y comenzamos una nueva secuencia de "
                     "mejoras");
  dw_1.sort();
}

void w_historia_de_versiones::wf_agrega_historia(const Text& as_version, int ai_correlativo,
                                                 const Text& as_cambio) {
  const int fila = dw_1.insert();
  dw_1.set(fila, "version", as_version);
  dw_1.set(fila, "orden", ai_correlativo);
  dw_1.set(fila, "descripcion", as_cambio);
}
