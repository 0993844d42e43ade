// Every window of the program.
#pragma once

// Once, after the application object and before the first window opens: the typeface, the box for database
// errors, and the table from which windows are opened by their class names.
void prepare_windows();
