// The open archives, each identified by a small number.
#pragma once

namespace archivos_abiertos {

unsigned agregar(void* archivo);  // returns its number, 0 for null
void* buscar(unsigned numero);    // null if there is none
void* quitar(unsigned numero);

}  // namespace archivos_abiertos
