// The titles of the chart, each with the names of its accounts, which are numbered from 001.
#include "bench/chart.h"

#include <QStringList>

namespace {

// One row of the chart above the level of accounts. The length of `code` gives its level, and
// `type` goes to the title's own row and to each account made from `accounts`. A child title
// doesn't take its type from its parent: 101 has type 0004, but 10103 below it has 0012.
struct Title {
  const char* code;
  const char* type;
  const char* name;
  // The names are in one text, separated by "|". A title that groups other titles leaves it out
  // and gets no accounts of its own.
  const char* accounts = "";
};

// Four titles, 60101 to 60104, share these 35 names. A name's position becomes its account number,
// so a name inserted in the middle renumbers the ones after it under all four. Adjacent literals
// are joined as they stand: a name may run over into the next literal, but between two names the
// "|" must be there.
constexpr const char* spending =
    "Sueldos|Bonificación incentivo|Horas extraordinarias|Aguinaldo|Bono 14|Indemnizaciones|Vacaciones|"
    "Cuota patronal IGSS|Comisiones|Capacitación del personal|Uniformes|Energía eléctrica|Agua potable|"
    "Teléfono e internet|Alquileres|Papelería y útiles|Combustibles y lubricantes|Reparación de vehículos|"
    "Mantenimiento de edificios|Mantenimiento de equipo|Seguros y fianzas|Limpieza y vigilancia|"
    "Honorarios profesionales|Publicidad|Fletes y acarreos|Viáticos|Atenciones a clientes|"
    "Impuestos y contribuciones|Depreciación de edificios|Depreciación de vehículos|Depreciación de "
    "mobiliario|"
    "Depreciación de equipo de cómputo|Cuentas incobrables|Suscripciones y cuotas|Gastos varios";
// Inventory, sales, returns and cost of sales use the same 15 names in the same order, so the last
// three digits match for a product: Bebidas is 10103002, 40101002, 40102002 and 50101002.
constexpr const char* products =
    "Abarrotes|Bebidas|Lácteos|Carnes y embutidos|Frutas y verduras|Artículos de limpieza|Ferretería|"
    "Materiales de construcción|Pinturas|Electrodomésticos|Ropa y "
    "calzado|Librería|Medicamentos|Juguetes|Repuestos";

// The rows are in ascending order of code, each parent before its children, and chart() keeps that
// order. The 39 titles and their 261 accounts make the 300 rows of the chart.
constexpr Title titles[] = {
    {"1", "0004", "Activo"},
    {"101", "0004", "Activo corriente"},
    {"10101", "0004", "Caja y bancos",
     "Caja general|Caja chica|Banco del Altiplano, monetarios|Banco del Altiplano, ahorro|Banco de Occidente "
     "Medio|"
     "Banco Agrícola del Sur|Banco de los Artesanos|Banco en dólares"},
    {"10102", "0002", "Cuentas por cobrar",
     "Clientes|Documentos por cobrar|Anticipos a empleados|Deudores varios|Cheques rechazados"},
    {"10103", "0012", "Inventarios", products},
    {"10104", "0015", "Impuestos por cobrar",
     "IVA por cobrar|IVA retenido por clientes|ISR retenido por clientes|ISR pagos trimestrales|ISO por "
     "acreditar"},
    {"102", "0010", "Activo no corriente"},
    {"10201", "0010", "Propiedad, planta y equipo",
     "Terrenos|Edificios|Vehículos|Mobiliario y equipo|Equipo de cómputo|Maquinaria|Herramientas"},
    {"10202", "0014", "Otros activos",
     "Gastos de organización|Marcas y patentes|Depósitos en garantía|Programas de cómputo"},
    {"2", "0001", "Pasivo"},
    {"201", "0001", "Pasivo corriente"},
    {"20101", "0001", "Cuentas por pagar",
     "Proveedores|Acreedores varios|Anticipos de clientes|Tarjetas de crédito"},
    {"20102", "0016", "Impuestos y retenciones por pagar",
     "IVA por pagar|IVA retenido a proveedores|ISR retenido a proveedores|ISR por pagar|ISO por pagar|IGSS "
     "por pagar"},
    {"20103", "0016", "Prestaciones por pagar", "Sueldos por pagar|Aguinaldo por pagar|Bono 14 por pagar"},
    {"202", "0013", "Pasivo no corriente"},
    {"20201", "0013", "Préstamos bancarios",
     "Préstamo hipotecario|Préstamo fiduciario|Arrendamiento financiero"},
    {"20202", "0003", "Depreciaciones acumuladas",
     "De edificios|De vehículos|De mobiliario y equipo|De equipo de cómputo|De maquinaria"},
    {"3", "0018", "Patrimonio"},
    {"301", "0018", "Capital y utilidades"},
    {"30101", "0018", "Capital", "Capital pagado|Reserva legal|Aportes por capitalizar"},
    {"30102", "0008", "Utilidades retenidas", "Utilidades de años anteriores"},
    {"30103", "0006", "Utilidad del período", "Utilidad del período"},
    {"4", "0011", "Ingresos"},
    {"401", "0011", "Ingresos de operación"},
    {"40101", "0011", "Ventas", products},
    {"40102", "0011", "Devoluciones sobre ventas", products},
    {"402", "0011", "Otros ingresos"},
    {"40201", "0011", "Productos financieros", "Intereses ganados|Diferencial cambiario"},
    {"5", "0005", "Costos"},
    {"501", "0005", "Costo de ventas"},
    {"50101", "0005", "Costo de mercaderías", products},
    {"6", "0009", "Gastos"},
    {"601", "0009", "Gastos de operación"},
    {"60101", "0009", "Gastos de administración", spending},
    {"60102", "0009", "Gastos de venta", spending},
    {"60103", "0009", "Gastos de bodega", spending},
    {"60104", "0009", "Gastos de reparto", spending},
    {"602", "0009", "Gastos financieros"},
    {"60201", "0009", "Intereses y comisiones",
     "Intereses sobre préstamos|Comisiones bancarias|Intereses por mora|Pérdida cambiaria"},
};

}  // namespace

// The list is built at the first call and then kept, so references to it stay valid while the
// program runs.
const std::vector<ChartAccount>& chart() {
  static const std::vector<ChartAccount> accounts = [] {
    std::vector<ChartAccount> made;
    for (const Title& title : titles) {
      const QString code = title.code;
      // Zeros on the right fill the code up to eight digits, and codes of 1, 3 and 5 digits give
      // levels 1, 2 and 3: "10102" becomes 10102000 with level (5 + 1) / 2 = 3.
      made.push_back({code.leftJustified(8, '0'), title.name, title.type, int(code.size() + 1) / 2});
      // Without SkipEmptyParts, an empty text would give one empty name, and each grouping title
      // would get a nameless account 001.
      const QStringList names = QString(title.accounts).split('|', Qt::SkipEmptyParts);
      // The number counts from 1 and has three digits, so the first name under 10102 becomes
      // 10102001. More than 999 names would make the code longer than eight digits.
      for (int i = 0; i < names.size(); ++i)
        made.push_back({code + QString::number(i + 1).rightJustified(3, '0'), names[i], title.type, 4});
    }
    return made;
  }();
  return accounts;
}
