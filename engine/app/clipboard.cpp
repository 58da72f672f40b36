/*
 * Keeps the last copied text in a static string and hands it to the system too when a window is
 * visible.
 */
#include "engine/app/clipboard.h"

#include <SDL2/SDL_clipboard.h>

#include "engine/app/window.h"
#include "engine/engine.h"

namespace engine {

static std::string& Last() {
  static std::string last;
  return last;
}

void CopyToClipboard(const std::string& text) {
  Last() = text;
  if (TheWindow().IsVisible()) SDL_SetClipboardText(text.c_str());
}
const std::string& Clipboard() { return Last(); }

}  // namespace engine
