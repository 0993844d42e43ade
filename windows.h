// Every window of the program.
#pragma once

// Prepares the windows' common look, the functions that their definitions call, the box for database errors,
// and the table from which they are opened by class name. Call it once, after the application object exists
// and before the first window opens.
void prepare_windows();
