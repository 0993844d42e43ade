// Look-ups of the journal editor.
#pragma once

// What the last one couldn't read is neither 0 nor missing: the user is told, and his entry isn't taken.
bool fallo_la_consulta();
