// The program's own help. Each topic has a page, help/<topic>.md, which is built into the program. Topic 0 is
// the index.
#pragma once

void show_help(int topic);  // tells the user if there is no such page
