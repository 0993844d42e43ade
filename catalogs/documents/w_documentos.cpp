// The rules of the form for document types, and the copy of a type.
#include "catalogs/documents/w_documentos.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "app/llaves.h"
#include "catalogs/documents/contradicciones.h"
#include "common/codigos_de_documentos.h"
#include "common/mascaras.h"
#include "common/messagebox.h"
#include "runtime/database/retry.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"
#include "runtime/window/keys.h"
#include "runtime/window/services.h"
#include "ui/select/ws_documentos.h"

namespace {

const std::vector<Name> cuentas = {"idf_cuenta_contable_docto", "idf_cuenta_contable_isr_credito",
                                   "idf_cuenta_contable_isr", "idf_cuenta_contable_complemento",
                                   "idf_cuenta_contable_iva"};

const QString sus_documentos =
    "SELECT d.id_documento_contable FROM documentos t "
    "JOIN documentos_contables d ON d.idf_documento = t.id_documento WHERE t.id_documento = :id_documento";
// Selects the documents that reports show differently when the total moves from debit to credit: those of a
// bank account, purchases and sales. Documents with withheld tax are selected by
// d_documentos_con_otra_retencion.
QString con_lado() {
  return " AND d.valor <> 0 AND (t.idf_cuentabancaria IS NOT NULL OR " +
         Definition::piece("en_libros_de_iva t") + ")";
}

// Returns a fault for a type without a VAT account, unless the company needs none because its VAT rate is 0
// in all fiscal years.
Fault revisar_que_no_lleve_iva(const Text& id_empresa) {
  Connection& bd = conexionbd.of_bd();
  const Value tasa =
      bd.select("SELECT MAX(COALESCE(tasa_de_iva, 0)) FROM periodos_anuales WHERE idf_empresa = :empresa",
                id_empresa)
          .value_or(null);
  if (Fault fallo = bd.fault()) return fallo;
  if (tasa == 0) return {};
  return "Falta la cuenta de IVA: sin ella, las ventas se contabilizan con el IVA incluido.\r\n\r\n"
         "Una empresa con tasa de IVA 0 en sus años fiscales no la necesita.";
}

}  // namespace

w_documentos::w_documentos() : w_base_1_entidad("Tipos de documentos", "dw_documentos") {
  ii_help_topic_id = 10;
  wf_registrar_entidad("el tipo de documento", "nombre", "abreviatura");
  wf_campo_llave("id_documento");
  wf_campo_protegido("abreviatura");
  dw_1.mandatory = {"abreviatura"};  // legal books show the abbreviation
  wf_campos_con_historia(
      {{{"solo_cierre_y_apertura", "poliza_resumen"}, sus_documentos},
       {{"idf_cuentabancaria"}, sus_documentos + " AND d.valor <> 0"},
       {{"forma_que_afecta_iva", "signo_cxc", "signo_cxp"},
        sus_documentos + " AND d.valor <> 0 AND d.idf_nit IS NOT NULL"},
       {{"signo_contable"}, sus_documentos + con_lado()},
       {{"idf_cuenta_contable_docto", "idf_cuenta_contable_complemento", "signo_contable",
         "idf_cuenta_contable_isr", "signo_isr", "idf_cuenta_contable_isr_credito", "signo_isr_credito"},
        Definition::named("d_documentos_con_otra_retencion")->select}},
      "Un tipo nuevo los deja como están. \"Importar\" copia uno.");
  uo_botones.of_habilitar_importar();
  dw_1.column("solo_cierre_y_apertura").set_background(gl_color_dropdown);
}

void w_documentos::wf_llenar_listas() {
  dw_1.fill_optional_lists(cuentas, empresa.id(), f_mascara_para_string(empresa.mascara()),
                           empresa.niveles());
  dw_1.fill_optional_list("idf_cuentabancaria", empresa.id());
}

void w_documentos::dw_1_ue_insertar() {
  const auto tono = [] { return random_number(256) - 1; };
  dw_1.column("color_rgb").set_initial(rgb(tono(), tono(), tono()));
  w_base_1_entidad::dw_1_ue_insertar();
}

