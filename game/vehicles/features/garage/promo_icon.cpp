/*
 * Builds the price tag template, a sheet whose picture is kept in a PromoIcon so that other code
 * can change it later.
 */
#include "game/vehicles/features/garage/promo_icon.h"

#include "engine/content/content.h"
#include "game/ui/world/camera_faced_sticker.h"

namespace vehicles {

static void BuildPriceTag(engine::Node& node) {
  auto& promo = node.AddComponent<PromoIcon>();
  ui::FacingSheet("Price tag", 120, 120, 0.01f)
      .With(engine::make::Icon("driving/price tag", 120).Center().Keep(promo.icon))
      .Build(node);
}
ENGINE_TEMPLATE("vehicles/promo_icon", BuildPriceTag);

}  // namespace vehicles
