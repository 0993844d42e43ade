// Global variables and constants: the signed-in user, the current company, and the fixed terms of the books.
#pragma once

#include <QHash>
#include <array>

#include "runtime/values/value.h"

class Window;

// ---- the signed-in user and his database
inline Text gs_usuario;
inline Text gs_perfil;              // connection profile in use
inline Text gs_dbvendor;            // the database vendor that the profile names
inline Text gs_sitio_remoto = "A";  // the database's site code

// ---- the current company; until one is chosen, all texts but the country are empty
inline Text gs_id_empresa;
inline Text gs_nombre_empresa;
inline Text gs_nombre_corto_empresa;  // the name of the company's currency, not of the company
inline Text gs_nombre_largo_empresa;
inline Text gs_nit_empresa;
inline Text gs_iso_pais = "GT";
inline Text gs_mascara_empresa;          // the mask of the company's account codes: "#-##-###"
inline Text gs_mascara_para_dddw;        // the account mask as a display format: "@-@@-@@@"
inline int gi_niveles_nomenclatura = 0;  // the number of levels in the company's chart of accounts

// ---- the month that the user last chose for a report, by company: the next report proposes it
inline QHash<QString, Text> gs_mes_pedido;
// ---- the month in which the user last entered a new document, by company. Read it with f_mes_ingresado(),
// which also remembers that of earlier sessions.
inline QHash<QString, QDate> gd_mes_ingresado;

// ---- the program
inline Window* gw_ventanaprincipal = nullptr;
inline Text gs_directorio_inicial;  // the folder in which the program was started
inline const Text gs_nombre_programa = "Zerozez Uvirurur";
inline const Text gs_version = "2.13.0119";
extern const Text gs_compilacion;  // when the program was built: "19/01/2013 21:54"
inline const Text gs_help_file = "vazizaza2.zor";
inline const Text gs_archivo_ini = "Ruzavozv2.ini";
inline const Text gs_winregkey_v2 = "HKEY_CURRENT_USER\\Software\\Velbrook\\Ruzavozv2";

// ---- rules of the books
inline constexpr int gi_anos_prescripcion = 4;
inline const Text gs_clasificacion_cuenta_utilidad = "0006";     // account type of the period's profit
inline const Text gs_clasificacion_cuentas_por_pagar = "0001";   // account type of what suppliers are owed
inline const Text gs_clasificacion_cuentas_por_cobrar = "0002";  // account type of what customers owe
inline const Text gs_cuenta_titulo_no_creada = "Cuenta título (pendiente de ser creada)";
inline const std::array<Text, 7> gs_formatosdecuentas{
    "##-####", "#-##-###", "##-##-###", "#-#-#-###", "#-##-##-###", "#-##-##-####", "#-##-##-##-###"};

// ---- colours: red + 256 × green + 65536 × blue
inline constexpr int gl_color_ventana_fondo = 12632256;
inline constexpr int gl_fondo = 16769505;  // background of forms and lists
inline constexpr int gl_color_detalle = gl_fondo;
inline constexpr int gl_color_master_documentos = gl_fondo;
inline constexpr int gl_color_detalle_documentos = gl_fondo;
inline constexpr int gl_color_dropdown = 14483420;
