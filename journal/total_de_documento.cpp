// Reads what a total depends on, and reckons and books it.
#include "journal/total_de_documento.h"

#include <algorithm>

#include "common/documentos.h"
#include "common/messagebox.h"
#include "journal/descripcion.h"
#include "journal/modelo.h"
#include "runtime/values/functions.h"

namespace {

constexpr const char* columnas[] = {"bienes", "servicios", "combustibles"};
constexpr const char* aparte[] = {"otros_impuestos", "importaciones", "exportaciones"};

}  // namespace

// Whether what is withheld was reckoned. Another tax is the user's.
bool TotalDeDocumento::es_la_calculada() const {
  return documento_.cantidad("retencion_isr") ==
         retencion_de(documento_, documento_.esta_guardado() ? tasas_ : contabilizadas_);
}

// ---- what holds by now

// The type, with the rates of the month and of a party.
bool TotalDeDocumento::leer_tipo(const Text& nit, Tasas& tasas, bool con_columna) {
  if (!::leer_tipo(tipo_de_ahora_, documento_.get("idf_documento"), documento_.get("idf_periodo_mensual"),
                   nit, con_columna))
    return false;
  tasas = tasas_de({documento_.encabezado, tipo_de_ahora_});
  return true;
}

bool TotalDeDocumento::leer_tasas(const Text& nit, Tasas& tasas, bool con_columna) {
  if (!documento_.lleva_iva()) return tasas = {}, true;
  return leer_tipo(nit, tasas, con_columna);
}

// The rates of its party, and the lines that it has. The header must still say what they were booked for.
bool TotalDeDocumento::conocer(bool con_columna) {
  if (!leer_tasas(coalesce(documento_.get("nit"), ""), tasas_, con_columna)) return false;
  se_escribio_la_retencion_ = !es_la_calculada();
  lineas_.recordar(montos_de(documento_, tasas_));
  return true;
}

bool TotalDeDocumento::leer(const Text& id, Modelo& modelo) { return conocer() && modelo.leer(id); }

bool TotalDeDocumento::tiene_las_cuentas_de(const Modelo& modelo) const {
  const std::vector<Monto> montos = montos_de(documento_, tasas_);
  for (int fila = 1; fila <= modelo.lineas.row_count(); ++fila)
    if (asiento_.find("cuenta_contable", modelo.cuenta_en(montos, fila).id) == 0 &&
        !modelo.se_va_en(montos, fila))
      return false;
  return true;
}

bool TotalDeDocumento::la_plantilla_pone_el_total() const {
  const std::vector<int> se_van = copiadas_.por_reemplazar();
  for (int fila = 1; fila <= asiento_.row_count(); ++fila)
    if (lineas_.papel_de(fila) == Monto::Documento && std::ranges::find(se_van, fila) == se_van.end())
      return false;
  return true;
}

// Its own and the taxes come again.
bool TotalDeDocumento::la_plantilla_quita_lineas() const {
  return std::ranges::any_of(copiadas_.por_reemplazar(), [&](int fila) {
    const bool es_del_gasto = lineas_.papel_de(fila) == Monto::Complemento;
    return !lineas_.la_ha_escrito(fila, linea_nueva().descripcion, es_del_gasto);
  });
}

void TotalDeDocumento::olvidar() {
  lineas_.olvidar();
  copiadas_.olvidar();
}

// ---- what changes it

bool TotalDeDocumento::cambiar(const std::function<bool()>& cambio) {
  if (!conocer(true) || !cambio()) return false;
  calcular();
  return true;
}

// Those of the same party may have been corrected since a new document was booked.
bool TotalDeDocumento::cambiar_de_nit(const Text& nit, const std::function<bool()>& cambio) {
  if (documento_.cantidad("valor") == 0) return cambio();  // nothing is taxed
  Tasas tasas;
  if (!conocer() || !leer_tasas(nit, tasas) || !cambio()) return false;
  if (tasas == (documento_.esta_guardado() ? tasas_ : contabilizadas_)) return true;
  tasas_ = tasas;
  calcular();
  return true;
}

bool TotalDeDocumento::retener(const Value& retencion) {
  if (!conocer()) return false;
  contabilizar(retencion);
  return true;
}

bool TotalDeDocumento::eliminar_linea(int fila) {
  if (!conocer()) return false;
  asiento_.remove(fila);
  return true;
}

bool TotalDeDocumento::poner_al_dia() {
  const bool retiene_de_nada = documento_.se_puede_cambiar() && documento_.get("valor") == 0 &&
                               !documento_.sigue_igual("valor") && documento_.cantidad("retencion_isr") != 0;
  if (retiene_de_nada && !retener(0)) return false;
  const Text nit = coalesce(documento_.get("nit"), "");
  if (documento_.esta_guardado() || documento_.del_tipo("cuenta_docto").is_null())
    return leer_tasas(nit, tasas_);
  if (!leer_tipo(nit, tasas_)) return false;
  const bool es_calculada = es_la_calculada();
  documento_.tipo.reset();
  tipo_de_ahora_.copy_rows(1, 1, documento_.tipo, 0);
  if (documento_.get("valor").is_null()) return true;
  if (es_calculada) documento_.set("retencion_isr", retencion_de(documento_, tasas_));
  contabilizadas_ = tasas_;
  lineas_.poner_al_dia(montos_de(documento_, tasas_), linea_nueva());
  return true;
}

// ---- in the VAT books

Number TotalDeDocumento::lo_que_va_aparte() const {
  Number suma;
  for (const char* parte : aparte) suma += documento_.cantidad(parte);
  return suma;
}

bool TotalDeDocumento::alcanza() const { return ::alcanza(documento_.cantidad("valor"), lo_que_va_aparte()); }

