// Compares the settings of a document type with each other, and with those of the company's other types.
#include "catalogs/documents/contradicciones.h"

#include <algorithm>

#include "app/globales.h"
#include "common/codigos_de_documentos.h"
#include "runtime/values/functions.h"

namespace {

// An account in a document type's settings. The program books on it by itself, for example the total.
struct Cuenta {
  Text id, nombre, tipo;
  int lado;              // 1 for the debit column, -1 for the credit column
  bool es_de_impuestos;  // some document type books VAT or withheld tax on this account
};

// A balance in the reports on customers or suppliers. It grows with debits if `crece_en` is 1, with credits
// if it is -1.
struct Saldo {
  const char *signo, *reporte, *clase;
  Text tipo_de_cuenta;
  int crece_en;
};
const Saldo de_clientes{"signo_cxc", "CxC", "cobrar", gs_clasificacion_cuentas_por_cobrar, 1};
const Saldo de_proveedores{"signo_cxp", "CxP", "pagar", gs_clasificacion_cuentas_por_pagar, -1};

// Whether the account can hold debts of customers or to suppliers. Advances are debts, too.
bool puede_deberse(const Cuenta& cuenta) {
  return cuenta.tipo == gs_clasificacion_cuentas_por_cobrar ||
         cuenta.tipo == gs_clasificacion_cuentas_por_pagar ||
         (cuenta.tipo >= "0013" && cuenta.tipo <= "0017" && !cuenta.es_de_impuestos);
}

QString columna(int lado) { return lado > 0 ? "debe" : "haber"; }
QString cambia(int signo) { return signo > 0 ? "incrementa el saldo" : "disminuye el saldo"; }

class Revision {
 public:
  // Reads a setting as it is now, or as it is stored.
  using Lectura = Value (DataStore::*)(int, const Name&) const;

  Revision(DataStore& tipos, int fila, Lectura leer) : tipos_(tipos), fila_(fila), leer_(leer) {
    if (hay("idf_cuenta_contable_docto") || hay("idf_cuentabancaria")) lado_ = signo("signo_contable");
    if (lado_ == 0) return;
    agregar(cuentas_, "idf_cuenta_contable_docto", lado_);
    agregar(cuentas_, "idf_cuenta_contable_complemento", -lado_);
    for (const char* isr : {"isr_credito", "isr"}) {
      const Name cuenta = QString("idf_cuenta_contable_") + isr;
      if (std::ranges::find(cuentas_, Text(dato(cuenta)), &Cuenta::id) == cuentas_.end())
        agregar(de_isr_, cuenta, signo(QString("signo_") + isr));
    }
  }

  std::vector<Contradiccion> todas() {
    revisar_iva();
    revisar_banco();
    revisar_retenciones();
    revisar_saldo(de_clientes, de_proveedores);
    revisar_saldo(de_proveedores, de_clientes);
    return todas_;
  }

 private:
  Value dato(const Name& campo) const { return (tipos_.*leer_)(fila_, campo); }
  bool hay(const Name& campo) const { return !dato(campo).is_null(); }
  int signo(const Name& campo) const { return coalesce(dato(campo), 0); }

  Text relacion() const { return coalesce(dato("forma_que_afecta_iva"), forma::SinIva); }

  // What the list of accounts contains about the account in `campo`.
  Value de_la_cuenta(const Name& campo, const Name& columna) const {
    const DataStore& lista = tipos_.child("idf_cuenta_contable_docto");
    return lista.get(lista.find("id_cuenta_contable", dato(campo)), columna);
  }

  void agregar(std::vector<Cuenta>& cuentas, const Name& campo, int lado) {
    if (!hay(campo)) return;
    const bool es_de_impuestos =
        std::ranges::any_of(std::initializer_list<Name>{"idf_cuenta_contable_iva", "idf_cuenta_contable_isr",
                                                        "idf_cuenta_contable_isr_credito"},
                            [&](const Name& impuesto) { return tipos_.find(impuesto, dato(campo)) > 0; });
    cuentas.push_back({dato(campo), de_la_cuenta(campo, "nombre"), de_la_cuenta(campo, "idf_tipo_de_cuenta"),
                       lado, es_de_impuestos});
  }

