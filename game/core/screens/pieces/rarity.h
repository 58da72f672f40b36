#pragma once
// How precious a thing is, in colours: one table for all screens. They stand in content/ui/look.json.

#include "engine/math/vec.h"

namespace engine {
class Image;
}
namespace state {
enum class ItemRarity : int;
}

namespace core {

enum class Rarity { Common, Rare, Epic, Legendary };
Rarity RarityOf(state::ItemRarity rarity);
engine::Color ColorOf(Rarity rarity);

// A plate that is lighter towards its top, as if lit from above.
void Light(engine::Image& plate, engine::Color color, float up = 0.35f);
// The plate of what is not his yet: dark glass with a breath of its colour.
engine::Color Asleep(engine::Color color);

}  // namespace core
