// Failed look-ups in the journal editor.
#pragma once

// Whether the last look-up has failed; then the user is told. An empty result of a failed look-up doesn't
// mean 0 or "not found", so the caller must refuse what the user has typed.
bool fallo_la_consulta();
