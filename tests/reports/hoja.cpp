// What one can do with any report: look, mark, filter, sort, save and print.
#include <QTemporaryDir>

#include "reports/analysis/cuentas_por_mes.h"
#include "reports/books/wr_libro_diario.h"
#include "reports/books/wr_libro_mayor.h"
#include "reports/framework/condiciones.h"
#include "reports/lists/listados_varios.h"
#include "reports/statements/wr_balance_de_saldos.h"
#include "reports/tax/libros_de_iva.h"
#include "runtime/files/files.h"
#include "tests/reports/reportes.h"
#include "tests/support/file.h"

namespace {

// Each test starts with the balance for Mayo already open in reporte. A test may move another
// window into that member, and then comando() and filas() act on the new one.
class Hoja : public Reportes {
 protected:
  Hoja() {
    // The answers must be ready before abrir(), because the report asks for its period while it
    // opens.
    contestar({{"periodo_inicio", "Mayo"}});
    reporte = oficina.abrir<wr_balance_de_saldos>();
  }
  // Sends the event by its name, as a menu or button would, and then waits, so that the next line
  // of a test can check the result.
  void comando(const char* evento) {
    trigger(*reporte.operator->(), evento);
    esperar();
  }
  // Looks the sheet up on each call, so it follows reporte when a test replaces the window.
  DataWindow& filas() { return hoja(reporte); }

  // It begins empty because the answers have to be set before a report can open; the constructor's
  // body fills it.
  Ventana reporte{nullptr};
};

}  // namespace

TEST_F(Hoja, el_aumento_pasa_al_siguiente_reporte) {
  EXPECT_EQ(reporte.texto("sle_zoom"), "100%");
  // The choice is made before the event, which takes it as soon as it asks for a zoom.
  oficina.elegir("130%");
  comando("ue_zoom");
  EXPECT_EQ(filas().zoom(), 130);
  // Each key moves the zoom by 10 points: 130 + 10 + 10 - 10 = 140.
  reporte.tecla(Key::Add).tecla(Key::Add).tecla(Key::Subtract);
  EXPECT_EQ(reporte.texto("sle_zoom"), "140%");
  reporte.cerrar();

  // The zoom outlives the window in which it was set: the journal was never zoomed, yet it opens
  // at 140%.
  contestar({});
  auto libro = oficina.abrir<wr_libro_diario>();
  EXPECT_EQ(libro.texto("sle_zoom"), "140%");
  // Back to 100%, since the zoom passes to later reports and this test itself begins by expecting
  // 100%.
  oficina.elegir("100%");
  // comando() would send the event to reporte, which is closed by now.
  trigger(*libro.operator->(), "ue_zoom");
  libro.cerrar();
}

TEST_F(Hoja, los_clics_ponen_y_quitan_marcas_mientras_el_marcador_esta_encendido) {
  // While the marker is off, a click leaves the row as it is.
  reporte.clic("cuenta", 2);
  EXPECT_FALSE(filas().is_selected(2));
  comando("ue_marcador");
  // Row 2 gets one click and stays marked. Row 3 gets two, and the second click takes its mark
  // away.
  reporte.clic("cuenta", 2).clic("cuenta", 3).clic("cuenta", 3);
  EXPECT_TRUE(filas().is_selected(2));
  EXPECT_FALSE(filas().is_selected(3));
  EXPECT_TRUE(filas().object("rr_marcador").exists());
  // Turning the marker off removes only the frame. The marked rows keep their marks, because the
  // filter can still use them.
  comando("ue_marcador");
  EXPECT_TRUE(filas().is_selected(2));
  EXPECT_FALSE(filas().object("rr_marcador").exists());
}

TEST_F(Hoja, las_lineas_se_ponen_y_se_quitan) {
  // One event does both jobs: the first pass draws the lines and the second one removes them.
  for (const bool puestas : {true, false}) {
    comando("ue_lineas");
    EXPECT_EQ(filas().object("l_linea_indicadora").exists(), puestas);
  }
}

