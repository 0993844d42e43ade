// Locks months, and saves documents in them.
#include "common/asientos.h"

#include <map>

#include "app/conexiones.h"
#include "app/contadores.h"
#include "app/globales.h"
#include "app/llaves.h"
#include "common/clientes_y_proveedores.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos.h"
#include "common/messagebox.h"
#include "common/salvar.h"
#include "runtime/database/query.h"
#include "runtime/database/retry.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"

namespace {

const Fault el_mes_ya_no_existe = "El mes ya no existe.";

Fault bloquear(const Text& id_periodo_mensual, Text& abierto) {
  Connection& bd = conexionbd.of_bd();
  retry_while_locked(bd, [&] {
    bd.select("SELECT periodo_abierto FROM periodos_mensuales WHERE id_periodo_mensual = :mes WITH LOCK",
              id_periodo_mensual)
        .into(abierto);
  });
  if (Fault fallo = bd.fault()) return fallo;
  return bd.sqlcode() == 100 ? el_mes_ya_no_existe : Fault();
}

const Fault lo_cambio_otra = {"Error", "Otra estación de trabajo cambió este documento. Vuelva a abrirlo"};

// Locks the document until the transaction ends, and reads its state and its link: the key of the document
// that reverses it, or that it reverses.
Fault bloquear_documento(const Text& id_documento_contable, Text& estado, Text& vinculo) {
  Connection& bd = conexionbd.of_bd();
  retry_while_locked(bd, [&] {
    bd.select(
          "SELECT estado_del_documento, idf_documento_anulacion FROM documentos_contables "
          "WHERE id_documento_contable = :documento WITH LOCK",
          id_documento_contable)
        .into(estado, vinculo);
  });
  if (Fault fallo = bd.fault()) return fallo;
  return bd.sqlcode() == 100 ? lo_cambio_otra : Fault();
}

// The header fields that are compared before a save: if another workstation has changed one of them, the save
// would mix the amounts of both workstations.
constexpr const char* comparados[] = {"estado_del_documento",
                                      "idf_documento_anulacion",
                                      "nit",  // another party may mean other taxes in the amounts
                                      "valor",
                                      "retencion_isr",
                                      "bienes",
                                      "servicios",
                                      "combustibles",
                                      "importaciones",
                                      "exportaciones",
                                      "otros_impuestos"};

// Locks the document, and refuses if its header has changed since `documento` read it. `secuencia` gets the
// document's number, because the month may have been renumbered. The query doesn't compare the fields itself:
// if it had to wait for another workstation's change, it would compare the old values.
Fault bloquear_si_es_el_mismo(const DataStore& documento, Value& secuencia) {
  const Definition& definicion = documento.definition();
  QString campos = "secuencia_mes_fiscal";
  for (const char* nombre : comparados)
    campos += ", " + definicion.columns[std::size_t(definicion.column_index(nombre))].field;
  Connection& bd = conexionbd.of_bd();
  Query actual(bd, "SELECT " + campos +
                       " FROM documentos_contables WHERE id_documento_contable = :documento WITH LOCK");
  bool es_el_mismo = false;
  retry_while_locked(bd, [&] {
    es_el_mismo = actual.open({documento.original(1, "id_documento_contable")}) && actual.fetch();
  });
  if (Fault fallo = bd.fault()) return fallo;
  int columna = 0;
  for (const char* nombre : comparados)
    es_el_mismo = es_el_mismo && actual.value(++columna).same_as(documento.original(1, nombre));
  if (!es_el_mismo) return lo_cambio_otra;
  secuencia = actual.value(0);
  return {};
}

Fault revisar_lineas(const Text& id_documento_contable, const DataStore& detalles) {
  std::map<QString, std::vector<Value>> leidas;
  for (std::vector<Value>& linea :
       detalles.originals({"id_detalle_de_diario", "cuenta_contable", "cantidad"}))
    leidas.emplace(linea[0].text(), std::move(linea));
  Connection& bd = conexionbd.of_bd();
  Text id, cuenta;
  Value cantidad;
  for (auto lineas =
           bd.cursor("SELECT id_detalle_de_diario, idf_cuenta_contable, cantidad FROM detalles_de_diario "
                     "WHERE idf_documento_contable = :documento",
                     id_documento_contable);
       lineas.fetch(id, cuenta, cantidad);) {
    const auto leida = leidas.extract(id.text());
    if (!leida || !leida.mapped()[1].same_as(cuenta) || !leida.mapped()[2].same_as(cantidad))
      return lo_cambio_otra;
  }
  if (Fault fallo = bd.fault()) return fallo;
  return leidas.empty() ? Fault() : lo_cambio_otra;
}

// Locks the document until the transaction ends. Refuses if its header or its lines have changed since they
// were read.
Fault bloquear_como_se_leyo(const DataStore& documento, const DataStore& detalles, Value& secuencia) {
  if (Fault fallo = bloquear_si_es_el_mismo(documento, secuencia)) return fallo;
  return revisar_lineas(documento.original(1, "id_documento_contable"), detalles);
}

Fault revisar_que_este_abierto(const Text& abierto) {
  if (abierto == "S") return {};
  return "El mes ya está cerrado. Para ingresar o cambiar documentos en él hay que abrirlo de nuevo en "
         "Procesos > Cierre mensual.";
}

// Gives the document the month's next number, and locks the month.
Fault numerar(DataStore& documento, const Text& id_periodo_mensual) {
  Text abierto;
  const int numero = f_sq_documentos_en_periodo(id_periodo_mensual, conexionbd.of_bd(), abierto);
  if (numero < 0) return conexionbd.of_bd().sqlerrtext();
  if (numero == 0) return el_mes_ya_no_existe;
  documento.set(1, "secuencia", numero);
  return revisar_que_este_abierto(abierto);
}

// Somebody may have deleted the NIT from the register since it was typed.
Fault revisar_nit_nuevo(const DataStore& documento) {
  if (documento.definition().column_index("nit") < 0) return {};  // the annual closing's entry has no NIT
  const Text nit = documento.get(1, "nit");
  const bool es_el_de_antes = !is_new(documento.status(1)) && nit.same_as(documento.original(1, "nit"));
  return nit.is_null() || es_el_de_antes ? Fault() : revisar_nit(nit);
}

}  // namespace

