// Companies and their branches.
#pragma once

#include "runtime/values/fault.h"

// Returns 1, or -1 after an error. If there is no such company, returns 1 and leaves the texts unchanged.
int f_datos_completos_empresa(const Text& as_id_empresa, Text& as_nit, Text& as_nombre_corto, Text& as_nombre,
                              Text& as_nombre_largo);
Text f_nombre_empresa(const Text& as_id_empresa);  // "" if there is no such company
bool f_existe_id_empresa(const Text& as_id);

// Locks a company until the main connection's transaction ends: no other workstation can save its chart of
// accounts or its branches, or create or delete one of its fiscal years. Get new numbers for years and months
// before you call this: the second connection raises their counters in the same row, and would wait for this
// lock.
Fault bloquear_empresa(const Text& id_empresa);

// Deletes what a deleted company has left, such as access rights and notes, so that a new company with the
// same id doesn't inherit it. Part of the transaction that creates the new company.
Fault eliminar_restos_de_empresa(const Text& id_empresa);

// Whether the company has data, such as accounts or years. Then it can be deleted only together with them.
bool tiene_datos(const Text& id_empresa);
// Tells a user who has made a company that "admin" must give him access first; "" if he is "admin".
Text aviso_de_falta_de_acceso();

int f_conteo_sucursales(const Text& as_empresa);  // counts only active branches
// The key of an active branch by its code; null when there is none. Letter case and blanks around the code
// don't matter. `codigo` gets the code as the branch has it.
Text f_existe_sucursal_activa(const Text& as_empresa, const Text& as_sucursal, Text* codigo = nullptr);
Text f_nombre_sucursal(const Text& as_id_sucursal);
