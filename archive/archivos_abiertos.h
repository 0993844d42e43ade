// The archives that are open, by the small numbers that stand for them.
#pragma once

namespace archivos_abiertos {

unsigned agregar(void* archivo);  // 0 for none
void* buscar(unsigned numero);    // null when there is none
void* quitar(unsigned numero);

}  // namespace archivos_abiertos