std::vector<Name> TotalDeDocumento::partes_sin_iva() const {
  const auto hay = [&](const char* campo) { return documento_.cantidad(campo) != 0; };
  std::vector<Name> partes;
  const Number valor = documento_.cantidad("valor");
  if (std::ranges::none_of(columnas, hay) && (valor == 0 || valor == lo_que_va_aparte()))
    std::ranges::copy_if(aparte, std::back_inserter(partes), hay);
  return partes;
}

int TotalDeDocumento::columna() const {
  int columna = coalesce(tipo_de_ahora_.get(1, "columna_anterior"), 0);
  Number mayor;
  for (int i = 0; i < 3; ++i)
    if (const Number parte = abs(documento_.get(columnas[i])); parte > mayor) {
      mayor = parte;
      columna = i + 1;
    }
  return columna;
}

void TotalDeDocumento::llevar_a(int columna) {
  const Number resto = lo_que_queda(documento_.cantidad("valor"), lo_que_va_aparte());
  for (int i = 0; i < 3; ++i) documento_.set(columnas[i], i + 1 == columna ? Value(resto) : Value(0));
}

// ---- what it books

LineaNueva TotalDeDocumento::linea_nueva() const {
  return {.idf_documento_contable = documento_.get("id_documento_contable"),
          .descripcion = componer_descripcion(documento_.encabezado),
          .marca_de_tiempo = marca_de_tiempo_};
}

void TotalDeDocumento::contabilizar() {
  if (documento_.get("valor").is_null()) return;  // the lines of an emptied one wait for another
  const bool lo_lleva_la_copia =
      copiadas_.siguen() && (documento_.get("valor") != 0 || !documento_.del_tipo("cuenta_docto").is_null());
  if (lo_lleva_la_copia) return copiadas_.seguir(asiento_del_total());
  lineas_.contabilizar(montos_de(documento_, tasas_), linea_nueva());
}

void TotalDeDocumento::calcular() {
  const Value escrita = documento_.cantidad("retencion_isr");
  const Value calculada = retencion_de(documento_, tasas_);
  const bool se_queda =
      se_escribio_la_retencion_ && escrita != calculada &&
      (documento_.cantidad("valor") == 0 ||
       messagebox({.titulo = "ISR retenido",
                   .mensaje = "El documento tiene " + string(escrita, "#,##0.00") +
                              " de ISR retenido, y el programa calcularía " + string(calculada, "#,##0.00") +
                              ". ¿Desea dejar el que tiene?",
                   .simbolo = icon::Question,
                   .botones = button::SiNo,
                   .de_escape = 1,
                   .es_previsible = false}) == 1);
  contabilizar(se_queda ? escrita : calculada);
}

// What a stored document withholds was right when it was entered.
Text TotalDeDocumento::objecion_a_retener(const Value& retencion) const {
  const bool es_la_guardada =
      documento_.esta_guardado() && retencion.same_as(documento_.original("retencion_isr"));
  if (!se_retiene(documento_) && !es_la_guardada && coalesce(retencion, 0) != 0)
    return "Este tipo de documento no tiene cuenta para el ISR retenido. Se le pone en Configuración > Tipos "
           "de documentos, y vale para los documentos que se empiecen después.";
  if (!::alcanza(documento_.cantidad("valor"), coalesce(retencion, 0)))
    return "El ISR retenido no puede ser mayor que el total del documento.";
  return "";
}

void TotalDeDocumento::contabilizar(const Value& retencion) {
  documento_.set("retencion_isr", retencion);
  contabilizadas_ = tasas_;
  contabilizar();
}

bool TotalDeDocumento::hay_cambios() const {
  bool hay_cambios = asiento_.deleted_count() > 0 || !documento_.sigue_igual("nit");
  for (const char* importe : importes_de_documento) hay_cambios |= !documento_.sigue_igual(importe);
  for (int fila = 1; fila <= asiento_.row_count(); ++fila)
    hay_cambios |= (asiento_.status(fila) == RowStatus::NewModified && asiento_.get(fila, "cantidad") != 0) ||
                   !asiento_.get(fila, "cantidad").same_as(asiento_.original(fila, "cantidad"));
  return hay_cambios;
}

// The VAT books and the balance of the bank follow the total, the ledger its lines.
Text TotalDeDocumento::discrepancia() {
  const Number suma = coalesce(asiento_.get(1, "suma_debe"), 0);
  if (documento_.get("valor").is_null() && lineas_.hay())  // those of an emptied one
    return comparar_con_el_total(suma, 0);
  const bool es_de_banco = !documento_.del_tipo("cuenta_bancaria").is_null(),
             lleva_iva = documento_.lleva_iva();
  if (!lleva_iva && !es_de_banco) return "";

  const std::vector<Monto> montos = montos_de(documento_, tasas_);
  lineas_.recordar(montos);
  const Text banco = documento_.del_tipo("cuenta_del_banco");
  Text otro = "";
  if (!banco.is_null()) {
    const auto suyo =
        std::ranges::find_if(montos, [&](const Monto& monto) { return monto.cuenta.id == banco; });
    otro = lineas_.discrepancia_en(
        banco, suyo == montos.end() ? lo_que_lleva_el_total(documento_) : suyo->cantidad, " en el banco");
  }
  if (otro == "") otro = lineas_.discrepancia(montos, es_de_banco ? " en el banco" : nullptr);
  // An entry that leaves the bank's own account alone needs no total.
  if (otro == "" && documento_.cantidad("valor") == 0 && (lleva_iva || banco.is_null()))
    otro = comparar_con_el_total(suma, 0);
  return otro;
}
