// The program's own help: a page per topic, written in help/<topic>.md and built in. Topic 0 is the index.
#pragma once

void show_help(int topic);  // tells the user when there is no such page
