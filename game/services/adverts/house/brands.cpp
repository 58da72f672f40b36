#include "game/services/adverts/house/brands.h"

#include "engine/audio/clip.h"
#include "engine/data/archive.h"
#include "engine/ui/pictures/sprite.h"

ENGINE_ASSET(services::HouseBrands);

namespace services {

void Actor::Fields(engine::Archive& a) {
  a("picture", picture)("eyes", eyes)("eye", eye)("legs", legs)("size", size)("tint", tint);
}
void Brand::Fields(engine::Archive& a) {
  a("key", key)("name", name)("bits", bits)("dark", dark)("light", light)("gag", gag)("actors", actors)(
      "question", question)("answer", answer)("jingle", jingle);
}
void Prize::Fields(engine::Archive& a) { a("placement", placement)("picture", picture); }
void HouseBrands::Fields(engine::Archive& a) {
  a("brands", brands)("prizes", prizes)("stripSeconds", stripSeconds);
}

const std::string& HouseBrands::PictureFor(const std::string& placement) const {
  static const std::string gift = "gift";
  for (const Prize& prize : prizes) {
    if (placement.starts_with(prize.placement)) return prize.picture;
  }
  return gift;
}

void HouseBrands::Check(const std::function<void(std::string)>& report) const {
  if (brands.size() < 2) report("there must be two brands at least, as none comes twice in a row");
  for (const Brand& brand : brands) {
    if (brand.actors.empty()) report(brand.key + " has no actors");
    for (const Actor& actor : brand.actors) {
      if (!engine::FindSprite(actor.picture)) report("actors: there is no picture \"" + actor.picture + "\"");
    }
  }
  for (const Prize& prize : prizes) {
    if (!engine::FindSprite(prize.picture)) report("prizes: there is no picture \"" + prize.picture + "\"");
  }
}

}  // namespace services
