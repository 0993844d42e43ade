// Every window of the program.
#pragma once

// Once, after the application object and before the first window opens: their common look, the functions that
// their definitions call, the box for database errors, and the table from which they are opened by class
// name.
void prepare_windows();
