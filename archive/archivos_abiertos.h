// The open archives, each identified by a small number.
#pragma once

namespace archivos_abiertos {

unsigned agregar(void* archivo);  // returns the archive's number; 0 if `archivo` is null
void* buscar(unsigned numero);    // null if no open archive has this number
void* quitar(unsigned numero);

}  // namespace archivos_abiertos