Text marca_de_tiempo() { return string(now(), "yymmddhhmmssf.fff"); }

Fault bloquear_mes(const Text& id_periodo_mensual) {
  Text abierto;
  return bloquear(id_periodo_mensual, abierto);
}

// Locks the months one after the other, but with a single request, which contains all keys in columns of 32
// characters. One UPDATE of all months would fail after it has waited for one of them, and free the others
// again: two workstations could then wait for each other.
Fault bloquear_meses(const std::vector<Value>& ids) {
  constexpr const char* uno_tras_otro = R"(
      EXECUTE BLOCK (ids VARCHAR(32000) = :ids) RETURNS (bloqueados INTEGER) AS
        DECLARE mes VARCHAR(32);
      BEGIN
        bloqueados = 0;
        WHILE (ids <> '') DO
        BEGIN
          SELECT id_periodo_mensual FROM periodos_mensuales
           WHERE id_periodo_mensual = LEFT(:ids, 32) WITH LOCK INTO mes;
          bloqueados = bloqueados + ROW_COUNT;
          ids = SUBSTRING(ids FROM 33);
        END
        SUSPEND;
      END)";
  QString todos;
  for (const Value& id : ids) todos += id.text().leftJustified(32);
  Connection& bd = conexionbd.of_bd();
  int bloqueados = 0;
  retry_while_locked(bd, [&] { bd.select(uno_tras_otro, todos).into(bloqueados); });
  if (Fault fallo = bd.fault()) return fallo;
  return bloqueados < int(ids.size()) ? el_mes_ya_no_existe : Fault();
}

Fault bloquear_mes_abierto(const Text& id_periodo_mensual) {
  Text abierto;
  if (Fault fallo = bloquear(id_periodo_mensual, abierto)) return fallo;
  return revisar_que_este_abierto(abierto);
}

bool exigir_que_cuadre(const DataStore& detalles) {
  Number suma;
  for (int fila = 1; fila <= detalles.row_count(); ++fila)
    suma += round(coalesce(detalles.get(fila, "cantidad"), 0), 2);
  if (suma == 0) return true;
  messagebox("Error",
             "El asiento contable no cuadra. No se han salvado los cambios. F5, en el debe o el haber de una "
             "línea, pone lo que falta.");
  return false;
}

int salvar_asiento(DataStore& documento, DataStore& detalles, const Text& id_periodo_mensual,
                   const std::function<bool()>& se_acepta) {
  if (!exigir_que_cuadre(detalles)) return -1;
  const bool es_nuevo = is_new(documento.status(1));
  const auto sin_salvar = [&, numero_de_antes = documento.get(1, "secuencia")](int respuesta) {
    // The new number wasn't stored, so another document may get it.
    documento.set(1, "secuencia", numero_de_antes);
    return respuesta;
  };
  const auto bloquear_y_numerar = [&]() -> Fault {
    if (es_nuevo) return numerar(documento, id_periodo_mensual);
    if (Fault fallo = bloquear_mes_abierto(id_periodo_mensual)) return fallo;
    Value secuencia;
    if (Fault fallo = bloquear_como_se_leyo(documento, detalles, secuencia)) return fallo;
    if (secuencia.is_null()) return numerar(documento, id_periodo_mensual);
    documento.set(1, "secuencia", secuencia);
    return {};
  };
  if (deshacer_si_fallo(bloquear_y_numerar())) return sin_salvar(-1);
  Connection& bd = conexionbd.of_bd();
  const bool esta_aceptado = !se_acepta || se_acepta();
  if (deshacer_si_fallo(bd.fault())) return sin_salvar(-1);
  if (!esta_aceptado) {
    bd.rollback();
    return sin_salvar(0);
  }
  const auto despues = [&] { return revisar_nit_nuevo(documento); };
  return salvar_listas({&documento, &detalles}, {}, despues) == 1 ? 1 : sin_salvar(-1);
}

