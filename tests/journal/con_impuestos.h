// The base class for tests of taxes: adds document types, and enters totals.
#pragma once

#include <QRegularExpression>

#include "tests/journal/editor.h"

using Campos = std::vector<std::pair<const char*, const char*>>;

class ConImpuestos : public Editor {
 protected:
  // Adds types for sales, purchases, their notes, and payments. With the type "ISR" the company pays income
  // tax on each sale itself, with "RET" the customer withholds it.
  ConImpuestos() {
    const struct {
      const char *tipo, *forma;
      int signo, signo_cxp, signo_isr;
      const char *docto, *iva, *complemento;
      int signo_isr_credito = 0;
    } tipos[] = {
        {"NCV", "2", -1, 0, 0, "101003", "201002", "401001"},
        {"NDV", "3", 1, 0, 0, "101003", "201002", "401001"},
        {"ISR", "1", 1, 0, -1, "101003", "201002", "401001", 1},
        {"RET", "1", 1, 0, 1, "101003", "201002", "401001"},
        {"CRE", "6", -1, 1, -1, "201001", "101004", "101005"},
        {"CON", "6", -1, 0, 0, "101001", "101004", "101005"},
        {"COI", "6", -1, 0, -1, "101001", "101004", "101005"},
        {"NCC", "7", 1, -1, 1, "201001", "101004", "101005"},
        {"NDC", "8", -1, 1, -1, "201001", "101004", "101005"},
        {"CHQ", "0", -1, 0, 0, "101002", nullptr, "201001"},
        {"PAG", "0", -1, 0, -1, "101002", nullptr, "201001"},
    };
    Connection& bd = oficina.otra_estacion();
    for (const auto& t : tipos)
      insert(bd, "documentos",
             {{"id_documento", t.tipo},
              {"idf_empresa", "0000000001"},
              {"abreviatura", t.tipo},
              {"nombre", t.tipo},
              {"activo", "S"},
              {"forma_que_afecta_iva", t.forma},
              {"signo_contable", t.signo},
              {"signo_cxp", t.signo_cxp},
              {"idf_cuenta_contable_docto", t.docto},
              {"idf_cuenta_contable_iva", t.iva ? Value(t.iva) : null},
              {"idf_cuenta_contable_complemento", t.complemento},
              {"idf_cuenta_contable_isr", t.signo_isr ? Value("201003") : null},
              {"signo_isr", t.signo_isr},
              {"idf_cuenta_contable_isr_credito", t.signo_isr_credito ? Value("601002") : null},
              {"signo_isr_credito", t.signo_isr_credito}});
    const struct {
      const char* nit;
      Value retencion, pequeno;
    } proveedores[] = {{"5-5", 5, "N"}, {"5-P", 5, "S"}, {"0-0", null, null}};
    for (const auto& p : proveedores)
      insert(bd, "clientes_y_proveedores",
             {{"nit", p.nit},
              {"razon_social", p.nit},
              {"porcentaje_retencion", p.retencion},
              {"pequeno_contribuyente", p.pequeno}});
    EXPECT_FALSE(bd.commit());
  }

  // Types a total. With VAT, it goes into the column for goods, and a missing number or NIT is typed, too.
  void total(Ventana& hoja, const QString& total) {
    const bool lleva_iva = !hoja.titulo().contains(QRegularExpression("^(CHQ|PAG|APE|PDA)"));
    if (lleva_iva && hoja.celda("numero") == "") hoja.escribir("numero", QString::number(++numero_));
    if (lleva_iva) responder(Key::Subtract);
    hoja.escribir("valor", total).tecla(Key::Enter);
    if (lleva_iva && hoja.celda("nit") == "") hoja.escribir("nit", "0-0").tecla(Key::Enter);
  }
  // Distributes the total among the columns of the VAT books.
  void repartir(Ventana& hoja, const Campos& reparto) {
    oficina.en_el_dialogo([&](Ventana& dialogo) {
      for (const auto& [campo, texto] : reparto) dialogo.escribir(campo, texto);
      dialogo.tecla(Key::Divide);
    });
    hoja.clic("valor").tecla(Key::F2);
  }
  // Returns the lines whose amount isn't 0.
  static QString asiento(const Ventana& hoja) {
    return lineas(hoja).filter(QRegularExpression(" .*[1-9]")).join(", ");
  }

 private:
  int numero_ = 1000;
};
