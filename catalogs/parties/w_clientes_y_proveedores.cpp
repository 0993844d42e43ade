// The rules of the register: how a NIT is written, and what is asked before one is deleted or renamed.
#include "catalogs/parties/w_clientes_y_proveedores.h"

#include "app/conexiones.h"
#include "catalogs/parties/documentos_de_un_nit.h"
#include "common/clientes_y_proveedores.h"
#include "common/nit.h"
#include "common/salvar.h"
#include "common/ventanas.h"
#include "runtime/database/retry.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"

w_clientes_y_proveedores::w_clientes_y_proveedores(Kind tipo)
    : w_base_1_entidad("Clientes y proveedores", "dw_clientes_y_proveedores", Filas::DeTodos, tipo) {
  ii_help_topic_id = 5;
  wf_registrar_entidad("el nit de ", "razon_social");
  wf_campo_protegido("nit");
  wf_campos_con_historia({{{"pequeno_contribuyente"},
                           QString(R"(
      SELECT d.id_documento_contable FROM documentos_contables d
        JOIN documentos t ON t.id_documento = d.idf_documento || ''
        JOIN clientes_y_proveedores c ON c.nit = d.idf_nit
       WHERE d.idf_nit = :nit AND d.valor <> 0 AND %1
         AND COALESCE(c.pequeno_contribuyente, 'N') <> :pequeno_contribuyente)")
                               .arg(Definition::piece("es_de_compras t"))}},
                         "Son de todas las empresas, no solo de la actual.\r\n\r\n"
                         "Sus asientos conservan el IVA con que se contabilizaron. Los libros de compras que "
                         "se impriman de nuevo los mostrarán con los datos de ahora.\r\n\r\nSi revierte uno "
                         "de ellos, su asiento devuelve el IVA de entonces, y el libro, el de ahora.");
  f_pone_indicador_de_fila(dw_1, rgb(255, 255, 0));
  dw_1.before_deletion = [this](const Value& nit) { return borrados_.trasladar_sus_documentos(nit); };

  tabpage_2.set_tip("Plantilla de jornalización");
  tabpage_2.set_shown(empresa.id() != "");
  wf_agregar_lista({.dw = &dw_2,
                    .de_la_fila = true,
                    .fija = true,
                    .que_ayuda = "La plantilla se guarda con Shift+F7 en el ingreso de documentos."});
}

int w_clientes_y_proveedores::dw_1_ue_recuperar() {
  borrados_.olvidar();
  return dw_1.retrieve();
}

// ---- the template

void w_clientes_y_proveedores::tab_1_selectionchanged(int pagina) {
  w_base_1_entidad::tab_1_selectionchanged(pagina);
  dw_2_ue_recuperar();
}

// Reads the party's template only while its page is visible. Otherwise the database would be asked for each
// party that the cursor passes.
int w_clientes_y_proveedores::dw_2_ue_recuperar() {
  if (tab_1.selected() == 1) return 0;
  dw_2.column("cuenta").set_mask(empresa.mascara());
  if (dw_1.row() > 0) return dw_2.retrieve(empresa.id(), dw_1.get(dw_1.row(), "nit"));
  dw_2.reset();
  return 0;
}

// ---- typing

int w_clientes_y_proveedores::dw_1_itemchanged(int fila, Text campo, Text texto) {
  const Text nit = upper(trim(texto));
  if (campo != "nit" || nit == "") return 0;
  if ((!f_validar_nit(nit) && !confirmar_nit(nit)) || !wf_confirmar_otra_escritura(nit))
    return refused_and_told;
  dw_1.set(fila, "nit", nit);
  return 2;
}

// If the NIT is already registered in another spelling, such as 12K for 12-K, asks whether to register this
// one, too. Doesn't ask if the user has deleted the other spelling: this is how he corrects it.
bool w_clientes_y_proveedores::wf_confirmar_otra_escritura(const Text& nit) const {
  Text registrado = nit;
  if (!f_existe_cliente_y_proveedor(registrado) || registrado == nit || borrados_.contiene(registrado))
    return true;
  return confirmar_lo_inusual("Alerta", "Ya está registrado el NIT " + registrado + " (" +
                                            f_razon_social_proveedor(registrado) +
                                            "). ¿Desea registrar también el NIT " + nit + "?");
}

// ---- deleting

void w_clientes_y_proveedores::dw_1_ue_eliminar() {
  const int fila = dw_1.row();
  if (fila == 0) return;
  if (dw_1.status(fila) == RowStatus::New && !dw_1.is_typing())
    return w_base_1_entidad::dw_1_ue_eliminar();  // deletes an empty row without a question
  const Text nit = dw_1.get(fila, "nit");
  // A new row has no documents: those with its NIT belong to a stored row, which isn't deleted.
  const bool esta_guardado = dw_1.status(fila) >= RowStatus::Stored;
  Text destino;
  if (esta_guardado && !borrados_.elegir_destino(nit, destino)) return;
  // A NIT that is still being typed isn't in the row yet, only in the editor.
  const Text escrito = dw_1.column_name() == "nit" ? dw_1.edit_text() : Text("");
  if (messagebox(
          "Borrar el NIT [" + coalesce(nit, escrito) + "] de ' " + wf_nombre_de_fila(lista(dw_1), fila) + "'",
          "¿Está seguro que desea hacerlo?", icon::Question, button::SiNo, 2) != 1)
    return;
  if (esta_guardado) borrados_.agregar(nit, destino);
  dw_1.remove(fila);
}

