// Reads the tax rates that a total depends on, calculates its taxes, and books it.
#include "journal/total_de_documento.h"

#include <algorithm>

#include "common/cuentas.h"
#include "common/documentos.h"
#include "common/messagebox.h"
#include "journal/descripcion.h"
#include "runtime/values/functions.h"

namespace {

constexpr const char* columnas[] = {"bienes", "servicios", "combustibles"};
constexpr const char* aparte[] = {"otros_impuestos", "importaciones", "exportaciones"};

// The difference between what an entry books and what its total says, such as "240.00 de IVA y su total
// 120.00"; "" if there is none. An amount on the wrong side, debit or credit, is shown as negative.
Text comparar(const Number& hay, const Number& del_total, const char* que = "") {
  if (concuerdan(hay, del_total)) return "";
  return string(hay * del_total < 0 ? -abs(hay) : abs(hay), "#,##0.00") + que + " y su total " +
         string(abs(del_total), "#,##0.00");
}

}  // namespace

// Whether the withheld tax is the calculated one. If it differs, the user has typed it.
bool TotalDeDocumento::es_la_calculada() const {
  return documento_.cantidad("retencion_isr") ==
         retencion_de(documento_, documento_.esta_guardado() ? tasas_ : contabilizadas_);
}

// ---- the present tax rates

// Reads the type as it is now, with the tax rates of the month and of a party.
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

// Reads the tax rates of the document's party, and finds the lines that belong to the total. Call this before
// changing the header: the lines are recognised by the amounts that follow from the old header.
bool TotalDeDocumento::conocer(bool con_columna) {
  if (!leer_tasas(coalesce(documento_.get("nit"), ""), tasas_, con_columna)) return false;
  se_escribio_la_retencion_ = !es_la_calculada();
  lineas_.reconocer(montos());
  return true;
}

void TotalDeDocumento::olvidar() {
  lineas_.olvidar();
  copiadas_.empezar();
}

// ---- lines of another document

bool TotalDeDocumento::leer(const Text& id, Modelo& modelo, bool es_plantilla) {
  return conocer() && modelo.leer(id, es_plantilla);
}

bool TotalDeDocumento::la_escribio_ahora(int fila) const {
  return is_new(asiento_.status(fila)) && lineas_.esta_intacta(fila) && lineas_.esta_en_su_cuenta(fila) &&
         asiento_.get(fila, "descripcion") == linea_nueva().descripcion;
}

bool TotalDeDocumento::hay_otras_lineas() const {
  for (int fila = 1; fila <= asiento_.row_count(); ++fila)
    if (!asiento_.get(fila, "cuenta_contable").is_null() && !la_escribio_ahora(fila)) return true;
  return false;
}

// If the entry already has lines, a template only adds lines on other accounts. It doesn't repeat the total
// or a tax, even if the user has put this part on another account.
void TotalDeDocumento::copiar(std::shared_ptr<const Modelo> modelo) {
  std::vector<LineaCopiada> copia = modelo->lineas_en(documento_, montos());
  const bool es_todo = asiento_.find_where("not isnull(cuenta_contable)") == 0;
  if (modelo->es_plantilla() && !es_todo)
    std::erase_if(copia, [&](const LineaCopiada& linea) {
      return asiento_.find("cuenta_contable", linea.cuenta.id) > 0 ||
             (linea.papel != Monto::Complemento && lineas_.fila_de(linea.papel) > 0);
    });
  copiadas_.empezar(es_todo ? std::move(modelo) : nullptr);
  copiadas_.poner(copia, linea_nueva());
  lineas_.olvidar();
  lineas_.reconocer(montos());
}

bool TotalDeDocumento::tiene_las_cuentas_de(const Modelo& modelo) const {
  return std::ranges::all_of(modelo.lineas_en(documento_, montos()), [&](const LineaCopiada& linea) {
    const bool le_falta_al_modelo = linea.es_un_impuesto() && !modelo.lleva(linea.papel);
    const bool no_se_escribe = linea.cantidad == 0 && !linea.va_sin_importe;
    return no_se_escribe || le_falta_al_modelo || asiento_.find("cuenta_contable", linea.cuenta.id) > 0;
  });
}