// When the user changes a setting, proposes values for the settings that depend on it. He may replace them.
void w_documentos::dw_1_itemchanged(int fila, Text campo, Text texto) {
  const Value elegido = texto == "" ? null : texto;
  if (elegido.same_as(dw_1.get(fila, campo))) return;  // the user has chosen the same value again
  if (campo == "forma_que_afecta_iva" && elegido != forma::SinIva) {
    wf_proponer_lados(fila, forma::lleva_el_iva_al_debe(elegido) ? -1 : 1);
    wf_proponer_saldos(fila, elegido, dw_1.get(fila, "idf_cuenta_contable_docto"));
  }
  if (campo == "idf_cuentabancaria") wf_proponer_cuenta_del_total(fila, elegido);
  if (campo == "idf_cuenta_contable_docto") wf_seguir_al_total(fila, elegido);
  if (campo == "forma_que_afecta_iva" || campo == "idf_cuenta_contable_docto")
    wf_volver_a_lo_guardado(fila, campo, elegido);
}

// When the user chooses another VAT relation or account for the total, other settings change, too. If he
// returns to the stored choice, this also restores the other settings.
void w_documentos::wf_volver_a_lo_guardado(int fila, const Name& cambiado, const Value& elegido) {
  if (is_new(dw_1.status(fila))) return;
  for (const char* campo : {"forma_que_afecta_iva", "idf_cuenta_contable_docto"})
    if (!(cambiado == campo ? elegido : dw_1.get(fila, campo)).same_as(dw_1.original(fila, campo))) return;
  for (const char* suyo : {"signo_contable", "signo_isr", "signo_isr_credito", "signo_cxc", "signo_cxp"})
    dw_1.set(fila, suyo, dw_1.original(fila, suyo));
}

// Moves the total to the column `lado` (1 debit, -1 credit), and withheld tax with it. If there is a withheld
// tax in each column, the two swap their columns.
void w_documentos::wf_proponer_lados(int fila, int lado) {
  int de_antes = coalesce(dw_1.get(fila, "signo_isr"), 0) + coalesce(dw_1.get(fila, "signo_isr_credito"), 0);
  if (de_antes == 0) de_antes = coalesce(dw_1.get(fila, "signo_contable"), 0);
  if (de_antes * lado < 0)
    for (const char* isr : {"signo_isr", "signo_isr_credito"}) dw_1.set(fila, isr, -dw_1.get(fila, isr));
  dw_1.set(fila, "signo_contable", lado);
}

// If something is sold or bought on credit, the type changes the balance of the customer or supplier.
void w_documentos::wf_proponer_saldos(int fila, const Text& relacion, const Value& cuenta_del_total) {
  const int crece = forma::lleva_el_iva_al_debe(relacion) == forma::es_de_compras(relacion) ? 1 : -1;
  const bool al_credito = wf_es_al_credito(fila, cuenta_del_total);
  dw_1.set(fila, "signo_cxc", al_credito && forma::es_de_ventas(relacion) ? crece : 0);
  dw_1.set(fila, "signo_cxp", al_credito && forma::es_de_compras(relacion) ? crece : 0);
}

void w_documentos::wf_seguir_al_total(int fila, const Value& cuenta) {
  const Text relacion = coalesce(dw_1.get(fila, "forma_que_afecta_iva"), forma::SinIva);
  if (relacion != forma::SinIva && !cuenta.is_null() &&
      wf_es_al_credito(fila, cuenta) != wf_es_al_credito(fila, dw_1.get(fila, "idf_cuenta_contable_docto")))
    wf_proponer_saldos(fila, relacion, cuenta);
}

