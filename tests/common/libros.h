// Books of two years: 2024 with its closing month, two months of 2025, and another company. A company's later
// months have higher keys.
#pragma once

#include "app/conexiones.h"
#include "tests/driver/oficina.h"

class Libros : public testing::Test {
 protected:
  Libros() {
    write_year_of_business(bd);
    abrir_mes("2024-13", "2024", 13, QDate(2024, 12, 31));
    abrir_ano("2025", "0000000001", "0002", 2025);
    abrir_mes("2025-01", "2025", 1, QDate(2025, 1, 1));
    abrir_mes("2025-02", "2025", 2, QDate(2025, 2, 1));
    write_entry(bd, "CIE", "1", QDate(2024, 12, 31), {{"401001", 350000}, {"301001", -350000}},
                {{"idf_periodo_mensual", "2024-13"}});
    write_entry(bd, "PDA", "1", QDate(2025, 1, 9), {{"601002", 250}, {"101001", -250}});

    insert(bd, "empresas", {{"id_empresa", "2"}});
    abrir_ano("otro", "2", "0001", 2024);
    abrir_mes("otro-01", "otro", 1, QDate(2024, 1, 1));
    insert(bd, "cuentas_contables",
           {{"id_cuenta_contable", "otra"}, {"idf_empresa", "2"}, {"cuenta", "101001"}});
    write_entry(bd, "PDA", "2", QDate(2024, 1, 1), {{"otra", 77}}, {{"idf_periodo_mensual", "otro-01"}});
    // This entry of the first company uses an account of the other company: no balance may contain it.
    write_entry(bd, "PDA", "3", QDate(2024, 1, 1), {{"otra", 5}});
    bd.commit();
  }

  void abrir_ano(const char* id, const char* empresa, const char* ano, int ano_fiscal_legal) {
    insert(bd, "periodos_anuales",
           {{"id_periodo_anual", id},
            {"idf_empresa", empresa},
            {"ano", ano},
            {"nombre", QString("Año fiscal %1").arg(ano_fiscal_legal)},
            {"ano_fiscal_legal", ano_fiscal_legal},
            {"tasa_de_iva", 12}});
  }

  void abrir_mes(const char* id, const char* ano, int correlativo, QDate mes) {
    insert(bd, "periodos_mensuales",
           {{"id_periodo_mensual", id},
            {"idf_periodo_anual", ano},
            {"correlativo", correlativo},
            {"mes", mes},
            {"periodo_abierto", "S"},
            {"secuencia", correlativo}});
  }

  Oficina oficina;
  Connection& bd = conexionbd.of_bd();
};