// The template replaces the expense line on any account, but the total and the taxes only on the accounts
// that the document's type names.
//
// If the template has no amount for the expense, stored lines stay, because the user has typed their amounts.
std::vector<int> TotalDeDocumento::filas_reemplazables(const Modelo& plantilla) const {
  const bool es_copia = copiadas_.modelo();
  const bool deja_el_gasto =
      std::ranges::any_of(plantilla.lineas_en(documento_, montos()), [](const LineaCopiada& linea) {
        return linea.papel == Monto::Complemento && linea.va_sin_importe && linea.cantidad == 0;
      });
  std::vector<int> filas;
  for (int fila = 1; fila <= asiento_.row_count(); ++fila) {
    const bool es_suya = lineas_.papel_de(fila) == Monto::Complemento || lineas_.esta_en_su_cuenta(fila);
    if (!asiento_.get(fila, "cuenta_contable").is_null() &&
        (!deja_el_gasto || is_new(asiento_.status(fila))) &&
        (es_copia || (es_suya && lineas_.esta_intacta(fila))))
      filas.push_back(fila);
  }
  return filas;
}

// ---- changes

bool TotalDeDocumento::cambiar(const std::function<bool()>& cambio) {
  if (!conocer(true) || !cambio()) return false;
  calcular();
  return true;
}

