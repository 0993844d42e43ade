// Distributing a document's total among the columns of the VAT books.
#include <map>

#include "app/conexiones.h"
#include "app/globales.h"
#include "journal/w_iva_de_documento.h"
#include "runtime/values/functions.h"
#include "tests/driver/oficina.h"

namespace {

// Holds the document whose total is distributed.
class w_encabezado : public Window {
  Q_OBJECT

 public:
  w_encabezado() : Window(Kind::Main, "Documento", 3200, 1200) {}
  DataWindow dw_1{*this, "dw_1", "dw_documentos_contables", {0, 0, 3100, 1000}};

 public slots:
  // This row only gives the window a document to start with; abrir() replaces it before each
  // dialog opens.
  void dw_1_constructor() {
    dw_1.set_transaction(conexionbd.of_bd());
    dw_1.insert();
  }
};

// The tests type into the dialog but read the outcome from the document row, because that is where
// an accepted distribution must arrive.
class IvaDeDocumento : public testing::Test {
 protected:
  // The country is a global that outlives the fixture, and one test changes it, so it goes back to
  // "GT" even when an assertion has failed.
  ~IvaDeDocumento() override { gs_iso_pais = "GT"; }

  // Opens the dialog for a document with these values.
  Ventana abrir(const std::vector<Field>& valores, int signo = 1) {
    // A fresh row for each call keeps amounts that an earlier dialog wrote from leaking into the
    // next case.
    encabezado.reset();
    encabezado.insert();
    for (const Field& campo : valores) encabezado.set(1, campo.name, campo.value);
    // The dialog gets a pointer to the document's own row, so that row must outlive it. The sign
    // is 1 unless a test passes another, as the sale below does with -1.
    return oficina.abrir_con<w_iva_de_documento>(structdef_parametros_iva{&encabezado, "CF", signo});
  }

  // The document window also has a "dw_1"; this one belongs to the dialog.
  static DataWindow& formulario(const Ventana& dialogo) { return *dialogo->findChild<DataWindow*>("dw_1"); }

  // The order of these members matters: the office opens the window, and the reference points into
  // that window.
  Oficina oficina;
  Ventana documento = oficina.abrir<w_encabezado>();
  DataWindow& encabezado = static_cast<w_encabezado&>(*documento.operator->()).dw_1;
};

// Types into a field. "*" and "/" are those of the keypad.
void usar(Ventana& dialogo, const char* campo, std::string_view texto) {
  dialogo->findChild<DataWindow*>("dw_1")->set_column(campo);
  for (const char tecla : texto) {
    // Characters that aren't in this map, such as digits, the point and the minus sign, are typed
    // as they are.
    static const std::map<char, int> especiales{
        {'*', Key::Multiply}, {'/', Key::Divide}, {'\n', Key::Enter}, {'\b', Key::Backspace}};
    const auto especial = especiales.find(tecla);
    especial == especiales.end() ? dialogo.teclear(QString(tecla)) : dialogo.tecla(especial->second);
  }
}

}  // namespace

