// Includes all controls except the DataWindow.
#pragma once

#include "runtime/window/buttons.h"
#include "runtime/window/group.h"
#include "runtime/window/inputs.h"
#include "runtime/window/tabs.h"
#include "runtime/window/texts.h"
