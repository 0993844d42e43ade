// The rules of a company's form.
#include "catalogs/companies/w_empresas.h"

#include "app/conexiones.h"
#include "common/cuentas.h"
#include "common/empresa_actual.h"
#include "common/empresas.h"
#include "common/mascaras.h"
#include "common/nit.h"
#include "runtime/values/functions.h"

w_empresas::w_empresas() : w_base_1_entidad("Empresas", "dw_empresas", Filas::DeTodos) {
  wf_registrar_entidad("la empresa", "nombre", "id_empresa");
  for (const char* campo : {"id_empresa", "periodos_por_ano", "mascara_de_cuenta", "mes_fiscal_inicial"})
    wf_campo_protegido(campo);
  dw_1.mandatory = {"nombre", "nombre_largo"};
  f_cargar_formatos_de_cuentas(dw_1.child("mascara_de_cuenta"));
}

// Begins at the current company. Its row takes no text until the user moves the cursor, or he could overwrite
// it by mistake.
int w_empresas::dw_1_ue_recuperar() {
  const int filas = dw_1.retrieve(gs_usuario);
  int actual = dw_1.find("id_empresa", gs_id_empresa);
  for (int fila = 1; fila <= filas && actual == 0; ++fila)
    if (upper(dw_1.get(fila, "id_empresa")) == upper(gs_id_empresa)) actual = fila;
  ir_a(actual);
  dw_1.refuse_text_until_moved();
  return filas;
}

int w_empresas::dw_1_itemchanged(int fila, Text campo, Text texto) {
  if (campo == "iso_pais" && texto != dw_1.get(fila, campo)) wf_cambio_iso_pais(fila, texto);
  // The legal books show "nombre_largo" in their headings. In a new company it follows "nombre" until the
  // user types another text.
  if (campo == "nombre" && is_new(dw_1.status(fila)) &&
      dw_1.get(fila, "nombre_largo").same_as(dw_1.get(fila, campo)))
    dw_1.set(fila, "nombre_largo", texto);
  if (campo == "nit" && trim(texto) != "" && dw_1.get(fila, "iso_pais") == "GT" && !f_validar_nit_gt(texto) &&
      !confirmar_nit(texto))
    return refused_and_told;
  if (campo != "id_empresa") return 0;
  // Nobody sees blanks around an id, but with them it would be another id.
  const Text id = trim(texto);
  dw_1.set(fila, "id_empresa", id == "" ? null : id);
  return 2;
}

void w_empresas::wf_cambio_iso_pais(int fila, const Text& as_texto) {
  static const struct {
    const char *iso_pais, *nombre, *moneda, *autoridad;
  } paises[] = {{"GT", "Guatemala", "Quetzales", "Superintendencia de Administración Tributaria"},
                {"HN", "Honduras", "Lempiras", "Dirección Ejecutiva de Ingresos"},
                {"SV", "El Salvador", "Dólares", "Ministerio de Hacienda"}};
  for (const auto& pais : paises) {
    if (as_texto != pais.iso_pais) continue;
    if (messagebox(
            "Cambio de país",
            Text("Ha cambiado el país a ") + pais.nombre + ". ¿Desea cambiar 'Moneda' y 'Autoridad Fiscal' ?",
            icon::Question, button::SiNo) != 1)
      return;
    dw_1.set(fila, "nombre_corto", pais.moneda);
    dw_1.set(fila, "autoridad_fiscal", pais.autoridad);
  }
}

// A company with data can only be deleted with all its books, by another menu command.
void w_empresas::dw_1_ue_eliminar() {
  const int fila = dw_1.row();
  if (fila == 0 || is_new(dw_1.status(fila)) || !tiene_datos(dw_1.original(fila, "id_empresa")))
    return w_base_1_entidad::dw_1_ue_eliminar();
  messagebox("Borrar la empresa",
             "\"" + dw_1.get(fila, "nombre") + "\" ya tiene datos. " +
                 (gs_usuario == "admin"
                      ? "Se elimina con todos ellos en Archivo > Eliminar los datos de una empresa. "
                      : "Solo \"admin\" puede eliminarla con todos ellos. ") +
                 "Si solo debe dejar de ofrecerse, quite aquí la marca de \"Activa\".");
}

// The save may have changed or deleted the current company, so it is read again.
int w_empresas::dw_1_ue_salvar() {
  if (dw_1.accept() < 0) return -1;
  QStringList nuevas;
  for (int fila = 1; fila <= dw_1.row_count(); ++fila)
    if (dw_1.status(fila) == RowStatus::NewModified) nuevas << dw_1.get(fila, "nombre").text();
  if (w_base_1_entidad::dw_1_ue_salvar() < 0) return -1;
  if (const Text aviso = aviso_de_falta_de_acceso(); aviso != "" && !nuevas.isEmpty())
    messagebox("Empresas", "Se creó \"" + Text(nuevas.join("\", \"")) + "\". " + aviso);
  if (gs_id_empresa == "") return 1;
  if (abrir_empresa(gs_id_empresa) && conexionbd.of_bd().sqlcode() == 100) cerrar_empresa();
  return 1;
}

Fault w_empresas::wf_antes_de_salvar() {
  for (int fila = 1; fila <= dw_1.row_count(); ++fila)
    if (dw_1.status(fila) == RowStatus::NewModified)
      if (Fault fallo = eliminar_restos_de_empresa(dw_1.get(fila, "id_empresa"))) return fallo;
  return {};
}

// Fills in the levels of accounts that were created before their company had a mask.
Fault w_empresas::wf_despues_de_salvar() { return completar_niveles(); }
