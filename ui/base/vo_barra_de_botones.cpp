// The eleven buttons of the maintenance windows.
#include "ui/base/vo_barra_de_botones.h"

#include "common/messagebox.h"

namespace {

// A button's number is its position in this table plus one, so a new row in the middle would
// renumber the buttons after it. `x` is independent of that: button 9, at 1792, stands to the
// right of 10 and 11.
constexpr struct {
  const char *dibujo, *tip, *evento;
  int x;
} botones[] = {{"SaveToDisk.jpg", "Salvar", "ue_boton_salvar", 0},
               {"Retrieve.jpg", "Recuperar", "ue_boton_recuperar", 178},
               {"Blank.jpg", "Agregar", "ue_boton_insertar", 357},
               {"First.jpg", "Primero", "ue_boton_primero", 535},
               {"Previous.jpg", "Anterior", "ue_boton_previo", 713},
               {"Next.jpg", "Siguiente", "ue_boton_siguiente", 891},
               {"Last.jpg", "Ultimo", "ue_boton_ultimo", 1070},
               {"Delete.jpg", "Eliminar", "ue_boton_eliminar", 1248},
               {"Find.jpg", "Filtrar", "ue_boton_ordenar", 1792},
               {"Import.jpg", "Importar", "ue_boton_importar", 1426},
               {"Help.png", "Ayuda", "ue_boton_help", 1609}};

}  // namespace

vo_barra_de_botones::vo_barra_de_botones(QWidget& owner, const char* name, const Place& place)
    : vo_botones(owner, name, place, {39, 183, 160}) {
  int indice = 0;
  for (const auto& [dibujo, tip, evento, x] : botones) {
    of_activar_boton(++indice, dibujo, "", evento, tip);
    boton(indice).move_to(x, 0);
  }
  // Must follow the loop, because of_activar_boton() shows each button that it sets up.
  of_deshabilitar(9);
  of_deshabilitar(10);
  // Tab visits the most used buttons first.
  const int orden[] = {1, 3, 8, 4, 5, 6, 7, 9, 10, 11, 2};
  // Links neighbours pair by pair: 1 to 3, 3 to 8, and so on up to 11 to 2.
  for (std::size_t i = 1; i < std::size(orden); ++i) setTabOrder(&boton(orden[i - 1]), &boton(orden[i]));
}

// Slots 12 to 16 exist in the base class but are refused here. The result is 1 even then.
int vo_barra_de_botones::mostrar(int indice, bool habilitado) {
  if (indice >= 1 && indice <= int(std::size(botones))) {
    // Hiding alone isn't enough: wf_siguiente_paso() asks whether button 10 is enabled before it
    // mentions importing.
    boton(indice).setEnabled(habilitado);
    boton(indice).setVisible(habilitado);
  } else {
    messagebox("Error", "Objeto: vo_barra_de_botones. Se recibió un indice inadecuado " + Text(indice) +
                            " cuando la barra solo tiene " + Text(int(std::size(botones))));
  }
  return 1;
}