// The frame around a marked row and the lines between rows reach the last column, even in a crosstab, and in
// a ledger whose last column appears only in the totals. They cross no text, even in the low rows of a VAT
// book, and in a journal, whose rows grow with their descriptions.
TEST_F(Hoja, el_marcador_y_las_lineas_rodean_la_fila_entera) {
  const auto probar = [&](Ventana abierta, const char* ultimo) {
    // The window goes into the fixture's member because comando() and filas() work on that one.
    reporte = std::move(abierta);
    for (const char* evento : {"ue_marcador", "ue_lineas"}) comando(evento);
    const Definition& definicion = filas().definition();
    const auto objeto = [&](const char* nombre) {
      // If a name gave a negative index, the cast would make it huge and at() would throw, so the
      // test would fail instead of reading outside the list.
      return definicion.objects.at(std::size_t(definicion.object_index(nombre)));
    };
    // These two are looked up after both events, because the events create them.
    const DrawingObject marco = objeto("rr_marcador"), linea = objeto("l_linea_indicadora");
    for (const DrawingObject& adorno : {marco, linea})
      EXPECT_NEAR(adorno.x + adorno.width, objeto(ultimo).x + objeto(ultimo).width, 10) << ultimo;
    for (const DrawingObject& campo : definicion.objects) {
      // Headings and totals lie outside the detail band and need not fit in the frame of a row.
      if (campo.band != Band::Detail || campo.kind != DrawingObject::Kind::Column) continue;
      EXPECT_LE(marco.y, campo.y) << ultimo;
      EXPECT_GE(marco.y + marco.height, campo.y + campo.height) << ultimo;
      // If a text wraps, the line moves down only if it begins below the text's first line.
      EXPECT_GE(linea.y + (campo.wraps ? 0 : linea.pen), campo.y + campo.height) << ultimo;
    }
  };
  contestar({{"periodo_inicio", "enero"}, {"periodo_final", "mayo"}});
  probar(oficina.abrir<wr_neto_mensual_de_cuentas_por_ano>(), "grand_sum_detalles_de_diario_cantidad");
  contestar({});
  probar(oficina.abrir<wr_libro_mayor>(), "saldo_de_la_cuenta");
  contestar({});
  probar(oficina.abrir<wr_libro_diario>(), "haber");
  contestar({});
  probar(oficina.abrir<wr_iva_credito_v3>(), "valor");
}

TEST_F(Hoja, el_filtro_se_arma_se_restaura_y_se_quita) {
  const int todas = filas().row_count();
  // This mark is used much later, when the filter keeps only the marked rows.
  filas().select(filas().find("cuenta", "101001"), true);
  // The function is only stored here. It runs when ue_filtrar opens the dialog at the end of the
  // test, so everything above that call is already in place.
  oficina.en_el_dialogo([&](Ventana& filtro) {
    EXPECT_EQ(filtro.texto("st_original"), "Filtro original:[]");
    EXPECT_TRUE(hoja(filtro).child("campo").find("titulo", "Nombre"));
    EXPECT_TRUE(hoja(filtro).child("campo").find("nombre", "suma_debe"));

    const auto condicion = [&](const char* campo, const char* operacion, const char* valor) {
      // Only the first text names its control. The other two go wherever the focus is, so each Tab
      // is needed to reach the operation and then the value.
      filtro.escribir("campo", campo).tecla(Key::Tab).teclear(operacion).tecla(Key::Tab).teclear(valor);
    };
    condicion("cuenta", "contiene", "1010");
    filtro.pulsar("Aplicar el filtro");
    EXPECT_EQ(filas().row_count(), 6);
    EXPECT_EQ(filtro.texto("st_vorovevivov"), "VoroveVivov:[  match(upper(cuenta),'.*1010.*')]");

    // No account has this name, so no row is left. The apostrophe must not end the quoted text
    // inside the filter expression.
    condicion("nombre", "=", "O'Connor");
    filtro.pulsar("Aplicar el filtro");
    EXPECT_EQ(filas().row_count(), 0);

    // A text that is no amount is refused, and the current filter stays.
    condicion("debe", ">", "1,0,0");
    filtro.pulsar("Aplicar el filtro");
    EXPECT_EQ(oficina.mensaje(), "\"1,0,0\" no es un número.");
    EXPECT_EQ(filas().row_count(), 0);

    // Removing the filter brings the rows back, but the condition line still holds the refused
    // amount. It is deleted too, so that the next filter is made of the marks alone.
    filtro.pulsar("Quitar el filtro").pulsar("Eliminar línea de filtro");
    EXPECT_EQ(filas().row_count(), todas);
    // Only account 101001 was marked, so one row remains.
    filtro.clic("marcador").pulsar("Aplicar el filtro");
    EXPECT_EQ(filas().row_count(), 1);
    // The original filter is the one in force when the dialog opened. Here it was empty, so all
    // rows return.
    filtro.pulsar("Restaurar el filtro original");
    EXPECT_EQ(filas().row_count(), todas);
    filtro.cerrar();
  });
  comando("ue_filtrar");
}

