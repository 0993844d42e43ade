// What the whole program shares on the screen: typeface, colours, language, and the keys that are held down.
#pragma once

// Once, after the application object and before the first window.
void prepare_application();
