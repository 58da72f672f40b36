#pragma once

#include <string>

namespace engine {

// Ready to be pasted elsewhere. Without a visible window nothing leaves the game, but Clipboard has it.
void CopyToClipboard(const std::string& text);
const std::string& Clipboard();  // what was copied last

}  // namespace engine
