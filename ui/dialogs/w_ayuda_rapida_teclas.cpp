// Lists the keys, and what each one does.
#include "ui/dialogs/w_ayuda_rapida_teclas.h"

w_ayuda_rapida_teclas::w_ayuda_rapida_teclas()
    : Window(Kind::Popup, "Consulta rápida de teclas", 2898, 1580,
             TitleBar | CloseBox | MinimiseBox | Centred) {
  pb_ok.set_default();
  pb_ok.set_cancel();
}

void w_ayuda_rapida_teclas::dw_1_constructor() {
  wf_insertar("Todas", "F2", "Ayuda en línea", "En campos color cyan dispara pantalla de selección fácil");
  wf_insertar("Todas", "F4", "Agregar registro", "Agrega un nuevo registro");
  wf_insertar("Todas", "F5", "Valor automático",
              "En campos color amarillo pálido rellena el campo automáticamente");
  wf_insertar("Todas", "F11", "Grabar", "Ingresa los datos a la base de datos");
  wf_insertar("Documentos", "Shift-F7", "Crear plantilla",
              "Crea plantilla de jornalización contable del proveedor/cliente");
  wf_insertar("Documentos", "F7", "Aplicar plantilla",
              "Aplica la plantilla jornalización contable del proveedor/cliente");
  wf_insertar("Documentos", "F9", "Tipo de documento",
              "Selecciona el tipo de documentos que se va a ingresar");
  wf_insertar("Proveedores", "F8", "Salvar y cerrar",
              "Intenta salvar el documento y luego cerrar la ventana");
  wf_insertar("Donde aplique", "F12", "Imprimir", "Imprimir el documento o reporte");
}

void w_ayuda_rapida_teclas::wf_insertar(const Text& pantalla, const Text& tecla, const Text& funcion,
                                        const Text& descripcion) {
  const int fila = dw_1.insert();
  dw_1.set(fila, "pantalla", pantalla);
  dw_1.set(fila, "tecla", tecla);
  dw_1.set(fila, "funcion", funcion);
  dw_1.set(fila, "descripcion", descripcion);
}
