/*
 * Puts together a round icon button with a plus badge, a key cap and a note, and gives it two
 * animations: the badge pulses and the icon flashes.
 */
#include "game/ui/offers/refill_button.h"

#include "engine/engine.h"
#include "game/core/screens/new_to_fingers.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/ui/animation/shows.h"

namespace ui {

namespace make = engine::make;
using engine::Place;

make::Element RefillButton(std::string name, const std::string& icon, float size, make::Element note,
                           const std::string& action, const std::string& key) {
  // A thumb has just reloaded or burned nitro there, and may still mean that.
  constexpr float kSurprise = 1;  // seconds
  // The badge is two fifths of the button: 51.2 units at a size of 128.
  auto plus =
      core::pieces::Badge("plus", "confirm", size * 0.4f).Named("Plus").At(Place::RightBottom, -4, -4);
  return core::WithKeyCap(make::IconButton(std::move(name), icon, "primary"), key, Place::Top)
      .Component<core::PressedByKey>(action)
      .Component<core::NewToFingers>(kSurprise)
      .Size(size, size)
      .With(plus, note.At(Place::Bottom, 0, -20))
      .Do([size](engine::Node& node) {
        // Half the size as radius turns the square picture into a circle, 64 for a button of 128.
        node.Require<engine::Image>().radius = size / 2;
        engine::Node& badge = *node.Find("Plus");
        auto& symbol = node.Find("Icon")->Require<engine::Image>();
        badge.AddComponent<AniAutoPlayer>(shows::Pulse(badge, 1.25f));
        symbol.GetNode().AddComponent<AniAutoPlayer>(
            shows::Flash(symbol, engine::TheLook().ColorOf("danger")));
      });
}

}  // namespace ui
