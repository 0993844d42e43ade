// Messages in place of an empty list: what is missing, and where the user can create it.
#pragma once

namespace si_no_hay {

// Holds the texts that a selection window can show before it closes because its list is empty.
// While no company is open, ws_basica::on_open shows this first text in place of the list's own,
// since choosing a company has to come first.
inline constexpr const char* empresa = "Elija primero su empresa en Operación > Cambiar empresa.";
inline constexpr const char* meses =
    "No hay meses que se puedan elegir. Los de un año se crean en Configuración > Períodos contables anuales "
    "y mensuales.";
inline constexpr const char* cuentas =
    "La empresa todavía no tiene cuentas de operación. Se crean en Configuración > Catálogo de cuentas "
    "contables.";
inline constexpr const char* cuentas_bancarias =
    "La empresa todavía no tiene cuentas bancarias. Se crean en Configuración > Cuentas bancarias.";
// Names both creating and activating, because the list is also empty when branches exist but none
// is active.
inline constexpr const char* sucursales =
    "La empresa no tiene sucursales activas. Se crean y se activan en Configuración > Sucursales.";
inline constexpr const char* documentos =
    "Ningún tipo de documento está en uso. Se crean y se activan en Configuración > Tipos de documentos.";
inline constexpr const char* grupos =
    "La empresa no es miembro de ningún grupo de empresas al que usted tenga acceso completo.";

}  // namespace si_no_hay