// Books the total again if the new party has other tax rates than the old one. For a new document, the old
// rates are those of its last booking. They aren't read again, because they may have been corrected since.
bool TotalDeDocumento::cambiar_de_nit(const Text& nit, const std::function<bool()>& cambio) {
  if (documento_.cantidad("valor") == 0) return cambio();  // no total, so no taxes to calculate again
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

// Lines that the user has corrected stay as they are: they are in view, and the save asks if they don't agree
// with the total.
bool TotalDeDocumento::poner_al_dia() {
  const bool retiene_de_nada = documento_.se_puede_cambiar() && documento_.get("valor") == 0 &&
                               !documento_.sigue_igual("valor") && documento_.cantidad("retencion_isr") != 0;
  if (retiene_de_nada && !retener(0)) return false;
  const Text nit = coalesce(documento_.get("nit"), "");
  if (documento_.esta_guardado() || documento_.del_tipo("cuenta_docto").is_null())
    return leer_tasas(nit, tasas_);
  const std::vector<Monto> antes = montos();
  if (!leer_tipo(nit, tasas_)) return false;
  lineas_.reconocer(antes);
  const bool es_calculada = es_la_calculada();
  documento_.tipo.reset();
  tipo_de_ahora_.copy_rows(1, 1, documento_.tipo, 0);
  lineas_.cambiar_de_cuentas(montos());
  if (documento_.cantidad("valor") == 0 || !lineas_.estan_intactas()) return true;
  if (es_calculada) documento_.set("retencion_isr", retencion_de(documento_, tasas_));
  contabilizadas_ = tasas_;
  if (montos() != antes) contabilizar();
  return true;
}

// ---- in the VAT books

Number TotalDeDocumento::lo_que_va_aparte() const {
  Number suma;
  for (const char* parte : aparte) suma += documento_.cantidad(parte);
  return suma;
}

bool TotalDeDocumento::cubre_sus_partes() const {
  return ::cubre_sus_partes(documento_.cantidad("valor"), lo_que_va_aparte());
}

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

// ---- booking the total

LineaNueva TotalDeDocumento::linea_nueva() const {
  return {.idf_documento_contable = documento_.get("id_documento_contable"),
          .descripcion = componer_descripcion(documento_.encabezado),
          .marca_de_tiempo = marca_de_tiempo_};
}

void TotalDeDocumento::contabilizar() {
  if (documento_.get("valor").is_null()) return;  // with the total cleared, the lines stay as they are
  const Modelo* modelo = copiadas_.modelo();
  if (!modelo) return lineas_.contabilizar(montos(), linea_nueva());
  std::vector<LineaCopiada> copia = modelo->lineas_en(documento_, montos());
  if (documento_.get("valor") == 0) {
    if (documento_.del_tipo("cuenta_docto").is_null()) return;
    for (LineaCopiada& linea : copia) linea.cantidad = 0;
  }
  copiadas_.poner(copia, linea_nueva());
  lineas_.olvidar();
  lineas_.reconocer(montos());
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

// The withheld tax of a stored document is accepted as it is, even if its type no longer has an account for
// it: it was right when it was entered.
Text TotalDeDocumento::objecion_a_retener(const Value& retencion) const {
  const bool es_la_guardada =
      documento_.esta_guardado() && retencion.same_as(documento_.original("retencion_isr"));
  if (!se_retiene(documento_) && !es_la_guardada && coalesce(retencion, 0) != 0)
    return "Este tipo de documento no tiene cuenta para el ISR retenido. Se le pone en Configuración > Tipos "
           "de documentos, y vale para los documentos que se empiecen después.";
  if (!::cubre_sus_partes(documento_.cantidad("valor"), coalesce(retencion, 0)))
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

// The VAT books and the balance of the bank are calculated from the total of a document, the ledger from its
// journal lines. So the total and the lines must agree.
Text TotalDeDocumento::discrepancia() const {
  const Number suma = coalesce(asiento_.get(1, "suma_debe"), 0);
  if (documento_.get("valor").is_null() && lineas_.hay())  // the total was cleared, but not its lines
    return comparar(suma, 0);
  const bool es_de_banco = !documento_.del_tipo("cuenta_bancaria").is_null(),
             lleva_iva = documento_.lleva_iva();
  // A document without VAT and without a bank is only checked if its header has or had a withheld tax. If
  // not, a line on the account for withheld tax holds some other tax, such as that of a payroll.
  const bool retiene =
      documento_.cantidad("retencion_isr") != 0 || coalesce(documento_.original("retencion_isr"), 0) != 0;
  if (!lleva_iva && !es_de_banco && !retiene) return "";

  // The user may have put a tax on another account than the document type names. So a line on any account
  // counts as the tax if it has the same amount, with two exceptions. A line on the account of the expense
  // line never counts. A line on another account of income, costs or expenses counts only if the type books
  // the tax on such an account, too. Otherwise an expense that happens to have the same amount would hide
  // that the tax is missing.
  const Value del_gasto[] = {documento_.del_tipo("cuenta_complemento"),
                             asiento_.get(lineas_.fila_de(Monto::Complemento), "cuenta_contable")};
  Text otro = "";
  const auto revisar = [&](const Text& cuenta, const Number& cantidad, const char* que, bool solo_ahi) {
    Number suma;
    bool esta_en_otra = false;
    for (int fila = 1; fila <= asiento_.row_count(); ++fila) {
      const Value donde = asiento_.get(fila, "cuenta_contable");
      const Number suya = coalesce(asiento_.get(fila, "cantidad"), 0);
      if (donde == cuenta) suma += suya;
      esta_en_otra |= !solo_ahi && suya != 0 && concuerdan(suya, cantidad) &&
                      std::ranges::find(del_gasto, donde) == std::end(del_gasto) &&
                      (donde == cuenta || !es_de_resultados(donde) || es_de_resultados(cuenta));
    }
    if (otro == "" && (suma != 0 || !esta_en_otra)) otro = comparar(suma, cantidad, que);
  };
  const std::vector<Monto> montos = this->montos();
  const Text banco = documento_.del_tipo("cuenta_del_banco");
  if (!banco.is_null()) {
    const auto suyo =
        std::ranges::find_if(montos, [&](const Monto& monto) { return monto.cuenta.id == banco; });
    revisar(banco, suyo == montos.end() ? lo_que_lleva_el_total(documento_) : suyo->cantidad, " en el banco",
            true);
  }
  for (const Monto& monto : montos)
    if (monto.es_un_impuesto())
      revisar(monto.cuenta.id, monto.cantidad, monto.papel == Monto::Iva ? " de IVA" : " de ISR", false);
    else if (monto.papel == Monto::Documento && es_de_banco && banco.is_null())
      revisar(monto.cuenta.id, monto.cantidad, " en el banco", false);
  // If the total is 0, a document with VAT must book nothing. A bank's document without VAT may move amounts
  // between other accounts, because `revisar` has already checked the bank's account. But if the bank
  // has no ledger account, the document must book nothing, either.
  if (otro == "" && documento_.cantidad("valor") == 0 && (lleva_iva || (es_de_banco && banco.is_null())))
    otro = comparar(suma, 0);
  return otro;
}