TEST_F(Hoja, lo_que_sigue_filtrado_y_ordenado_se_dice) {
  const auto se_dice = [&](const char* control) {
    const auto* texto = reporte->findChild<StaticText*>(control);
    // A hidden control counts as saying nothing, even if it holds text. isVisibleTo() asks whether
    // the control would show along with its parent, so the window itself need not be on the
    // screen.
    return texto->isVisibleTo(texto->parentWidget()) ? texto->text() : Text("");
  };
  EXPECT_EQ(se_dice("st_filtro"), "");
  oficina.en_el_dialogo([](Ventana& filtro) {
    filtro.escribir("campo", "cuenta").tecla(Key::Tab).teclear("contiene").tecla(Key::Tab).teclear("1010");
    filtro.pulsar("Aplicar el filtro").cerrar();
  });
  comando("ue_filtrar");
  oficina.en_el_dialogo([](Ventana& orden) {
    const auto* primero = orden->findChild<DropDownList*>();
    orden.teclear("descuento");  // no column has this name
    EXPECT_EQ(primero->currentText(), "Cuenta");
    orden.tecla(Key::Backspace).teclear("debe").tecla(Key::Enter);
  });
  comando("ue_ordenar");
  // Another month is retrieved to prove that the filter and the order survive new data. Six rows
  // still match 1010 in April.
  contestar({{"periodo_inicio", "Abril"}});
  comando("ue_recuperar");
  EXPECT_EQ(filas().row_count(), 6);
  const char* const dicho = "Filtro: Cuenta contiene 1010";
  EXPECT_EQ(se_dice("st_filtro"), dicho);
  // The printed page must name the filter as well, or a reader would take a part of the accounts
  // for the whole.
  EXPECT_TRUE(pagina(filas()).contains(dicho));
  EXPECT_EQ(se_dice("st_orden"), "Orden: Debe");

  // The user sets a second filter. One button restores the first filter, the other one removes all filters.
  // Then the report names no filter.
  for (const auto& [boton, queda] :
       {std::pair("Restaurar el filtro original", dicho), {"Quitar el filtro", ""}}) {
    oficina.en_el_dialogo([boton = boton](Ventana& filtro) {
      // The dialog opens with the filter on 1010 in both passes, because the first pass restores
      // it. The button that removes everything has to come second, as it leaves nothing to
      // restore.
      filtro.clic("marcador").pulsar("Aplicar el filtro").pulsar(boton).cerrar();
    });
    comando("ue_filtrar");
    EXPECT_EQ(se_dice("st_filtro"), queda);
  }
}