int eliminar_asiento(const DataStore& documento, const DataStore& detalles, const Text& id_periodo_mensual) {
  const Value id = documento.original(1, "id_documento_contable");
  return salvar_listas({}, [&]() -> Fault {
    Value secuencia;
    if (Fault fallo = bloquear_mes_abierto(id_periodo_mensual)) return fallo;
    if (Fault fallo = bloquear_como_se_leyo(documento, detalles, secuencia)) return fallo;
    Connection& bd = conexionbd.of_bd();
    const bool eliminado =
        bd.execute(
            "UPDATE documentos_contables SET idf_documento_anulacion = NULL "
            "WHERE id_documento_contable = :vinculo AND idf_documento_anulacion = :documento",
            documento.original(1, "idf_documento_anulacion"), id) >= 0 &&
        bd.execute("DELETE FROM documentos_contables WHERE id_documento_contable = :documento", id) >= 0;
    return eliminado ? Fault() : Fault(bd.sqlerrtext());
  });
}

// ---- reversal

Fault por_que_no_se_revierte(const Text& estado, const Text& vinculo) {
  if (estado == estado::Anulado)
    return "No puedo revertir una operación que fue anulada por reducción a cero";
  if (estado == estado::Reversion) return "No puedo revertir una reversión";
  return vinculo.is_null() ? Fault() : Fault("Este documento ya fue revertido");
}

namespace {

// Locks the month, which must be open, and the document that is to be reversed.
Fault bloquear_para_revertir(const Text& id_documento_contable, const Text& id_periodo_mensual) {
  if (Fault fallo = bloquear_mes_abierto(id_periodo_mensual)) return fallo;
  Text estado, vinculo;
  if (Fault fallo = bloquear_documento(id_documento_contable, estado, vinculo)) return fallo;
  return por_que_no_se_revierte(estado, vinculo);
}

// Turns a copy of a document's header into the header of its reversal. Type, series, number, party, branch
// and texts stay as they are.
void volver_reversion(DataStore& documento, const Text& id_periodo_mensual, const Date& fecha) {
  for (const char* importe : importes_de_documento) documento.set(1, importe, -documento.get(1, importe));
  for (const char* combustible :
       {"galoness", "galonesr", "galonesd", "galoneso", "idps", "idpr", "idpd", "idpo"})
    documento.set(1, combustible, null);
  documento.set(1, "idf_documento_anulacion", documento.get(1, "id_documento_contable"));
  documento.set(1, "id_documento_contable", f_crea_llave());
  documento.set(1, "estado_del_documento", estado::Reversion);
  documento.set(1, "idf_periodo_mensual", id_periodo_mensual);
  documento.set(1, "fecha", fecha);
  documento.set(1, "fecha_de_operacion", now());
  documento.set(1, "usuario", gs_usuario);
  documento.set_status(1, RowStatus::NewModified);
}

void volver_reversion(DataStore& detalles, const Text& id_documento_contable) {
  for (int fila = 1; fila <= detalles.row_count(); ++fila) {
    detalles.set(fila, "id_detalle_de_diario", f_crea_llave());
    detalles.set(fila, "idf_documento_contable", id_documento_contable);
    detalles.set(fila, "cantidad", -detalles.get(fila, "cantidad"));
    detalles.set_status(fila, RowStatus::NewModified);
  }
}

}  // namespace

int revertir_documento(DataStore& reversion, const Text& id_documento_contable,
                       const Text& id_periodo_mensual, const Date& fecha) {
  Connection& bd = conexionbd.of_bd();
  DataStore detalles("dw_detalle_de_diario");
  for (DataStore* lista : {&reversion, &detalles}) lista->set_transaction(bd);
  if (deshacer_si_fallo(bloquear_para_revertir(id_documento_contable, id_periodo_mensual))) return -1;
  if (reversion.retrieve(id_documento_contable) < 1 || detalles.retrieve(id_documento_contable) < 0) {
    bd.rollback();
    return -1;
  }
  volver_reversion(reversion, id_periodo_mensual, fecha);
  volver_reversion(detalles, reversion.get(1, "id_documento_contable"));
  const auto enlazar = [&]() -> Fault {
    const int enlazados = bd.execute(
        "UPDATE documentos_contables SET idf_documento_anulacion = :reversion "
        "WHERE id_documento_contable = :documento",
        reversion.get(1, "id_documento_contable"), id_documento_contable);
    return enlazados < 0 ? Fault(bd.sqlerrtext()) : Fault();
  };
  return salvar_listas(
      {&reversion, &detalles}, [&] { return numerar(reversion, id_periodo_mensual); }, enlazar);
}
