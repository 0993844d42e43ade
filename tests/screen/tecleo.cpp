// Simulates a user who types without looking at the screen, faster than the program answers.
#include <QApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QTimer>
#include <deque>

#include "app/globales.h"
#include "runtime/files/settings.h"
#include "runtime/window/front.h"
#include "runtime/window/unattended.h"
#include "tests/driver/oficina.h"

namespace {

class Tecleo : public testing::Test {
 protected:
  Tecleo() {
    EXPECT_FALSE(set_installation_value("UsuarioBDPorDefecto", "SYSDBA"));
    oficina.elegir_empresa("");
    unattended() = {};  // no question is answered automatically
    open_window("w_ruzavoz_frame");
    // The frame isn't taken from the list of all windows, which may also contain windows of an earlier test.
    marco_ = gw_ventanaprincipal;
    reloj_.callOnTimeout([this] { seguir(); });
    reloj_.start(20);
  }
  ~Tecleo() override {
    delete marco_;
    while (!Windows::all().empty()) delete Windows::all().back();
  }

  // Waits until the window with this title has the focus. Then types everything at once, before the program
  // can answer: texts, keys in angle brackets, and clicks.
  void teclear(const QString& titulo, const QStringList& teclas) {
    pasos_.push_back({[=] { return con_el_teclado() == titulo; }, teclas});
  }
  // Like teclear(), but the user first reads the window for a second.
  void leer_y_teclear(const QString& titulo, const QStringList& teclas) {
    const auto se_ha_leido = [=, visto = QElapsedTimer()]() mutable {
      if (con_el_teclado() != titulo) return false;
      if (!visto.isValid()) visto.start();
      return visto.elapsed() > 1000;
    };
    pasos_.push_back({se_ha_leido, teclas});
  }
  static QString clic(QPoint lugar) { return QString("@%1 %2").arg(lugar.x()).arg(lugar.y()); }
  void hasta(std::function<bool()> estado) {
    pasos_.push_back({std::move(estado), {}});
    while (!pasos_.empty()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
  }
  static QString con_el_teclado() {
    return QApplication::activeWindow() ? QApplication::activeWindow()->windowTitle() : QString();
  }

  Oficina oficina;
  QPointer<Window> marco_;

 private:
  struct Paso {
    std::function<bool()> estado;
    QStringList teclas;
  };

  static QStringList orden(const QString& tecla) {
    if (tecla.startsWith(u'@'))
      return QStringList("mousemove") + tecla.mid(1).split(u' ') + QStringList{"click", "1"};
    if (tecla.startsWith(u'<'))
      return QStringList{"key", "--delay", "0"} + tecla.mid(1).chopped(1).split(u' ');
    return {"type", "--delay", "0", "--", tecla};
  }

  void seguir() {
    if (pasos_.empty() || !pasos_.front().estado()) return;
    const QStringList teclas = std::move(pasos_.front().teclas);
    pasos_.pop_front();
    for (const QString& tecla : teclas) QProcess::execute("xdotool", orden(tecla));
  }

  std::deque<Paso> pasos_;
  QTimer reloj_;
};

const char* const entrar[] = {"secreto", "<Return Return>"};

}  // namespace

TEST_F(Tecleo, nada_se_pierde_ni_cae_en_otra_ventana) {
  teclear("Zerozez Uvirurur", {entrar[0], entrar[1], "<alt+o Down Return>"});
  // The user types all these keys while the list of months is still open. The first Enter closes the list,
  // and the keys after it must reach the windows that open later.
  teclear("Selección de períodos contables abiertos",
          {"mayo", "<Return>", "ven", "<Return F4>", "06/05/2024", "<Return>", "576937k", "<Return>", "F",
           "<Return>", "101", "<Return Return>", "<alt+c Escape>", "Venta", "<Return>", "1120",
           "<Return Return F11>"});
  hasta([&] { return oficina.filas("documentos_contables") > 0; });
  EXPECT_EQ(
      oficina
          .valor("SELECT idf_nit || ' ' || serie || numero || ' ' || descripcion || ' ' || valor || ' ' || "
                 "bienes FROM documentos_contables")
          .text(),
      "576937-K F101 Venta 1120.00 1120.00");
}

// The user types "+x" for a field, but a question about the VAT column opens. There, "+" chooses services.
// The "x" shows that he was typing a text, so the question must propose goods again.
TEST_F(Tecleo, un_texto_que_empieza_con_un_signo_no_elige_la_columna) {
  teclear("Zerozez Uvirurur", {entrar[0], entrar[1], "<alt+o Down Return>"});
  teclear("Selección de períodos contables abiertos",
          {"mayo", "<Return>", "ven", "<Return F4>", "06/05/2024", "<Return>", "576937k", "<Return>", "F",
           "<Return>", "101", "<Return Return>", "Venta", "<Return>", "1120", "<Return KP_Add>"});
  teclear("Seleccione una opción", {"x"});
  leer_y_teclear("Seleccione una opción", {"<Escape Return F11>"});
  hasta([&] { return oficina.filas("documentos_contables") == 1; });
  EXPECT_EQ(oficina.valor("SELECT bienes FROM documentos_contables").text(), "1120");
}

TEST_F(Tecleo, un_numero_repetido_no_se_cancela_sin_leerlo) {
  write_entry(oficina.otra_estacion(), "VEN", "101", {2024, 5, 2}, {{"101003", 50}, {"401001", -50}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  teclear("Zerozez Uvirurur", {entrar[0], entrar[1], "<alt+o Down Return>"});
  const QStringList el_resto{"<Return>", "Venta", "<Return>", "1120", "<Return Return F11>"};
  teclear("Selección de períodos contables abiertos",
          QStringList{"mayo 24", "<Return>", "ven", "<Return F4 Return>", "CF", "<Return Return>", "101",
                      "<Return>"} +
              el_resto);
  // The user cancels, and begins the next document at once. This Enter must not choose "Sí", or he would be
  // asked about the number again.
  leer_y_teclear("Seleccione una opción", {"<Escape Return F4 Return>"});
  leer_y_teclear("Mensaje",
                 QStringList{"<Right Return Return>", "CF", "<Return Return>", "101", "<Return>"} + el_resto);
  leer_y_teclear("Seleccione una opción", QStringList{"<Escape KP_Subtract Return>"} + el_resto);
  hasta([&] { return oficina.filas("documentos_contables") == 2; });
  EXPECT_EQ(oficina
                .valor("SELECT numero || ' ' || descripcion || ' ' || valor FROM documentos_contables "
                       "WHERE idf_nit = 'CF'")
                .text(),
            "101 Venta 1120.00");
}

// The user has mistyped a NIT, and the program offers to register it. He types the rest of the sale without
// looking: these keys must not accept the offer.
TEST_F(Tecleo, un_nit_mal_tecleado_no_registra_a_nadie) {
  const int registrados = oficina.filas("clientes_y_proveedores");
  teclear("Zerozez Uvirurur", {entrar[0], entrar[1], "<alt+o Down Return>"});
  teclear("Selección de períodos contables abiertos",
          {"mayo", "<Return>", "ven", "<Return F4 Return>", "576973-K", "<Return>", "A", "<Return>", "101",
           "<Return Return>", "Venta", "<Return>", "1120", "<Return Return F11>"});
  leer_y_teclear("Mensaje", {"<Escape Escape>"});
  hasta([&] { return con_el_teclado() == marco_->windowTitle(); });
  EXPECT_EQ(oficina.filas("clientes_y_proveedores"), registrados);
}

// The user types the last digit on the keypad without Num Lock, so it arrives as the key End. A message tells
// him, and he types the digit again.
TEST_F(Tecleo, una_cifra_que_es_una_flecha_se_avisa_y_se_sigue_ahi) {
  teclear("Zerozez Uvirurur", {entrar[0], entrar[1], "<alt+o Down Return>"});
  teclear("Selección de períodos contables abiertos", {"mayo", "<Return>", "ven", "<Return F4 Return>", "CF",
                                                       "<Return Return>", "10", "<KP_End Return>"});
  leer_y_teclear("Mensaje",
                 {"<Escape>", "1", "<Return Return>", "Venta", "<Return>", "1120", "<Return Return F11>"});
  hasta([&] { return oficina.filas("documentos_contables") == 1; });
  EXPECT_EQ(oficina.valor("SELECT numero FROM documentos_contables"), "101");
}

TEST_F(Tecleo, una_ventana_que_empieza_con_una_lista_tiene_el_teclado) {
  teclear("Zerozez Uvirurur", {entrar[0], entrar[1], "<alt+p Return>"});
  teclear("Selección de períodos contables abiertos", {"<Return>"});
  hasta([] { return con_el_teclado() == "Renumerar los documentos de un periodo mensual"; });
}

TEST_F(Tecleo, un_clic_no_se_adelanta_a_lo_que_se_tecleo_antes) {
  teclear("Zerozez Uvirurur", {entrar[0], entrar[1], "<alt+o Down Return>"});
  teclear("Selección de períodos contables abiertos", {"mayo", "<Return>", "ven", "<Return F4>"});
  DataWindow* documento = nullptr;
  hasta([&] {
    for (auto* dw : marco_->findChildren<DataWindow*>("dw_1"))
      if (dw->row_count() > 0 && dw->definition().name == "dw_documentos_contables") documento = dw;
    return documento;
  });
  const QPoint descripcion =
      documento->viewport()->mapToGlobal(documento->place_of(1, "descripcion").center());
  teclear(marco_->windowTitle(),
          {"<F4>", "06/05/2024", "<Return>", "CF", "<Return>", "F", clic(descripcion), "Venta", "<Return>"});
  hasta([&] { return documento->column_name() == "valor"; });
  EXPECT_EQ(documento->get(1, "nit") + documento->get(1, "serie") + documento->get(1, "descripcion"),
            "CFFVenta");
}

// Corrects one document after the other, with all keys typed ahead.
TEST_F(Tecleo, se_corrige_en_serie_sin_el_raton) {
  for (const char* numero : {"101", "102"})
    write_entry(oficina.otra_estacion(), "VEN", numero, {2024, 5, 2}, {{"101003", 50}, {"401001", -50}},
                {{"descripcion", "Venta"}, {"valor", 50}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  teclear("Zerozez Uvirurur", {entrar[0], entrar[1], "<alt+o Down Return>"});
  teclear("Selección de períodos contables abiertos",
          {"mayo 24", "<Return>", "ven", "<Return F6 Return>", "101", "<Return>", "Sillas",
           "<Return F11 F6 Return>", "102", "<Return>", "Mesas", "<Return F11>"});
  hasta([&] { return oficina.filas("documentos_contables WHERE descripcion <> 'Venta'") == 2; });
  EXPECT_EQ(oficina.valor("SELECT descripcion FROM documentos_contables WHERE numero = '102'"), "Mesas");
}
