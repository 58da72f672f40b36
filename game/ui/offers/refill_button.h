#pragma once

#include <string>

#include "engine/ui/make.h"

namespace ui {

// The round button that takes the place of one whose supply has run out. It throbs and blinks while it shows.
// `note` hangs below it, and `action` presses it, with the cap `key`. Keep its engine::Button.
engine::make::Element RefillButton(std::string name, const std::string& icon, float size,
                                   engine::make::Element note, const std::string& action,
                                   const std::string& key);

}  // namespace ui
