// Prepares the settings and lists that all windows of the program need.
#pragma once

// Sets the windows' common look, the functions that their definitions call, the message box for database
// errors, the menus, and the list from which windows are opened by class name. Call it once, after the
// application object exists and before the first window opens.
void prepare_windows();
