/*
 * Reads the settings of the hands and of each held item, and checks that every item can be built
 * and can attack. Fields names the values for the archive, while Check goes through the entries
 * and reports at most one problem for each. ProblemOf uses the item's pointer, so Check calls it
 * only after ruling out an entry without one.
 */
#include "game/weapons/view/held_item_data.h"

#include <algorithm>

#include "engine/anim/motion.h"
#include "engine/content/content.h"
#include "game/state/inventory/items.h"
#include "game/weapons/model/weapon_models.h"

ENGINE_ASSET(weapons::HandsData);

namespace weapons {
namespace {

// Empty when it can be built and used.
std::string ProblemOf(const HeldItemData& data) {
  if (!HasWeaponModel(data.model)) return "there is no model \"" + data.model + "\"";
  const engine::Motion* attack = data.motions ? data.motions->Find("Fire") : nullptr;
  if (!attack) return "it has no motion \"Fire\"";
  bool throws = data.kind != HeldKind::Melee && data.kind != HeldKind::Gun;
  if (throws && !data.projectile) return "it has no projectile";
  // A gun that does not fire by event needs no mark. The other kinds, and melee always, wait for
  // "OnAttackHit" in the motion.
  if (data.kind != HeldKind::Melee && !data.item->fireByEvent) return {};
  auto hit = std::ranges::find(attack->marks, "OnAttackHit", &engine::MotionMark::name);
  // The mark must come strictly earlier than the next attack: with 0.5 s between shots, a mark at
  // 0.4 passes and one at 0.5 does not.
  bool hitsInTime = hit != attack->marks.end() && hit->time < data.item->timeBetweenShots;
  return hitsInTime ? "" : "\"Fire\" needs the mark \"OnAttackHit\" before the next attack may start";
}

}  // namespace

void HeldItemData::Fields(engine::Archive& a) {
  a("item", item)("kind", kind)("model", model)("motions", motions)("position", position)("rotation",
                                                                                          rotation);
  // Missing is accepted while reading, because only some kinds need a projectile; ProblemOf
  // insists on it for those that throw.
  a("projectile", projectile, engine::MayBeMissing)("muzzleFlash", muzzleFlash, engine::MayBeMissing)(
      "aimFieldOfView", aimFieldOfView);
  a("aimSensitivityMultiplier", aimSensitivityMultiplier)("aimDistance", aimDistance);
}

void HandsData::Fields(engine::Archive& a) {
  a("items", items)("itemSwitchAnimation", itemSwitchAnimation)("switchThreshhold", switchThreshhold);
  a("narrowestView", narrowestView)("rightElbow", rightElbow)("leftElbow", leftElbow)("sway", sway);
  a("headbob", headbob)("detonator", detonator);
}

void HandsData::Check(const std::function<void(std::string)>& report) const {
  for (const HeldItemData& data : items) {
    if (!data.item) {
      // Reported for each entry concerned, so an item listed twice yields two reports.
      report("an entry of \"items\" names no item");
    } else if (std::ranges::count(items, data.item, &HeldItemData::item) > 1) {
      report(data.item->Key() + " is there twice");
    } else if (std::string problem = ProblemOf(data); !problem.empty()) {
      report(data.item->Key() + ": " + problem);
    }
  }
}

}  // namespace weapons
