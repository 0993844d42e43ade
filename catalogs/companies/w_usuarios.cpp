// The rules of users, their passwords and their access to companies.
#include "catalogs/companies/w_usuarios.h"

#include "app/contrasenas.h"
#include "common/ventanas.h"
#include "runtime/values/functions.h"

w_usuarios::w_usuarios() : w_base_1_entidad("Usuarios", "d_usuarios", Filas::DeTodos) {
  ii_help_topic_id = 39;
  wf_registrar_entidad("el usuario", "nombre", "id_usuario");
  wf_campo_protegido("id_usuario");
  f_pone_indicador_de_fila(dw_1, rgb(255, 255, 0));
  wf_agregar_lista({.dw = &dw_derechos, .filas = Filas::DeTodos, .de_la_fila = true, .fija = true});
  tab_1.resize_to(tab_1.place().width + 1920, tab_1.place().height);
}

// Places the users on the left, and beside them the companies that the user in the current row may open.
void w_usuarios::wf_acomodar_tamanos() {
  w_base_1_entidad::wf_acomodar_tamanos();
  const Place pagina = dw_1.place();
  dw_1.resize_to(il_ancho_de_usuarios, pagina.height);
  const int x = pagina.x + il_ancho_de_usuarios + 18;
  dw_derechos.set_place({x, pagina.y, pagina.x + pagina.width - x, pagina.height});
}

// ---- users

int w_usuarios::dw_1_itemchanged(int fila, Text campo, Text texto) {
  if (campo == "id_usuario") return cambiar_usuario(fila, ::lower(trim(texto)));
  if (campo == "dummy_pwd") return cambiar_password(fila, texto);
  return 0;
}

int w_usuarios::cambiar_usuario(int fila, const Text& texto) {
  if (texto == "administrador")
    return wf_mensaje_error(dw_1, "No puede definir un usuario 'administrador' porque " + gs_nombre_programa +
                                      " considera admin y administrador como equivalentes");
  dw_1.set(fila, "id_usuario", texto == "" ? null : texto);
  return 2;
}

// If the field is emptied, the stored password stays, because nobody can sign in without one.
int w_usuarios::cambiar_password(int fila, const Text& texto) {
  const bool esta_vacia = trim(texto) == "";
  const Text password = esta_vacia ? dw_1.original(fila, "password") : contrasena_para_guardar(texto);
  if (password.is_null() && !esta_vacia)
    return wf_mensaje_error(dw_1, "No hay memoria suficiente para guardar la contraseña.");
  dw_1.set(fila, "password", password);
  return 0;
}

void w_usuarios::dw_1_ue_eliminar() {
  if (!is_new(dw_1.status(dw_1.row())) && dw_1.get(dw_1.row(), "id_usuario") == "admin")
    messagebox("Alerta del sistema", "No puede borrar el usuario administrador");
  else
    w_base_1_entidad::dw_1_ue_eliminar();
}

// Empties the password fields after a save. They hide their text, so the next password would be added to the
// last one unnoticed.
int w_usuarios::dw_1_ue_salvar() {
  if (dw_1.accept() < 0) return -1;
  const Text sin_contrasena = wf_cambiados_sin_contrasena();
  if (w_base_1_entidad::dw_1_ue_salvar() < 0) return -1;
  for (int fila = 1; fila <= dw_1.row_count(); ++fila)
    if (dw_1.status(fila) != RowStatus::New) dw_1.set(fila, "dummy_pwd", "");
  dw_1.clear_flags();
  if (sin_contrasena != "")
    messagebox("Usuarios",
               "Quien no tiene contraseña todavía no puede entrar al programa:\r\n\r\n" + sin_contrasena);
  return 1;
}

// Asks before a stored password is replaced, because only "admin" can correct a mistake afterwards. "No"
// keeps the password, but saves the other changes. If that save fails, the next one doesn't ask again.
bool w_usuarios::wf_confirmar() {
  std::vector<int> filas;
  QStringList usuarios;
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    if (!wf_cambio(fila, "password") || coalesce(dw_1.get(fila, "dummy_pwd"), "") == "" ||
        coalesce(dw_1.original(fila, "password"), "") == "")
      continue;
    filas.push_back(fila);
    usuarios << dw_1.get(fila, "id_usuario").text();
  }
  if (filas.empty()) return true;
  const int respuesta = messagebox({.titulo = "Confirmación",
                                    .mensaje = "Con este cambio deja de servir la contraseña que tiene " +
                                               Text(usuarios.join(", ")) + ".\r\n\r\n¿Desea cambiarla?",
                                    .simbolo = icon::Question,
                                    .botones = button::SiNoCancelar,
                                    .predeterminado = 2,
                                    .es_previsible = false});
  if (respuesta == 3) return false;
  for (const int fila : filas) {
    dw_1.set(fila, "dummy_pwd", "");
    if (respuesta == 2) dw_1.set(fila, "password", dw_1.original(fila, "password"));
  }
  return true;
}

Text w_usuarios::wf_cambiados_sin_contrasena() const {
  QStringList usuarios;
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    const RowStatus estado = dw_1.status(fila);
    if ((estado == RowStatus::NewModified || estado == RowStatus::StoredModified) &&
        coalesce(dw_1.get(fila, "password"), "") == "")
      usuarios << dw_1.get(fila, "id_usuario").text();
  }
  return usuarios.join(", ");
}

// ---- the companies that they may open

// "admin" may open every company, so there is nothing to choose.
int w_usuarios::dw_derechos_ue_recuperar() {
  const Text usuario = dw_1.get(dw_1.row(), "id_usuario");
  if (usuario == "admin" || dw_1.row() == 0) {
    dw_derechos.reset();
    return 0;
  }
  return dw_derechos.retrieve(usuario);
}

Fault w_usuarios::wf_antes_de_salvar() {
  const int fila = dw_1.row();
  // If companies were ticked beside an empty new row, this row is saved, too, so that a message says which of
  // its fields are missing.
  if (dw_derechos.modified_count() > 0 && dw_1.status(fila) == RowStatus::New)
    dw_1.set_status(fila, RowStatus::NewModified);
  wf_completar_llaves(dw_derechos, "idf_usuario", dw_1.get(fila, "id_usuario"));
  return {};
}

Text w_usuarios::wf_siguiente_paso() {
  const Text paso = w_base_1_entidad::wf_siguiente_paso();
  return paso != "" || dw_1.get(dw_1.row(), "id_usuario") == "admin"
             ? paso
             : "Un acceso que se da o se quita vale cuando el usuario cambia de empresa o entra otra vez";
}
