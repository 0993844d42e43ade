// Qt's own dialogs in Spanish.
#pragma once

void speak_spanish();