  void revisar_iva() {
    const Text relacion = this->relacion();
    if (relacion == forma::SinIva) return;
    if (coalesce(dato("solo_cierre_y_apertura"), "N") != "N")
      todas_.push_back({"forma_que_afecta_iva", "Los asientos de apertura y de cierre no llevan IVA."});
    if (const int suyo = forma::lleva_el_iva_al_debe(relacion) ? -1 : 1; lado_ == -suyo)
      todas_.push_back(
          {"signo_contable", "Por su relación con el IVA, el total va en el " + columna(suyo) + "."});
    if (es_del_otro_libro(relacion))
      todas_.push_back({"idf_cuenta_contable_iva", forma::es_de_ventas(relacion)
                                                       ? "La cuenta de IVA es la de las compras."
                                                       : "La cuenta de IVA es la de las ventas."});
  }

  // Whether a type for sales has the VAT account of purchases, or a type for purchases that of sales. False
  // if the company uses one VAT account for both.
  bool es_del_otro_libro(const Text& relacion) const {
    bool es_del_otro = false, tiene_otra = false;
    for (int fila = 1; fila <= tipos_.row_count(); ++fila) {
      const Value cuenta = tipos_.get(fila, "idf_cuenta_contable_iva");
      const Text suya = coalesce(tipos_.get(fila, "forma_que_afecta_iva"), forma::SinIva);
      if (fila == fila_ || cuenta.is_null() || suya == forma::SinIva) continue;
      const bool es_la_misma = cuenta == dato("idf_cuenta_contable_iva");
      if (forma::es_de_ventas(suya) != forma::es_de_ventas(relacion))
        es_del_otro |= es_la_misma;
      else if (es_la_misma)
        return false;
      else
        tiene_otra = true;
    }
    return es_del_otro && tiene_otra;
  }

  // Checks that the total of a bank document goes to the bank's ledger account. The expense line mustn't go
  // to another bank, because reports show a document for only one bank: a transfer is entered as two
  // documents.
  void revisar_banco() {
    const Value total = dato("idf_cuenta_contable_docto"), banco = dato("idf_cuentabancaria"),
                complemento = dato("idf_cuenta_contable_complemento");
    if (total.is_null()) return;  // no account for the total: the user types the lines
    const DataStore& bancos = tipos_.child("idf_cuentabancaria");
    if (banco.is_null() && bancos.find("idf_cuenta_contable", total) > 0)
      todas_.push_back(
          {"idf_cuentabancaria", "El total va a la cuenta de un banco: falta la cuenta bancaria."});
    if (total != bancos.get(bancos.find("id_cuentabancaria", banco), "idf_cuenta_contable"))
      todas_.push_back({"idf_cuenta_contable_docto", "El total no va a la cuenta contable de su banco."});
    if (!complemento.is_null() && complemento != total && bancos.find("idf_cuenta_contable", complemento) > 0)
      todas_.push_back({"idf_cuenta_contable_complemento",
                        "El complemento va a un banco que no mostrará el documento: un traslado lleva dos."});
  }

  void revisar_retenciones() {
    if (lado_ == 0) return;
    int lados = 0;
    for (const char* isr : {"isr_credito", "isr"}) {
      const Name cuenta = QString("idf_cuenta_contable_") + isr;
      if (!hay(cuenta)) continue;
      const int lado = signo(QString("signo_") + isr);
      lados += lado;
      // Tax that the company pays for its supplier is an expense, but in the other column than the total.
      if (lado == lado_ && forma::es_de_compras(relacion()) && de_la_cuenta(cuenta, "clasificacion") > 3)
        todas_.push_back({cuenta, "El ISR retenido a un proveedor va a una cuenta por pagar."});
    }
    if (lados != 0 && lados != lado_)
      todas_.push_back({hay("idf_cuenta_contable_isr") ? "signo_isr" : "signo_isr_credito",
                        "El ISR retenido va en el lado del total, o con una cuenta en cada lado."});
  }

