// Dialogs for choosing files, sorting and exporting. In unattended runs a script answers them.
#pragma once

#include "runtime/datawindow/store.h"

class QFileDialog;

// Returns the full path of the chosen file, or "" if the user cancelled. `filter` consists of pairs
// "description,patterns", with ";" between patterns: "Archivos de Excel (*.xls),*.xls,Todos los archivos
// (*.*),*.*".
Text choose_file_to_open(const Text& title, const Text& filter, const Text& proposed = "");

// Who asks the user whether to overwrite an existing file. A caller also asks if the name differs only in
// letter case, so it gets the name of the existing file: "Copia.K2B" if the user has typed "copia.k2b".
enum class Overwriting { AskedHere, AskedByCaller };
// Returns the path under which to save a file, or "" if the user cancelled. Adds the extension of the chosen
// filter if the typed name lacks one: "Respaldo 24.12.2024" becomes "Respaldo 24.12.2024.K2B".
Text choose_file_to_save(const Text& title, const Text& proposed, const Text& filter,
                         Overwriting overwriting = Overwriting::AskedHere);
// Like choose_file_to_save(), but for a report, whose title is proposed as the name.
Text choose_report_file(const Text& title, const Text& report, const Text& filter);
// The title of a report without characters that file names can't contain.
Text report_file_name(const Text& report);

// Prevents a file dialog from moving, renaming and deleting files, which a shaky click or a wrong key could
// do. It is called for every file dialog, also for those that Qt opens.
void only_choose(QFileDialog& dialog);

// Lets the user choose the sort order. Returns false if he cancelled; otherwise the caller must call sort().
bool choose_sort(DataStore& rows);

// Asks for a file and its format (text, CSV, spreadsheet or XML), and writes the rows that the filter shows.
// Proposes the title of the report as the file's name. If the user cancels, nothing is written.
Fault save_as(DataStore& rows, const Text& report);
