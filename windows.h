// Prepares the settings and lists that all windows of the program need.
#pragma once

// Registers what all windows need, such as their classes, their menus and the message box for database
// errors. Call it once, after the application object exists and before the first window opens.
void prepare_windows();