TEST_F(Hoja, se_ordena_como_el_usuario_elige) {
  // A cancelled dialog leaves the rows in their old order, with account 100000 first.
  oficina.en_el_dialogo([](Ventana& orden) { orden.pulsar("Cancelar"); });
  comando("ue_ordenar");
  EXPECT_EQ(filas().get(1, "cuenta"), "100000");

  // Whatever order the user chooses, the rows of a group stay together, because the group's total would be
  // wrong otherwise. He can also return to the report's own order.
  struct Caso {
    QStringList estaba, elegido;  // titles of columns; "Debe D" means descending order
    QString orden;
  };
  // The parameter hides the fixture's member of the same name, so the event is sent with trigger()
  // and not with comando().
  const auto probar = [&](Ventana reporte, const std::vector<Caso>& casos) {
    for (const Caso& caso : casos) {
      oficina.en_el_dialogo([&](Ventana& dialogo) {
        // The lists come in pairs: list 2i holds the column of line i, and list 2i + 1 its
        // direction.
        const auto listas = dialogo->findChildren<DropDownList*>();
        for (int i = 0; i < 4; ++i) {
          // value(i) gives an empty text past the end, so the lines that a case does not mention
          // must be empty.
          EXPECT_EQ(listas[2 * i]->currentText(), caso.estaba.value(i));
          // This key closes every order of the journal, but the user is not offered it.
          EXPECT_EQ(listas[2 * i]->findText("id_detalle_de_diario"), -1);
          const QString titulo = caso.elegido.value(i);
          // Takes the part before " D", and the case of the letter counts: "Descripción del
          // asiento D" is not cut at "del" and gives "Descripción del asiento".
          listas[2 * i]->setCurrentText(titulo.section(" D", 0, 0));
          // Entry 2 is descending and entry 1 ascending. Empty lines get 1 as well, which has no
          // effect without a column.
          listas[2 * i + 1]->select(titulo.endsWith(" D") ? 2 : 1);
        }
        dialogo.pulsar("Ordenar");
      });
      trigger(*reporte.operator->(), "ue_ordenar");
      EXPECT_EQ(hoja(reporte).sort_text(), caso.orden);
    }
  };
  contestar({});
  // Each case begins with what the previous one left, so their order matters. Debe differs within
  // an entry, so the entry's columns go before it. The description belongs to the whole document
  // and may go first without splitting an entry. Choosing nothing brings back the report's own
  // order.
  probar(oficina.abrir<wr_libro_diario>(),
         {{{"Asiento"}, {}, "correlativo_en_el_mes A, id_documento_contable A, id_detalle_de_diario A"},
          {{"Asiento"},
           {"Debe"},
           "correlativo_en_el_mes A, id_documento_contable A, debe A, id_detalle_de_diario A"},
          {{"Asiento", "Debe"},
           {"Descripción del asiento D"},
           "documentos_contables_descripcion D, correlativo_en_el_mes A, id_documento_contable A, "
           "id_detalle_de_diario A"},
          {{"Descripción del asiento", "Asiento"},
           {},
           "correlativo_en_el_mes A, id_documento_contable A, id_detalle_de_diario A"}});
  contestar({});
  // Here the account is the group. Haber D alone becomes "cuenta A, haber D", while Cuenta D is
  // obeyed, since it only reverses the groups and keeps each one whole.
  probar(oficina.abrir<wr_libro_mayor>(),
         {{{"Cuenta", "Asiento"}, {"Haber D"}, "cuenta A, haber D, id_detalle A"},
          {{"Cuenta", "Haber"}, {"Cuenta D", "Asiento"}, "cuenta D, correlativo_en_el_mes A, id_detalle A"},
          {{"Cuenta", "Asiento"}, {"Cuenta", "Asiento"}, "cuenta A, correlativo_en_el_mes A, id_detalle A"}});
}

TEST_F(Hoja, se_escribe_en_archivos_y_se_dice_lo_que_falla) {
  const QTemporaryDir carpeta;
  const struct {
    const char *comando, *archivo, *empieza;
  } casos[] = {{"ue_salvar", "balance.txt", "Cuenta\t"},
               {"ue_salvar", "balance.csv", "Cuenta,"},
               {"ue_excel", "balance.xlsx", "PK"}};
  for (const auto& [evento, archivo, empieza] : casos) {
    oficina.elegir(carpeta.filePath(archivo));
    comando(evento);
    // Only the beginning is compared: the first heading and its separator, or PK, with which every
    // zip archive and so every xlsx file starts.
    EXPECT_EQ(content_of(carpeta.filePath(archivo)).left(qstrlen(empieza)), empieza) << archivo;

    // This folder does not exist, so the file cannot be created and the user must be told.
    oficina.elegir(carpeta.filePath("no existe/") + archivo);
    comando(evento);
    EXPECT_EQ(oficina.mensaje().titulo, "Error") << archivo;
    // An empty name is what a cancelled file dialog returns.
    oficina.elegir("");
    comando(evento);
  }
}

