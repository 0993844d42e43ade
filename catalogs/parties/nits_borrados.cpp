// Asks which NIT takes over the documents of a deleted NIT, and moves the documents during the save.
#include "catalogs/parties/nits_borrados.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/clientes_y_proveedores.h"
#include "common/messagebox.h"
#include "common/salvar.h"
#include "runtime/values/functions.h"
#include "ui/select/ws_clientes_y_proveedores.h"

namespace {

// "NIT [576937-K] de Distribuidora La Ceiba"
Text con_su_nombre(const Text& nit) { return "NIT [" + nit + "] de " + f_razon_social_proveedor(nit); }

Fault revisar_que_no_queden_documentos(const Text& nit) {
  Connection& bd = conexionbd.of_bd();
  const bool quedan = tiene_documentos(nit);
  if (Fault fallo = bd.fault()) return fallo;
  if (!quedan) return {};
  return "El NIT [" + nit +
         "] tiene documentos que se contabilizaron mientras tanto. Bórrelo de nuevo para elegir a qué otro "
         "pasan.";
}

}  // namespace

std::vector<Text> NitsBorrados::con_los_que_recibe(const Text& nit) const {
  std::vector<Text> nits{nit};
  for (const auto& [otro, destino] : destinos_)
    if (destino == nit) nits.push_back(otro);
  return nits;
}

// If both NITs have the same document, asks before the documents are moved. An invoice that was entered under
// the wrong NIT and again under the right one would be in the VAT book twice.
bool NitsBorrados::confirmar_repetidos(const Text& de, const Text& a) const {
  constexpr int caben = 15;
  QStringList repetidos;
  for (const Text& uno : con_los_que_recibe(de))
    for (const Text& otro : con_los_que_recibe(a))
      if (deshacer_si_fallo(buscar_repetidos(uno, otro, repetidos))) return false;
  if (repetidos.isEmpty()) return true;
  const int otros = int(repetidos.size()) - caben;
  return confirmar_lo_inusual(
      "Confirmación",
      "El NIT [" + a + "] ya tiene estos documentos:\r\n\r\n" + Text(repetidos.mid(0, caben).join("\r\n")) +
          (otros > 0 ? "\r\ny otros " + Text(otros) : Text("")) +
          "\r\n\r\nQuedarían dos veces en sus libros. Para evitarlo, conteste No y elimine antes "
          "los repetidos.\r\n\r\n¿Desea trasladarlos así?");
}

bool NitsBorrados::confirmar_traslado(const Text& de, const Text& a) const {
  Number con_otro_iva;
  for (const Text& uno : con_los_que_recibe(de))
    if (deshacer_si_fallo(contar_compras_con_otro_iva(uno, a, con_otro_iva))) return false;
  const Text sus_libros =
      con_otro_iva == 0
          ? Text(" ")
          : "\r\n\r\nSolo uno de los dos es pequeño contribuyente. Compras que los libros de IVA "
            "mostrarán con otro IVA: " +
                string(con_otro_iva, "#,##0") +
                ", también en meses cerrados y en libros ya impresos.\r\n\r\n";
  return messagebox({.titulo = "Confirme",
                     .mensaje = "Me ha pedido que cambie los documentos del " + con_su_nombre(de) +
                                " y que los haga corresponder al " + con_su_nombre(a) + "." + sus_libros +
                                "¿Está seguro que desea hacerlo? (No hay forma de revertir el cambio)",
                     .simbolo = icon::Question,
                     .botones = button::SiNo,
                     .predeterminado = 2,
                     .es_previsible = con_otro_iva == 0}) == 1;
}

bool NitsBorrados::elegir_destino(const Text& nit, Text& destino) const {
  int documentos = 0;
  for (const Text& uno : con_los_que_recibe(nit))
    if (const Fault fallo = contar_documentos(uno, documentos)) {
      messagebox("Error", fallo.text());
      return false;
    }
  if (documentos == 0) return true;
  if (messagebox("Alerta",
                 "El " + con_su_nombre(nit) + " tiene " + Text(documentos) +
                     " documentos ya contabilizados en todas las empresas. ¿Desea cambiar esos documentos a "
                     "otro proveedor?",
                 icon::Question, button::SiNo, 2) != 1)
    return false;
  if (gs_usuario != "admin") {
    messagebox("Lo siento",
               "Solo puedo permitir una operación tan delicada al administrador del sistema pues la misma "
               "afecta a empresas a las cuales usted puede no tener derecho");
    return false;
  }
  const Text elegido = open_window<ws_clientes_y_proveedores_eliminar>(nit).text;
  if (elegido == "" || elegido == nit) return false;
  if (contiene(elegido)) {
    messagebox("Restricción del sistema",
               "El NIT [" + elegido + "] se borrará cuando salve. Elija otro para los documentos.");
    return false;
  }
  if (!confirmar_repetidos(nit, elegido)) return false;
  if (!confirmar_traslado(nit, elegido)) return false;
  destino = elegido;
  return true;
}

void NitsBorrados::agregar(const Text& nit, const Text& destino) {
  // If this NIT was going to take over documents of other deleted NITs, `destino` now gets them, too.
  for (auto& [otro, suyo] : destinos_)
    if (suyo == nit) suyo = destino;
  destinos_[nit.text()] = destino;
  se_quedan_.erase(nit.text());
}

Fault NitsBorrados::bloquear(const std::vector<DocumentosDeUnNit>& renombrados) const {
  std::vector<Text> nits;
  std::vector<DocumentosDeUnNit> todos = renombrados;
  for (const auto& [nit, destino] : destinos_) {
    nits.push_back(nit);
    todos.push_back({nit});
  }
  if (Fault fallo = bloquear_sus_meses(todos)) return fallo;
  return bloquear_nits_por_borrar(nits);
}

// Moves the documents of a deleted NIT to the one that the user has chosen. Fails if another workstation has
// added documents since he was asked. Then the NIT returns to the list, and he must choose again.
//
// If a deletion is refused, the save tries it again, and the second try must be refused, too. The first may
// have moved the documents to a NIT that another workstation has deleted. The second would find no documents
// left and succeed, and the moved documents would keep a NIT that no longer exists.
Fault NitsBorrados::trasladar_sus_documentos(const Text& nit) {
  if (const auto uno = se_quedan_.find(nit.text()); uno != se_quedan_.end()) return uno->second;
  const Text destino = destinos_[nit.text()];
  Fault fallo;
  if (destino != "") fallo = trasladar_documentos(nit, destino);
  if (!fallo) fallo = revisar_que_no_queden_documentos(nit);
  if (fallo && !conexionbd.of_bd().fault()) {
    destinos_.erase(nit.text());
    se_quedan_[nit.text()] = fallo;
  }
  return fallo;
}
