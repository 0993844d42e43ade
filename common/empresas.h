// What the books know about a company and its branches.
#pragma once

#include "runtime/values/fault.h"

// 1, or -1 on an error. The texts keep what they held when there is no such company.
int f_datos_completos_empresa(const Text& as_id_empresa, Text& as_nit, Text& as_nombre_corto, Text& as_nombre,
                              Text& as_nombre_largo);
Text f_nombre_empresa(const Text& as_id_empresa);  // "" when there is none
bool f_existe_id_empresa(const Text& as_id);

// From now on until the transaction of the main connection ends, no other workstation saves the company's
// chart of accounts or its branches, or creates or deletes one of its fiscal years. The company's row, which
// it keeps, also holds the counters of the years and their months: until then this one gets no number from
// them either.
Fault bloquear_empresa(const Text& id_empresa);

// Deletes the access rights, notes and groups that a deleted company has left: a new one of the same id must
// not inherit them. Part of the transaction that creates it.
Fault eliminar_restos_de_empresa(const Text& id_empresa);

// Whether something was entered for it that goes only together with all of its data.
bool tiene_datos(const Text& id_empresa);
// Whoever has just made a company doesn't see it before he has access; "" for "admin".
Text quien_da_acceso();

int f_conteo_sucursales(const Text& as_empresa);  // the active ones
// The key of an active branch by its code; null when there is none.
Text f_existe_sucursal_activa(const Text& as_empresa, const Text& as_sucursal);
Text f_nombre_sucursal(const Text& as_id_sucursal);