// A text file contains all columns of the query. Those of the cash flow belong to another list.
TEST_F(Hoja, el_archivo_de_la_nomenclatura_no_tiene_columnas_de_otra_lista) {
  const QTemporaryDir carpeta;
  const QString archivo = carpeta.filePath("cuentas.csv");
  // This list asks for no period, so no answers are prepared.
  reporte = oficina.abrir<wr_nomenclatura>();
  oficina.elegir(archivo);
  comando("ue_salvar");
  EXPECT_TRUE(content_of(archivo).startsWith("empresas_nombre,"));
  EXPECT_FALSE(content_of(archivo).contains("grupo_flujo"));
}

TEST_F(Hoja, f12_imprime_y_dice_lo_que_falla) {
  const QTemporaryDir carpeta;
  const QString archivo = carpeta.filePath("balance.pdf");
  // Alt+A picks the option to print to a file, and Enter accepts the dialog.
  const auto en_archivo = [](Ventana& opciones) { opciones.teclear("a", Qt::AltModifier).tecla(Key::Enter); };
  oficina.en_el_dialogo(en_archivo);
  oficina.elegir(archivo);
  // With Ctrl or Shift, F12 must not print. The prepared answers remain unused until the plain
  // key, which is why they are set before this loop.
  for (const int otra_tecla : {Key::Ctrl, Key::Shift}) reporte.tecla(Key::F12, otra_tecla);
  EXPECT_FALSE(QFile::exists(archivo));
  reporte.tecla(Key::F12);
  EXPECT_TRUE(content_of(archivo).startsWith("%PDF"));

  // Without its folder the same file can no longer be written, so the second attempt must fail.
  ASSERT_TRUE(QDir(carpeta.path()).removeRecursively());
  oficina.en_el_dialogo(en_archivo);
  oficina.elegir(archivo);
  reporte.tecla(Key::F12);
  EXPECT_EQ(oficina.mensaje().titulo, "Error");
  EXPECT_EQ(filas().print_properties().file, archivo);  // the file's name is kept for another attempt

  // New data ends the failed attempt, and the name kept for it is dropped.
  contestar({});
  comando("ue_recuperar");
  EXPECT_EQ(filas().print_properties().file, "");
}

TEST_F(Hoja, la_siguiente_impresion_sale_entera_y_no_reemplaza_el_archivo) {
  const QTemporaryDir carpeta;
  oficina.en_el_dialogo(
      [](Ventana& opciones) { opciones.pulsar("Actual").pulsar("En archivo").pulsar("Imprimir"); });
  oficina.elegir(carpeta.filePath("mayo.pdf"));
  reporte.tecla(Key::F12);
  // An empty range means all pages. If the range or the file were kept, the next printing would
  // give one page or overwrite mayo.pdf.
  EXPECT_EQ(filas().print_properties().range, "");
  EXPECT_EQ(filas().print_properties().file, "");
}

