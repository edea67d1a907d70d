/*
 * Copies text through SDL, which returns 0 on success.
 */
#include "Engine/Input/Clipboard.h"

#include <SDL.h>

bool Clipboard::Copy(const std::string& text) { return SDL_SetClipboardText(text.c_str()) == 0; }