// Whether the type is for buying or selling on credit: its total goes to `cuenta`, an account for debts. If
// the total has no account, the type is on credit if it changes the balance of customers or suppliers.
bool w_documentos::wf_es_al_credito(int fila, const Value& cuenta) {
  if (cuenta.is_null())
    return coalesce(dw_1.get(fila, "signo_cxc"), 0) != 0 || coalesce(dw_1.get(fila, "signo_cxp"), 0) != 0;
  const DataStore& lista = dw_1.child("idf_cuenta_contable_docto");
  const Value tipo = lista.get(lista.find("id_cuenta_contable", cuenta), "idf_tipo_de_cuenta");
  return tipo == gs_clasificacion_cuentas_por_cobrar || tipo == gs_clasificacion_cuentas_por_pagar;
}

// Proposes the bank's ledger account for the total, unless the user has chosen another account.
void w_documentos::wf_proponer_cuenta_del_total(int fila, const Text& banco) {
  const Name del_total = "idf_cuenta_contable_docto";
  const DataStore& bancos = dw_1.child("idf_cuentabancaria");
  const auto cuenta_de = [&](const Value& id) {
    return bancos.get(bancos.find("id_cuentabancaria", id), "idf_cuenta_contable");
  };
  if (!is_new(dw_1.status(fila)) ||
      !dw_1.get(fila, del_total).same_as(cuenta_de(dw_1.get(fila, "idf_cuentabancaria"))))
    return;
  const Value cuenta = cuenta_de(banco);
  wf_seguir_al_total(fila, cuenta);
  dw_1.set(fila, del_total, cuenta);
}

void w_documentos::dw_1_buttonclicked(int fila, Text boton) {
  if (boton == "b_color" && dw_1.set_row(fila)) ue_elegir_color();
}

int w_documentos::wf_tecla(DataWindow& adw, int key) {
  if (adw.column_name() != "dummyfield" || (key != Key::F2 && key != Key::Space))
    return w_base_1_entidad::wf_tecla(adw, key);
  post(*this, "ue_elegir_color");
  return 1;
}

void w_documentos::ue_elegir_color() {
  const int fila = dw_1.row();
  const Text color = open_window("w_colour_picker", string(coalesce(dw_1.get(fila, "color_rgb"), 0))).text;
  if (color != "") dw_1.set(fila, "color_rgb", integer(color));
}

void w_documentos::wf_ir_a(int fila, const Name& campo) {
  ir_a(fila);
  dw_1.set_column(campo);
  dw_1.take_focus();
}

Fault w_documentos::wf_revisar() {
  constexpr struct {
    const char *lado, *de;
  } lados[] = {{"signo_contable", "el total"},
               {"signo_isr_credito", "la retención ISR 1"},
               {"signo_isr", "la retención ISR 2"}};
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    const RowStatus estado = dw_1.status(fila);
    if (estado != RowStatus::NewModified && estado != RowStatus::StoredModified) continue;
    for (const auto& [lado, de] : lados) {
      if (dw_1.get(fila, QString("pide_") + lado) != 1 || coalesce(dw_1.get(fila, lado), 0) != 0) continue;
      wf_ir_a(fila, lado);
      return "Falta elegir si " + Text(de) + " va en el debe o en el haber.";
    }
    if (!forma::le_falta_la_cuenta_de_iva(dw_1.get(fila, "forma_que_afecta_iva"),
                                          dw_1.get(fila, "idf_cuenta_contable_iva")))
      continue;
    if (Fault fallo = revisar_que_no_lleve_iva(empresa.id())) {
      wf_ir_a(fila, "idf_cuenta_contable_iva");
      return fallo;
    }
  }
  return {};
}

// Asks before a new type for purchases is saved without a VAT account: the VAT would be in the purchase book,
// but not in the ledger. That is right only if the company may not claim this VAT.
bool w_documentos::wf_confirmar() {
  QStringList tipos;
  int primero = 0;
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    if (!is_new(dw_1.status(fila)) || dw_1.get(fila, "compra_sin_cuenta_de_iva") != 1) continue;
    if (tipos.isEmpty()) primero = fila;
    tipos << "\"" + wf_nombre_de_fila(lista(dw_1), fila).text() + "\"";
  }
  if (tipos.isEmpty() || !revisar_que_no_lleve_iva(empresa.id()) ||
      confirmar_lo_inusual(
          "Confirmación",
          "Sin cuenta de IVA, el IVA de estas compras queda en el gasto o en la mercadería. ¿Desea "
          "salvar así " +
              Text(tipos.size() == 1 ? "el tipo " : "los tipos ") + tipos.join(", ") +
              "?\r\n\r\nSolo es correcto donde la empresa no lo puede acreditar."))
    return wf_confirmar_contradicciones();
  wf_ir_a(primero, "idf_cuenta_contable_iva");
  return false;
}

