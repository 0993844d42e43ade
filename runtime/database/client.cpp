// Turns an error of the database into a sentence that the user understands, followed by the database's own
// message.
#include "runtime/database/client.h"

#include <QRegularExpression>
#include <algorithm>
#include <array>
#include <vector>

#include "runtime/values/ansi.h"

namespace client {
namespace {

struct Meaning {
  const char* sentence;
  std::vector<ISC_STATUS> codes;
};

// The first row that contains one of the reported codes gives the message, so the more specific rows come
// first.
const std::vector<Meaning>& meanings() {
  // Never destroyed, because the global connections end later and may still report an error.
  static const auto& table = *new std::vector<Meaning>{
      {"El usuario o la contraseña de la base de datos no son correctos. Corríjalos en el perfil de "
       "conexión.",
       {isc_login}},
      {"Se perdió la conexión con la base de datos. Lo que está en pantalla y no se ha salvado sigue ahí: "
       "inténtelo de nuevo cuando el servidor responda.",
       {isc_net_read_err, isc_net_write_err, isc_lost_db_connection, isc_att_shutdown, isc_shutdown,
        isc_net_server_shutdown, isc_bad_db_handle, isc_dsql_cursor_open_err, isc_req_sync}},
      // isc_login_error: a server that is shutting down refuses new connections with it.
      {"No hay comunicación con el servidor de la base de datos. Compruebe que esté encendido y que la red "
       "funcione.",
       {isc_network_error, isc_connect_reject, isc_login_error}},
      {"Estos datos están en uso. Espere un momento e inténtelo de nuevo.",
       {isc_lock_timeout, isc_update_conflict, isc_deadlock, isc_lock_conflict}},
      {"El texto tiene un carácter que la base de datos no puede guardar.", {isc_transliteration_failed}},
      {"Otros datos usan este registro; por eso no se puede borrar ni cambiar su identificador.",
       {isc_foreign_key_references_present}},
      {"Estos datos nombran un registro que no existe.",
       {isc_foreign_key, isc_foreign_key_target_doesnt_exist}},
      {"Ya existe un registro con ese identificador.", {isc_unique_key_violation, isc_no_dup}},
      {"Un texto es más largo que el espacio que tiene en la base de datos.", {isc_string_truncation}},
      {"Una cantidad es demasiado grande.", {isc_numeric_out_of_range, isc_arith_except}},
      {"Un texto no se puede leer como número o fecha.", {isc_convert_error}},
      {"Falta un dato obligatorio.", {isc_not_valid, isc_not_valid_for}},
      {"Mientras se prepara un reporte no se pueden salvar datos.", {isc_read_only_trans}},
      {"La base de datos no contiene las tablas del programa.", {isc_dsql_relation_err}},
      {"El archivo no es una base de datos del programa, o está dañado.",
       {isc_bad_db_format, isc_wrong_ods, isc_db_corrupt, isc_decrypt_error}},
      {"El usuario de la base de datos no tiene permiso para esto.",
       {isc_no_priv, isc_dyn_no_priv, isc_adm_task_denied}},
      {"No se pudo escribir en la base de datos. Compruebe que haya espacio en el disco.",
       {isc_io_write_err}},
      {"No hay espacio para ordenar tantos datos. Libérelo en la carpeta de archivos temporales, que suele "
       "ser "
       "/tmp.",
       {isc_out_of_temp_space}},
      {"El sistema no deja trabajar a la base de datos. Compruebe que en su carpeta se pueda escribir y haya "
       "espacio.",
       {isc_sys_request}},
      {"No se pudo abrir la base de datos.", {isc_io_open_err, isc_io_error, isc_unavailable}},
  };
  return table;
}

std::vector<ISC_STATUS> codes_of(const intptr_t* vector) {
  std::vector<ISC_STATUS> codes;
  while (*vector != isc_arg_end) {
    if (*vector == isc_arg_gds) codes.push_back(vector[1]);
    vector += *vector == isc_arg_cstring ? 3 : 2;
  }
  return codes;
}

// Returns the texts and numbers that accompany an error code, in the order in which the error's message uses
// them.
QStringList details_of(const intptr_t* vector, ISC_STATUS code) {
  QStringList details;
  bool is_meant = false;
  while (*vector != isc_arg_end) {
    if (*vector == isc_arg_gds) {
      if (is_meant) break;
      is_meant = vector[1] == code;
    } else if (is_meant && *vector == isc_arg_cstring) {
      details += ansi::decode({reinterpret_cast<const char*>(vector[2]), std::size_t(vector[1])});
    } else if (is_meant && *vector == isc_arg_string) {
      details += ansi::decode(reinterpret_cast<const char*>(vector[1]));
    } else if (is_meant && *vector == isc_arg_number) {
      details += QString::number(vector[1]);
    }
    vector += *vector == isc_arg_cstring ? 3 : 2;
  }
  return details;
}

Violation violation_of(const intptr_t* vector) {
  const std::vector<ISC_STATUS> codes = codes_of(vector);
  const auto reports = [&](ISC_STATUS code) { return std::ranges::find(codes, code) != codes.end(); };
  // The first detail of isc_not_valid names the column: "TABLE"."COLUMN".
  if (reports(isc_not_valid)) {
    const QStringList details = details_of(vector, isc_not_valid);
    if (!details.value(1).contains("null")) return {};
    const QString place = details[0].toLower().remove(u'"');
    return {Violation::Rule::Missing, place.section(u'.', 0, 0), {place.section(u'.', -1)}};
  }
  if (reports(isc_foreign_key_references_present))
    return {Violation::Rule::Used, details_of(vector, isc_foreign_key).value(1).toLower().remove(u'"'), {}};
  const bool is_gone = reports(isc_foreign_key_target_doesnt_exist);
  // These errors name the columns in this form: ("COLUMN" = 'value', ...)
  if (is_gone || reports(isc_unique_key_violation) || reports(isc_no_dup)) {
    Violation violation{is_gone ? Violation::Rule::Gone : Violation::Rule::Duplicate, {}, {}};
    static const QRegularExpression column("[(,] ?\"(\\w+)\" = ");
    for (auto found = column.globalMatch(details_of(vector, isc_idx_key_value).value(0)); found.hasNext();)
      violation.columns += found.next().captured(1).toLower();
    return violation;
  }
  return {};
}

}  // namespace

Firebird::IMaster* master() {
  static Firebird::IMaster* const master = Firebird::fb_get_master_interface();
  return master;
}

Error::Error(Firebird::IStatus& status) {
  const std::vector<ISC_STATUS> codes = codes_of(status.getErrors());
  const auto reports = [&](std::initializer_list<ISC_STATUS> any) {
    return std::ranges::find_first_of(codes, any) != codes.end();
  };
  is_lock_ = reports({isc_lock_timeout, isc_update_conflict, isc_deadlock, isc_lock_conflict});
  locking_transaction_ = details_of(status.getErrors(), isc_concurrent_transaction).value(0);
  is_refusal_ = reports({isc_foreign_key, isc_foreign_key_references_present, isc_check_constraint,
                         isc_except, isc_no_priv, isc_dyn_no_priv});
  // Some errors count as a lost connection although the network works. After a failed write the engine no
  // longer knows what the file contains, so a new connection must read it again. isc_dsql_cursor_open_err and
  // isc_req_sync occur only while a server is shutting down.
  is_lost_connection_ = reports({isc_net_read_err, isc_net_write_err, isc_lost_db_connection,
                                 isc_att_shutdown, isc_shutdown, isc_net_server_shutdown, isc_bad_db_handle,
                                 isc_dsql_cursor_open_err, isc_req_sync, isc_io_write_err, isc_bug_check});
  is_write_in_read_only_transaction_ = reports({isc_read_only_trans});
  violation_ = violation_of(status.getErrors());

  const char* sentence = "La base de datos no pudo hacer lo que se le pidió.";
  for (const Meaning& meaning : meanings()) {
    if (std::ranges::find_first_of(codes, meaning.codes) == codes.end()) continue;
    sentence = meaning.sentence;
    break;
  }
  // The database also reports isc_no_priv if the operating system doesn't let the program write into the
  // file. Then the usual sentence for this code would be wrong, because it is about the rights of the
  // database's user.
  if (details_of(status.getErrors(), isc_no_priv).value(0) == "read-write")
    sentence =
        "El archivo de la base de datos solo se puede leer. Compruebe que usted tenga permiso de escribir "
        "en él, y que su disco no esté protegido.";
  std::array<char, 4096> bytes;
  const unsigned length = master()->getUtilInterface()->formatStatus(bytes.data(), bytes.size(), &status);
  // The encoding is guessed: the database quotes data in its own character set, but file names and the
  // system's messages in the system's.
  QString text = ansi::decode_any({bytes.data(), qsizetype(length)});
  // The message may end with "At block line: 12, col: 1". NamedSql::row_at() needs this line number, but the
  // user doesn't, so the end is cut off.
  const QString place = "\n-At block line: ";
  line_ = text.section(place, 1).section(u',', 0, 0).toInt();
  text = text.section(place, 0, 0);
  message_ = QString("%1\n\n(%2) %3")
                 .arg(QString::fromUtf8(sentence))
                 .arg(isc_sqlcode(status.getErrors()))
                 .arg(text);
}

}  // namespace client
