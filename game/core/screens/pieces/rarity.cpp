/*
 * Turns a rarity into a colour of the look and paints plates with it, bright or asleep.
 */
#include "game/core/screens/pieces/rarity.h"

#include "engine/ui/graphic.h"
#include "engine/ui/style.h"
#include "game/state/inventory/items.h"

namespace core {

using engine::Color;

Rarity RarityOf(state::ItemRarity rarity) {
  // Whatever is neither Legendary nor Rare becomes Common, so Epic does not come from here.
  return rarity == state::ItemRarity::Legendary ? Rarity::Legendary
         : rarity == state::ItemRarity::Rare    ? Rarity::Rare
                                                : Rarity::Common;
}

Color ColorOf(Rarity rarity) {
  // In the order of Rarity, whose value is the index.
  constexpr const char* kNames[] = {"common", "rare", "epic", "legendary"};
  return engine::TheLook().ColorOf(kNames[int(rarity)]);
}

void Light(engine::Image& plate, Color color, float up) {
  plate.color = (color * 0.86f).WithAlpha(color.a);
  plate.hasGradient = true;
  plate.gradient = Color::Lerp(color, Color().WithAlpha(color.a), up);
}

// Keeps a fifth of the colour.
Color Asleep(Color color) { return Color::Lerp(color, Color::Hex(0x3A5E97), 0.8f); }

}  // namespace core