  // Debts of customers grow in the debit column, debts to suppliers in the credit column.
  void revisar_saldo(const Saldo& saldo, const Saldo& otro) {
    const int suyo = signo(saldo.signo);
    if (suyo == 0) return revisar_que_no_lo_cambie(saldo, otro);
    if (dato("usa_nit") == "0")
      todas_.push_back(
          {"usa_nit", QString("En reportes de %1 solo aparece lo que lleva NIT.").arg(saldo.reporte)});
    const int lado = suyo * saldo.crece_en;
    std::vector<Cuenta> suyas = cuentas_;
    std::erase_if(suyas, [&](const Cuenta& cuenta) { return cuenta.tipo != saldo.tipo_de_cuenta; });
    if (suyas.empty()) {
      // If the settings name no account for the column `lado`, the user types that line, and there is nothing
      // to check.
      if (cuentas_.empty() || (cuentas_.size() == 1 && cuentas_.front().lado != lado)) return;
      if (signo(otro.signo) == 0) std::ranges::copy_if(cuentas_, std::back_inserter(suyas), puede_deberse);
    }
    const auto al_reves = std::ranges::find(suyas, -lado, &Cuenta::lado);
    if (std::ranges::find(suyas, lado, &Cuenta::lado) == suyas.end())
      todas_.push_back({saldo.signo, QString("En reportes de %1 %2, y ninguna cuenta por %3 va en el %4.")
                                         .arg(saldo.reporte, cambia(suyo), saldo.clase, columna(lado))});
    // A debt account in both columns is right for a document that moves a debt from one account to another.
    // Such documents have no VAT.
    else if (relacion() != forma::SinIva && al_reves != suyas.end())
      todas_.push_back({"idf_cuenta_contable_complemento",
                        QString("%1 va en el %2, y en reportes de %3 %4.")
                            .arg(al_reves->nombre.text(), columna(-lado), saldo.reporte, cambia(suyo))});
  }

  void revisar_que_no_lo_cambie(const Saldo& saldo, const Saldo& otro) {
    // No balance needs to change if the document only moves a debt from one account to another, as a bill of
    // exchange or a settled advance does.
    if (relacion() == forma::SinIva && signo(otro.signo) == 0 && cuentas_.size() == 2 &&
        std::ranges::all_of(cuentas_, puede_deberse))
      return;
    for (const std::vector<Cuenta>* cuentas : {&cuentas_, &de_isr_})
      for (const Cuenta& cuenta : *cuentas)
        if (cuenta.tipo == saldo.tipo_de_cuenta && otros_lo_cambian(saldo, cuenta))
          todas_.push_back(
              {saldo.signo, QString("%1 va en el %2, y en reportes de %3 no aparece.")
                                .arg(cuenta.nombre.text(), columna(cuenta.lado), saldo.reporte)});
  }

  // Whether the debts in `cuenta` belong to `saldo`, such as debts to suppliers. The account's type doesn't
  // tell: "Sueldos por pagar" has the same type as "Proveedores". So another document type must change the
  // balance and book on the account in the same column. The other column doesn't count: a payment to
  // suppliers by credit card books there on the debt to the card's bank.
  bool otros_lo_cambian(const Saldo& saldo, const Cuenta& cuenta) const {
    for (int fila = 1; fila <= tipos_.row_count(); ++fila) {
      const int lado = coalesce(tipos_.get(fila, saldo.signo), 0) * saldo.crece_en;
      if (fila == fila_ || lado == 0) continue;
      const bool es_el_total = tipos_.get(fila, "signo_contable") == lado;
      if (tipos_.get(fila, es_el_total ? "idf_cuenta_contable_docto" : "idf_cuenta_contable_complemento") ==
          cuenta.id)
        return true;
    }
    return false;
  }

  DataStore& tipos_;
  const int fila_;
  const Lectura leer_;
  int lado_ = 0;  // the total's column: 1 for debit, -1 for credit, 0 if not set
  // Accounts of the total and the expense line (`cuentas_`), and of withheld tax (`de_isr_`).
  std::vector<Cuenta> cuentas_, de_isr_;
  std::vector<Contradiccion> todas_;
};

}  // namespace

std::vector<Contradiccion> contradicciones_nuevas(DataStore& tipos, int fila) {
  std::vector<Contradiccion> nuevas = Revision(tipos, fila, &DataStore::get).todas();
  if (is_new(tipos.status(fila)) || nuevas.empty()) return nuevas;
  for (const Contradiccion& de_antes : Revision(tipos, fila, &DataStore::original).todas())
    std::erase_if(nuevas, [&](const Contradiccion& una) { return una.texto == de_antes.texto; });
  return nuevas;
}