// Values are typed as the sheet shows them. A text that is no value of the field is refused.
TEST(Condiciones, se_escriben_segun_lo_que_muestra_el_campo) {
  using enum Value::Kind;
  // Here filtro is the expected expression or, for a refused value, the expected message. Signs of
  // the format are dropped from the value: "1-01-002" becomes '101002', and "(8,250.50)" becomes
  // -8250.5. "Contiene" searches the text as shown, so a date is first turned into a string.
  const struct {
    Value::Kind tipo;
    const char *formato, *operacion, *valor, *filtro;
  } casos[] = {
      {Text, "", "=", " caja ", "c=' caja '"},
      {Text, "", "=", "O'Connor", "c='O~'Connor'"},
      {Text, "", "<>", "caja", "(isnull(c) or c<>'caja')"},
      {Text, "", "=", "576937k", "plaincode(c)='576937K'"},
      {Text, "", "contiene", "576937k", "match(replace(upper(c),'-',''),'.*576937K.*')"},
      {Text, "", "contiene", "caja", "match(upper(c),'.*CAJA.*')"},
      {Text, "", "contiene", "[APE]", "match(upper(c),'.*\\[APE\\].*')"},
      {Text, "", "contiene ER", " enero  pago ", "match(upper(c),'.*ENERO.*PAGO')"},
      {Text, "#-##-###", "=", "1-01-002", "c='101002'"},
      {Text, "#-##-###", ">=", "2", "c>='2'"},
      {Text, "#-##-###", "contiene", "1-01", "match(string(c,\"@-@@-@@@\"),'.*1-01.*')"},
      {Text, "#-##-###", "contiene", "101", "match(upper(c),'.*101.*')"},
      {Text, "#-##-###", "=", "caja", "\"caja\" no es un código: aquí solo caben cifras."},
      {Date, "", "=", "31/01/2024", "c=date('31/01/2024')"},
      {Date, "dd/mm/yyyy", ">=", "15022024", "c>=date('15/02/2024')"},
      {Date, "dd/mm", "<", "15/02", "c<date('15/02/2023')"},
      {Date, "dd/mm/yyyy", "=", "05/2024", "year(c)*100+month(c)=202405"},
      {Date, "", "<", "31/02/2024", "\"31/02/2024\" no es una fecha."},
      {Date, "", "<", "ayer", "\"ayer\" no es una fecha."},
      {Date, "yyyy/mm", "<=", "2024/05", "year(c)*100+month(c)<=202405"},
      {Date, "yyyy/mm", ">", "31/05/2024", "year(c)*100+month(c)>202405"},
      {Date, "yyyy/mm", "=", "mayo", "year(c)*100+month(c)=202305"},
      {Date, "yyyy/mm", "=", "mayo de 2024", "year(c)*100+month(c)=202405"},
      {Date, "yyyy/mm", "=", "may 24", "year(c)*100+month(c)=202405"},
      {Date, "yyyy/mm", "=", "2024 May", "year(c)*100+month(c)=202405"},
      {Date, "yyyy/mm", "=", "mallo", "\"mallo\" no es un mes."},
      {Date, "", "contiene", "/2024", "match(string(c,\"dd/mm/yyyy\"),'.*/2024.*')"},
      {Time, "", "<", "08:30", "c<time('08:30')"},
      {Number, "", ">", "1000", "c>1000"},
      {Number, "#,##0.00", "=", "1,120.00", "c=1120"},
      {Number, "#,##0.00", "<", "(8,250.50)", "c<-8250.5"},
      {Number, "#,##0.00", ">", "1,0,0", "\"1,0,0\" no es un número."},
      {Number, "", "contiene", "12", "match(string(c),'.*12.*')"},
      {Number, "#,##0.00\\ ", "contiene", "1,120.0", "match(string(c,\"0.00\"),'.*1120\\.0.*')"},
      {DateTime, "", "=", "31/01/2024", ""},
  };
  for (const auto& [tipo, formato, operacion, valor, filtro] : casos) {
    DrawingObject campo;
    // A text is shown through its edit mask, the other kinds through a format, so the pattern goes
    // where the conversion will look for it.
    if (tipo == Text)
      campo.edit.mask = TextMask(formato);
    else
      campo.format = Format(formato);
    // The last argument is the report's period, which supplies a missing year: with January to
    // July 2023, "15/02" becomes 15/02/2023 and "mayo" becomes 202305.
    const auto [expresion, leido, fallo] = f_convertir_a_filtro({&campo, "C", "c"}, tipo, operacion, valor,
                                                                {QDate(2023, 1, 5), QDate(2023, 7, 1)});
    EXPECT_EQ((fallo ? fallo.text() : expresion).text(), QString(filtro));
  }

  // A share of 76.4632 is shown as 76.5, so the filter rounds it.
  DrawingObject parte;
  // The rounding belongs to computed fields. The fields of the table above leave their kind unset,
  // and there "1,120.00" gives c=1120 without round().
  parte.kind = DrawingObject::Kind::Compute;
  parte.format = Format("##0.0");
  // The format has one decimal, hence round(c,1). No period is needed for a number.
  EXPECT_EQ(f_convertir_a_filtro({&parte, "C", "c"}, Number, "=", "76.5", {}).expresion, "round(c,1)=76.5");
}
