// The layer's own dialogs: files, order and export. Each is answered by a script in unattended runs.
#pragma once

#include "runtime/datawindow/store.h"

class QFileDialog;

// The chosen file with its whole path, "" when the user cancelled. `filter` is made of pairs
// "description,patterns", the patterns parted by ";": "Archivos de Excel (*.xls),*.xls,Todos los archivos
// (*.*),*.*".
Text choose_file_to_open(const Text& title, const Text& filter, const Text& proposed = "");
// Asks before it gives the name of a file that exists, unless its caller does. A name without an extension
// gets that of the chosen filter, also "Respaldo 24.12.2024"; one that is typed with another filter's keeps
// it until the user chooses a filter.
enum class Overwriting { AskedHere, AskedByCaller };
Text choose_file_to_save(const Text& title, const Text& proposed, const Text& filter,
                         Overwriting overwriting = Overwriting::AskedHere);
// The same for a report, whose title is proposed as the name.
Text choose_report_file(const Text& title, const Text& report, const Text& filter);

// In every file dialog, also in those that Qt opens: a shaky click or a slip of the keyboard moves, renames
// and deletes nothing there.
void only_choose(QFileDialog& dialog);

// Lets the user choose the order; false when he cancelled. The caller sorts.
bool choose_sort(DataStore& rows);

// Asks for a file and its form (text, CSV, spreadsheet or XML) and writes the rows in view, if the user
// doesn't cancel. The title of the report is proposed as the file's name.
Fault save_as(DataStore& rows, const Text& report);
