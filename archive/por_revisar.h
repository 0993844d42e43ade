// What the user has to correct himself in books that older versions have left wrong.
#pragma once

#include "runtime/values/value.h"

// A message to show after books have been restored or imported, or "" if everything is right. It names two
// faults, which no report shows:
// - entries that don't balance, or have lines on another company's accounts
// - closed months whose stored balances aren't those of the month before plus their own entries
// An empty id checks all companies.
Text por_revisar(const Text& id_empresa);