// ---- saving

// Asks before a party's new name appears in the books of closed months, which may already be printed. The
// sales books can keep the former name, but purchase books and the ledger always show the new one.
bool w_clientes_y_proveedores::wf_confirmar() {
  con_nombre_nuevo_.clear();
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    const Text anterior = coalesce(dw_1.original(fila, "razon_social"), "");
    if (!wf_cambio(fila, "razon_social") || anterior == "") continue;
    const Text nit = dw_1.get(fila, "nit");
    int ventas = 0, compras = 0;
    if (deshacer_si_fallo(contar_en_meses_cerrados(nit, anterior, ventas, compras))) return false;
    const Text titulo = "Otro nombre para el NIT [" + nit + "]";
    const Text lo_siguen =
        "El libro mayor y los libros de compras muestran siempre el nombre nuevo, también en "
        "meses cerrados. El cambio vale para todas las empresas, no solo para la actual.";
    if (ventas == 0 && compras > 0 &&
        !confirmar_lo_inusual(titulo, "Compras a \"" + anterior +
                                          "\" en meses cerrados: " + string(Number(compras), "#,##0") +
                                          ".\r\n\r\n" + lo_siguen + "\r\n\r\n¿Desea salvar el nombre nuevo?"))
      return false;
    if (ventas == 0) continue;
    const int respuesta = messagebox(
        {.titulo = titulo,
         .mensaje =
             "Ventas a \"" + anterior + "\" en meses cerrados: " + string(Number(ventas), "#,##0") +
             ".\r\n\r\n¿Es una corrección?\r\n\r\nSi: también esos meses mostrarán el nombre corregido, "
             "en libros de ventas ya impresos.\r\nNo: se llama así desde ahora. Los libros de ventas de "
             "meses cerrados conservan el nombre anterior.\r\n\r\n" +
             lo_siguen,
         .simbolo = icon::Question,
         .botones = button::SiNoCancelar,
         .predeterminado = 2,
         .es_previsible = false});
    if (respuesta != 1 && respuesta != 2) return false;
    if (respuesta == 2) con_nombre_nuevo_ << nit.text();
  }
  return true;
}

int w_clientes_y_proveedores::dw_1_ue_salvar() {
  if (w_base_1_entidad::dw_1_ue_salvar() < 0) return -1;
  avisar_a_las_ventanas("ue_documentos_cambiados");
  borrados_.olvidar();
  if (!con_otra_retencion_.isEmpty())
    messagebox("Mensaje del sistema", "Ya hay documentos de " + Text(con_otra_retencion_.join(", ")) +
                                          ".\r\n\r\nConservan la retención con que se contabilizaron.");
  return 1;
}

Fault w_clientes_y_proveedores::wf_revisar() {
  for (int fila = 1; fila <= dw_1.row_count(); ++fila)
    if (is_new(dw_1.status(fila)))
      if (Fault fallo = revisar_que_nadie_lo_registre(dw_1.get(fila, "nit"))) return fallo;
  return {};
}

// Locks the documents' months before the register is written, because the save of a document also locks its
// month before it reads the register. In another order, the two saves could wait for each other.
Fault w_clientes_y_proveedores::wf_bloquear() {
  std::vector<DocumentosDeUnNit> renombrados;
  for (int fila = 1; fila <= dw_1.row_count(); ++fila)
    if (wf_cambio(fila, "razon_social"))
      renombrados.push_back({dw_1.get(fila, "nit"), coalesce(dw_1.original(fila, "razon_social"), "")});
  return borrados_.bloquear(renombrados);
}

Fault w_clientes_y_proveedores::wf_antes_de_salvar() {
  con_otra_retencion_.clear();
  Fault fallo;
  retry_while_locked(conexionbd.of_bd(), [&] {
    conexionbd.of_bd().rollback();  // unlocks the NITs of the previous try: others may be waiting
    fallo = wf_bloquear();
  });
  return fallo;
}

// Writes a party's new name into its documents. This comes last, because documents of a deleted NIT may just
// have moved to this party, and then show the party's former name.
Fault w_clientes_y_proveedores::wf_despues_de_salvar() {
  Connection& bd = conexionbd.of_bd();
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    const Text nit = dw_1.get(fila, "nit");
    if (wf_cambio(fila, "razon_social"))
      if (Fault fallo =
              cambiar_nombre(nit, dw_1.original(fila, "razon_social"), dw_1.get(fila, "razon_social"),
                             !con_nombre_nuevo_.contains(nit.text())))
        return fallo;
    if (wf_cambio(fila, "porcentaje_retencion")) {
      if (tiene_documentos(nit)) con_otra_retencion_ += nit.text();
      if (Fault fallo = bd.fault()) return fallo;
    }
  }
  return {};
}
