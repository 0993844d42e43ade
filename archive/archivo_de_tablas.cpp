// Writes and reads the archives of the books.
#include "archive/archivo_de_tablas.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "archive/n_ziplib.h"
#include "archive/tablas.h"
#include "common/archivos.h"
#include "common/messagebox.h"
#include "common/tablas.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"
#include "runtime/window/progress.h"

namespace {

// ---- writing

// Makes the tables' folder the current one, so that the archive contains their files without a path.
class EnLaCarpeta {
 public:
  explicit EnLaCarpeta(const Text& carpeta) : fallo(set_current_folder(carpeta)) {}
  ~EnLaCarpeta() {
    if (const Fault fallo = set_current_folder(anterior_)) messagebox("Error", fallo.text(), icon::StopSign);
  }
  EnLaCarpeta(const EnLaCarpeta&) = delete;

 private:
  // Must be declared before `fallo`, because the initialisation of `fallo` changes the current folder.
  const Text anterior_ = current_folder();

 public:
  const Fault fallo;
};

constexpr const char* quizas = ". Puede que el disco esté lleno.";

Fault comprimir(const Output& salida, const TemporaryFolder& carpeta, const std::vector<Text>& tablas,
                Progress& progreso) {
  const EnLaCarpeta aqui(carpeta.path());
  if (aqui.fallo) return aqui.fallo;
  n_ziplib zip;
  const unsigned archivo = zip.of_zipopen(salida);
  if (archivo == 0) return "No se pudo crear el archivo.";
  Fault fallo;
  for (const Text& tabla : tablas) {
    progreso.step("Comprimiendo " + Text(descripcion(tabla).titulo));
    if (zip.of_importfile(archivo, tabla + ".csv") != 0) {
      fallo = "No se pudo guardar en el archivo " + la_tabla(tabla) + quizas;
      break;
    }
    if ((fallo = remove_file(tabla + ".csv"))) break;
  }
  if (zip.of_zipclose(archivo, "ZIP creado por Zerozez Uvirurur") != 0 && !fallo)
    fallo = Text("No se pudo terminar el archivo") + quizas;
  return fallo;
}

// ---- reading

constexpr qint64 mega = 1 << 20;

// Refuses archives that would fill the disk: a few kilobytes can become gigabytes when they are unpacked.
Fault revisar_tamano(const std::vector<n_ziplib::Entrada>& entradas, const Text& ruta, const Text& carpeta) {
  qint64 total = 0;
  for (const auto& entrada : entradas)
    total += std::min(entrada.size, std::numeric_limits<qint64>::max() / 2 - total);
  if (total > 200 * mega && total / 50 > file_size(ruta))
    return "El archivo no es confiable: dice contener muchísimo más de lo que cabe en él.";
  if (total > free_space(carpeta))
    return "No hay espacio suficiente en el disco para abrir el archivo: necesita " +
           Value(total / mega + 1) + " MB.";
  return {};
}

// The name of a file in the archive, without its folder and up to the first ".csv".
Text tabla_de(const Text& entrada) {
  const QString nombre = file_name(entrada).text().toLower();
  const qsizetype fin = nombre.indexOf(".csv");
  return fin < 0 ? QString() : nombre.left(fin);
}

// Checks that the content fits the extension: a renamed archive of one company must not replace all books.
Fault revisar_backup(const std::map<Text, Text>& presentes, bool de_version_1) {
  const bool es_backup = presentes.contains("parametros") || presentes.contains("tipos_de_cuenta"),
             es_actual = std::ranges::any_of(presentes, [](const auto&tabla) {
               return std::ranges::find(gs_tablasbackup_v1, tabla.first) == gs_tablasbackup_v1.end();
             });
  if (!es_backup && presentes.contains("empresas"))
    return Text("El archivo no es un backup: tiene los datos de una sola empresa. Cambie a ") +
           (es_actual ? ".KC2" : ".KCZ") +
           " la extensión de su nombre y use \"Importar los datos de una empresa\".";
  if (es_backup && de_version_1 == es_actual)
    return Text("El archivo es un backup de ") +
           (es_actual ? "la versión actual. Cambie a .K2B" : "versión 1. Cambie a .K1B") +
           " la extensión de su nombre y restáurelo de nuevo.";
  if (es_backup && de_version_1) return {};
  // Without these tables, nobody could use the restored books.
  for (const char* tabla : {"parametros", "tipos_de_cuenta", "empresas", "usuarios"})
    if (!presentes.contains(tabla))
      return "El archivo no es un backup completo: le falta " + la_tabla(tabla) + ".";
  return {};
}

}  // namespace

ArchivoDeTablas::ArchivoDeTablas(Clase clase)
    : clase_(clase), carpeta_(f_directorio_temporal_del_sistema(gw_ventanaprincipal)) {}