TEST_F(IvaDeDocumento, se_reparte_hasta_que_no_queda_nada_pendiente) {
  const struct {
    std::vector<Field> documento;
    const char *campo, *teclas;  // the field where the keys are typed
    std::vector<Field> queda;    // the amounts that the document gets; none if refused
  } casos[] = {
      {{{"valor", 1120}}, "bienes", "*/", {{"bienes", 1120}}},
      {{{"valor", 1120}}, "bienes", "1000\n*/", {{"bienes", 1000}, {"servicios", 120}}},
      {{{"valor", -1120}}, "bienes", "-1000\n*/", {{"bienes", -1000}, {"servicios", -120}}},
      {{{"bienes", null}}, "bienes", "*/", {{"bienes", null}}},
      {{{"valor", 0}}, "bienes", "100\n*/", {}},
      {{{"valor", 1120}},
       "valor",
       "560\n\n\n\n\n60\n\n500/",
       {{"valor", 560}, {"otros_impuestos", 60}, {"bienes", 500}}},
      // After the last amount the cursor is on a button. The key / must close the dialog there, too.
      {{{"valor", 1120}}, "combustibles", "1120\n/", {{"combustibles", 1120}}},
      {{{"valor", 100}}, "bienes", "99.99/", {}},
      {{{"valor", 100}}, "bienes", "100.01/", {}},
      {{{"valor", 100}, {"bienes", null}}, "servicios", "/", {}},
      {{{"valor", 100}}, "exportaciones", "*/", {}},
      // The tax on the typed gallons replaces "otros_impuestos", to the cent, even if / is the next key.
      {{{"valor", 1000}, {"otros_impuestos", 5}},
       "galoness",
       "10.55\n2\n\n\n\n\n\n\n\n*/",
       {{"galoness", "10.55"}, {"galonesr", 2}, {"otros_impuestos", "58.79"}, {"combustibles", "941.21"}}},
      {{{"valor", 1000}, {"combustibles", 1000}}, "galonesd", "10/", {}},
      // The column for fuel already holds the whole total. The key * takes the tax on the gallons out of it.
      {{{"valor", 383}, {"combustibles", 383}},
       "galoness",
       "10\n\n\n\n\n\n\n\n\n*/",
       {{"otros_impuestos", 47}, {"combustibles", 336}}},
      {{{"valor", 1000}, {"combustibles", 987}}, "galonesd", "10/", {{"otros_impuestos", 13}}},
      {{{"valor", "4.60"}, {"galonesr", 1}, {"galonesd", 1}},
       "galonesd",
       "\b/",
       {{"otros_impuestos", "4.60"}}},
  };
  // With 10.55 and 2 gallons, the tax is 10.55 × 4.70 + 2 × 4.60 = 58.785, rounded to 58.79. The
  // key * then puts the remaining 941.21 of the 1000 into "combustibles".
  for (const auto& [valores, campo, teclas, queda] : casos) {
    SCOPED_TRACE(teclas);
    auto dialogo = abrir(valores);
    usar(dialogo, campo, teclas);
    // An accepted distribution closes the dialog; a refused one leaves it open with its message.
    EXPECT_EQ(dialogo.abierta(), queda.empty());
    if (queda.empty()) {
      EXPECT_TRUE(oficina.mensaje().texto.startsWith(
          "No puedo aceptar los datos porque aún queda pendiente un valor por asignar."));
      // The refused dialog must be cancelled before its answer can be compared with the empty
      // text.
      dialogo.tecla(Key::Esc);
    }
    EXPECT_EQ(dialogo.respuesta().text, queda.empty() ? "" : "1");
    // After a refusal the document must still hold the values it began with. Both sides replace
    // null by "nada", so that a null amount matches only null and not zero.
    for (const Field& esperado : queda.empty() ? valores : queda)
      EXPECT_EQ(coalesce(encabezado.get(1, esperado.name), "nada"), coalesce(esperado.value, "nada"))
          << esperado.name;
  }
}

TEST_F(IvaDeDocumento, lo_que_ofrece_depende_del_documento_y_del_pais) {
  // In "GT" a null rate is filled in when the dialog opens, but a stored zero stays zero. In "HN"
  // the rate and its texts stay blank, while the gallons still show 0.00.
  const struct {
    const char* pais;
    std::vector<Field> documento;
    std::vector<std::pair<const char*, const char*>> muestra;
  } casos[] = {
      {"GT",
       {{"idps", null}, {"idpr", 0}, {"galoness", null}},
       {{"idps", "4.70"}, {"idpr", "0.00"}, {"galoness", "0.00"}, {"compute_5", "(Q 1.30/galón)"}}},
      {"", {{"idpo", null}}, {{"idpo", "0.50"}}},
      {"HN",
       {{"idps", null}, {"galoness", null}},
       {{"idps", ""}, {"compute_3", ""}, {"idp_s", ""}, {"galoness", "0.00"}}},
  };
  for (const auto& [pais, valores, muestra] : casos) {
    // The country has to be set before the dialog opens, because the rates it shows depend on it.
    gs_iso_pais = pais;
    auto dialogo = abrir(valores);
    for (const auto& [campo, texto] : muestra) EXPECT_EQ(dialogo.celda(campo), texto) << pais << ' ' << campo;
    dialogo.tecla(Key::Enter);
    // One Enter from the starting field shows where the cursor goes first: in "HN" it passes over
    // the gallons.
    EXPECT_EQ(formulario(dialogo).column_name(), qstrcmp(pais, "HN") == 0 ? "otros_impuestos" : "galoness");
    dialogo.tecla(Key::Esc);
  }
}

TEST_F(IvaDeDocumento, exportacion_o_exencion) {
  auto venta = abrir({{"valor", 100}, {"importacion_o_exportacion", "P"}}, -1);
  usar(venta, "exportaciones", "100\n");
  EXPECT_EQ(formulario(venta).column_name(), "importacion_o_exportacion");
  venta.tecla(Key::Divide);
  // This is read before the next abrir(), which clears the row that both dialogs share.
  EXPECT_EQ(encabezado.get(1, "importacion_o_exportacion"), "E");

  auto compra = abrir({{"valor", 100}, {"importacion_o_exportacion", "P"}});
  usar(compra, "exportaciones", "\n");
  EXPECT_EQ(formulario(compra).column_name(), "bienes") << "nothing to choose without an amount";
  usar(compra, "bienes", "*/");
  // Without an exported amount, accepting the dialog leaves the stored "P" alone, whereas the sale
  // above turned it into "E".
  EXPECT_EQ(encabezado.get(1, "importacion_o_exportacion"), "P");
}

#include "iva_de_documento.moc"