bool w_documentos::wf_confirmar_contradicciones() {
  QStringList todas;
  int primera = 0;
  Name campo = "";
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    const RowStatus estado = dw_1.status(fila);
    if (estado != RowStatus::NewModified && estado != RowStatus::StoredModified) continue;
    const std::vector<Contradiccion> suyas = contradicciones_nuevas(dw_1, fila);
    if (suyas.empty()) continue;
    if (primera == 0) {
      primera = fila;
      campo = suyas.front().campo;
    }
    todas << "\r\n" + wf_nombre_de_fila(listas().front(), fila).text() + ":";
    for (const Contradiccion& una : suyas) todas << "- " + una.texto;
  }
  if (todas.isEmpty() ||
      confirmar_lo_inusual("Confirmación", "Hay ajustes que se contradicen. ¿Desea salvarlos así?\r\n" +
                                               Text(todas.join("\r\n"))))
    return true;
  wf_ir_a(primera, campo);
  return false;
}

// ---- copying a type

void w_documentos::ue_importar() {
  if (dw_1.accept() < 0) return;
  const QString elegido = open_window("ws_tipos_documentos_todas_empresas").text.text();
  if (elegido.isEmpty()) return;
  const QStringList llaves = elegido.split(separador_de_llaves.text());
  const Text id_empresa = llaves.first(), id_documento = llaves.last();

  DataStore origen("dw_documentos");
  origen.set_transaction(conexionbd.of_bd());
  if (origen.retrieve(id_empresa) < 0) return;
  if (const int fila = origen.find("id_documento", id_documento); fila > 0) return wf_copiar_de(origen, fila);
  messagebox("Error", "No encuentro el documento '" + id_documento + "'");
  copy_to_clipboard(id_documento);
}

// Locks the types in the order of their keys, as the save of a document does. In another order, the two saves
// could wait for each other.
Fault w_documentos::wf_antes_de_salvar() {
  Connection& bd = conexionbd.of_bd();
  retry_while_locked(bd, [&] {
    Text tipo;
    for (auto tipos = bd.cursor("SELECT id_documento FROM documentos WHERE idf_empresa = :empresa "
                                "ORDER BY id_documento WITH LOCK",
                                empresa.id());
         tipos.fetch(tipo);)
      continue;
  });
  return bd.fault();
}

// A copy from another company loses the accounts, banks and groups of that company.
void w_documentos::wf_copiar_de(DataStore& origen, int fila) {
  const Value abreviatura = origen.get(fila, "abreviatura");
  const bool en_uso = !abreviatura.is_null() && dw_1.find("abreviatura", abreviatura) > 0;
  if (en_uso)
    messagebox("Alerta del sistema", "Debe usar una nueva abreviatura pues la original (" + abreviatura +
                                         ") ya está siendo utilizada por otro tipo de documento");

  const bool es_de_otra = origen.get(fila, "idf_empresa") != empresa.id();
  const int copia = dw_1.row_count() + 1;
  origen.copy_rows(fila, fila, dw_1, copia);
  dw_1.set(copia, "id_documento", f_crea_llave());
  dw_1.set(copia, "idf_empresa", empresa.id());
  if (en_uso) dw_1.set(copia, "abreviatura", null);
  dw_1.set(copia, "activo", "S");
  if (es_de_otra) {
    for (const Name& cuenta : cuentas) dw_1.set(copia, cuenta, null);
    for (const char* campo : {"idf_cuentabancaria", "idf_grupo1", "idf_grupo2"}) dw_1.set(copia, campo, null);
  }

  wf_ir_a(copia, "abreviatura");
}