Fault ArchivoDeTablas::escribir(const Text& ruta, const std::function<Text(const Text& tabla)>& consulta,
                                const std::function<void()>& leido) {
  Progress progreso("Escribiendo " + file_name(ruta), int(tablas().size()) * (es_backup() ? 2 : 3));
  Fault fallo;
  if (!carpeta_.is_valid()) fallo = "No encuentro el directorio temporal del sistema";
  if (!fallo) {
    const Connection::Snapshot un_momento(conexionbd.of_bd());
    for (const Text& tabla : tablas()) {
      progreso.step("Leyendo " + Text(descripcion(tabla).titulo));
      const Text& archivo = archivos_[tabla] = carpeta_.file(tabla + ".csv");
      fallo = save_query(conexionbd.of_bd(), consulta(tabla).text(), archivo.text(),
                         [&](qint64 filas, qint64) { progreso.reach(filas, filas + 100'000); });
      if (fallo) {
        fallo = "No se pudo leer " + la_tabla(tabla) + "\r\n\r\n" + fallo.text();
        break;
      }
    }
  }
  if (leido) leido();
  if (fallo) return fallo;
  // If a row refers to a row of another company, the archive of one company can't be imported, because it
  // lacks the other row. A full backup has all rows, and needs no check.
  if (!es_backup())
    if (Fault al_leer = revisar(progreso))
      return "El archivo no se podría importar.\r\n\r\n" + al_leer.text();

  // A company's archive is meant to be given to others, so everybody may read the file.
  const Readers lectores = es_backup() ? Readers::OwnerWherePossible : Readers::Everybody;
  return write_file(
      ruta, [&](const Output& salida) { return comprimir(salida, carpeta_, tablas(), progreso); }, lectores);
}

const std::vector<Text>& ArchivoDeTablas::tablas() const {
  static const std::vector<Text> de_empresa_de_version_1 = [] {
    std::vector<Text> tablas;
    std::ranges::copy_if(gs_tablasexportables, std::back_inserter(tablas),
                         [](const Text& tabla) { return descripcion(tabla).columnas_de_version_1 > 0; });
    return tablas;
  }();
  switch (clase_) {
    case Clase::BackupCompleto: return gs_tablasbackup_v2;
    case Clase::BackupDeVersion1: return gs_tablasbackup_v1;
    case Clase::EmpresaDeVersion1: return de_empresa_de_version_1;
    case Clase::Empresa: break;
  }
  return gs_tablasexportables;
}

bool ArchivoDeTablas::abrir(const Text& ruta) {
  const auto rechazar = [](const Text& texto, const char* titulo = "Error") {
    messagebox(titulo, texto, icon::StopSign);
    return false;
  };
  if (!file_exists(ruta)) return rechazar("No encuentro el archivo " + ruta, "Alerta");
  if (const Fault fallo = check_readable(ruta)) return rechazar(fallo.text());
  if (!carpeta_.is_valid()) return rechazar("No encuentro el directorio temporal del sistema");
  n_ziplib zip;
  std::vector<n_ziplib::Entrada> entradas;
  if (const Fault fallo = zip.of_entradas(ruta, entradas)) return rechazar(fallo.text());
  if (const Fault fallo = revisar_tamano(entradas, ruta, carpeta_.path())) return rechazar(fallo.text());

  const auto lleva = [&](const Text& tabla) { return std::ranges::find(tablas(), tabla) != tablas().end(); };
  std::map<Text, Text> presentes;  // the name of each table's file in the archive
  for (const auto& entrada : entradas) {
    const Text& nombre = entrada.fullname;
    if (entrada.has_control_characters)
      return rechazar(
          "El archivo no es confiable: uno de sus nombres tiene caracteres que no se pueden leer.");
    if (entrada.has_password)
      return rechazar(
          "El archivo tiene contraseña. Ábralo con el programa que se la puso y guárdelo sin ella.");
    const Text tabla = tabla_de(nombre);
    if (!lleva(tabla)) {
      if (!es_backup() || nombre.text().endsWith(u'/')) continue;
      if (!buscar_tabla(tabla))
        return rechazar(nombre + ": no es el nombre de una tabla", "Error en SyntaxFromSQL");
    }
    if (!presentes.emplace(tabla, nombre).second)
      return rechazar("El archivo no es confiable: contiene dos veces " + la_tabla(tabla) + ".");
  }
  if (presentes.empty()) return rechazar("El archivo no contiene ninguna tabla.");
  if (es_backup())
    if (const Fault fallo = revisar_backup(presentes, es_de_version_1())) return rechazar(fallo.text());

  std::map<Text, Text> destinos;
  for (const auto& [tabla, entrada] : presentes)
    if (lleva(tabla)) destinos[entrada] = archivos_[tabla] = carpeta_.file(tabla + ".csv");
  if (const Fault fallo = zip.of_extraer(ruta, destinos)) return rechazar(fallo.text());
  // An archive with documents must also contain their accounts and lines. Archives of version 1 may lack
  // empty tables, such as the balances before any month is closed.
  std::vector<Text> necesarias{"cuentas_contables", "detalles_de_diario"};
  if (!es_de_version_1()) necesarias.insert(necesarias.end(), {"clientes_y_proveedores", "saldos_mensuales"});
  for (const Text& tabla : necesarias)
    if (!tiene(tabla) && tamano("documentos_contables") > 0)
      return rechazar("El archivo está incompleto: le falta " + la_tabla(tabla) + ".");

  if (tiene("periodos_mensuales")) {
    QByteArray meses;
    if (const Fault fallo = read_file(archivos_.at("periodos_mensuales"), meses))
      return rechazar(fallo.text());
    fechas_ = date_order(meses, 6);
  }
  return true;
}

qint64 ArchivoDeTablas::tamano() const {
  qint64 todas = 0;
  for (const Text& tabla : tablas()) todas += tamano(tabla);
  return todas;
}

TableFile ArchivoDeTablas::forma(const Text& tabla) const {
  TableFile forma;
  forma.dates = fechas_;
  if (es_de_version_1()) {
    const int columnas = descripcion(tabla).columnas_de_version_1;
    forma.lengths = {columnas};
    if (tabla == "parametros" || tabla == "empresas") {
      forma.lengths.push_back(columnas + 1);
      forma.skipped = tabla == "parametros" ? 2 : 7;
    }
    return forma;
  }
  forma.lengths = descripcion(tabla).columnas;
  // Earlier versions exported a company without the last columns of these tables: tax rates, and fuels with
  // their taxes.
  if (clase_ == Clase::Empresa && tabla == "periodos_mensuales")
    forma.lengths.insert(forma.lengths.begin(), 10);
  if (clase_ == Clase::Empresa && tabla == "documentos_contables")
    forma.lengths.insert(forma.lengths.begin(), 30);
  return forma;
}

Fault ArchivoDeTablas::leer_como_esta(const Text& tabla, DataStore& filas, const HowFar& avance) const {
  const auto definir = [&](const Text& consulta) -> Fault {
    QString fallo;
    const auto definicion = Definition::from_query(conexionbd.of_bd(), consulta.text(), &fallo);
    if (!definicion) return fallo;
    filas.set_definition(definicion);
    filas.set_transaction(conexionbd.of_bd());
    return {};
  };
  const Text consulta = es_de_version_1() ? f_query_backup_version1(tabla) : f_query_backup_version2(tabla);
  if (Fault fallo = definir(consulta)) return fallo;
  if (!tiene(tabla)) return {};
  TableFile forma = this->forma(tabla);
  forma.how_far = avance;
  // A line with more columns than this database has is refused, because they couldn't all be stored.
  if (!es_de_version_1())
    std::erase_if(forma.lengths, [&](int campos) { return campos > int(filas.definition().columns.size()); });
  const Fault fallo = filas.import_csv(archivos_.at(tabla).text(), forma);
  if (!fallo || es_de_version_1()) return fallo;

  // Earlier versions also wrote the columns that an office had added. So the file is read again, with all
  // columns.
  if (Fault al_definir = definir("SELECT * FROM " + tabla)) return al_definir;
  forma.lengths = {int(filas.definition().columns.size())};
  return filas.import_csv(archivos_.at(tabla).text(), forma) ? fallo : Fault();
}

Fault ArchivoDeTablas::leer(const Text& tabla, DataStore& filas, Progress& progreso) {
  const HowFar avance = [&](qint64 leido, qint64 todo) { progreso.reach(leido, todo); };
  if (Fault fallo = leer_como_esta(tabla, filas, avance)) return fallo;
  if (!tiene(tabla)) return {};
  if (Fault fallo = vinculos_.ordenar(tabla, filas)) return fallo;
  // Keys may be repeated in two tables. Of several parties with the same NIT, only one is stored. In archives
  // of version 1, companies with the same id get new ids.
  const bool se_separan = tabla == "clientes_y_proveedores" || (tabla == "empresas" && es_de_version_1());
  return se_separan ? Fault() : vinculos_.revisar_repetidas(tabla, filas);
}

Fault ArchivoDeTablas::revisar(Progress& progreso) {
  DataStore filas;
  for (const Text& tabla : tablas()) {
    progreso.step("Revisando " + Text(descripcion(tabla).titulo));
    if (Fault fallo = leer(tabla, filas, progreso)) return fallo;
  }
  return {};
}

Fault ArchivoDeTablas::leer_a_la_letra(const Text& tabla, int campo, std::vector<Text>& textos) const {
  textos.clear();
  if (!tiene(tabla)) return {};
  QByteArray contenido;
  if (Fault fallo = read_file(archivos_.at(tabla), contenido)) return fallo;
  for (TableReader lineas(std::move(contenido)); lineas.next();)
    textos.emplace_back(lineas.decoded(lineas.fields().at(std::size_t(campo))));
  return {};
}

void quitar_clientes_repetidos(DataStore& clientes, QSet<QString> conocidos, const char* columna) {
  for (int fila = clientes.row_count(); fila > 0; --fila) {
    if (clientes.get(fila, columna).is_null()) clientes.set(fila, columna, "");
    const QString nit = clientes.get(fila, columna).text();
    if (conocidos.contains(nit))
      clientes.remove(fila);
    else
      conocidos.insert(nit);
  }
}
