#include "game/world/things/things_data.h"

#include <algorithm>

#include "game/core/text/word_ids.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(world::CityThings);

namespace world {

using engine::Archive;

void Spot::Fields(Archive& a) { a("place", place)("building", building)("offset", offset)("turn", turn); }
void ThingData::Fields(Archive& a) {
  a("name", name)("spot", spot);
  if (name.empty()) name = spot.place;
}
void GiftData::Fields(Archive& a) {
  ThingData::Fields(a);
  a("gift", gift)("look", look)("color", color);
}
void MissionPickupData::Fields(Archive& a) {
  ThingData::Fields(a);
  a("item", item)("reward", reward)("rewardAmount", rewardAmount, engine::AtLeast(0));
}
void TouchPickupData::Fields(Archive& a) {
  ThingData::Fields(a);
  a("weapon", weapon)("ammo", ammo);
}
void WeaponData::Fields(Archive& a) {
  ThingData::Fields(a);
  a("weapon", weapon)("ammo", ammo)("isFree", isFree)("switches", switches);
}
void DoorData::Fields(Archive& a) {
  ThingData::Fields(a);
  a("keys", keys)("needsAllKeys", needsAllKeys)("refusal", refusal);
}
void ShuttleData::Fields(Archive& a) {
  ThingData::Fields(a);
  a("travel", travel)("duration", duration)("buttons", buttons);
}
void CounterRowData::Offer::Fields(Archive& a) { a("item", item)("extra", extra, engine::MayBeMissing); }
void CounterRowData::Fields(Archive& a) {
  ThingData::Fields(a);
  a("offers", offers)("spacing", spacing);
}
void HomeData::Fields(Archive& a) { a("building", building)("offer", offer, engine::MayBeMissing); }
void FurnitureData::Fields(Archive& a) { a("kind", kind)("at", at)("turn", turn); }
void RadioData::Fields(Archive& a) {
  ThingData::Fields(a);
  a("playlist", playlist)("hasSwitch", hasSwitch);
}
void LampData::Fields(Archive& a) {
  ThingData::Fields(a);
  a("switchSpot", switchSpot);
}
void BallotBoxData::Fields(Archive& a) {
  ThingData::Fields(a);
  a("isZombies", isZombies);
}

void CityThings::Fields(Archive& a) {
  a("chests", chests)("giftTriggers", giftTriggers)("missionPickups", missionPickups)("touchPickups",
                                                                                      touchPickups);
  a("rentStands", rentStands)("displayStands", displayStands)("weapons", weapons);
  a("doors", doors)("gates", gates)("lifts", lifts)("counterRows", counterRows);
  a("homes", homes)("furniture", furniture)("radios", radios)("lamps", lamps)("nightLamps", nightLamps);
  a("healingBoxes", healingBoxes)("drinksMachines", drinksMachines)("scanners", scanners)("bells", bells);
  a("ballotBoxes", ballotBoxes);
}

void CityThings::Check(const std::function<void(std::string)>& report) const {
  auto need = [&](bool isMet, const ThingData& thing, const char* what) {
    if (!isMet) report("\"" + thing.name + "\": " + what);
  };
  for (auto* gifts : {&chests, &giftTriggers}) {
    for (const GiftData& thing : *gifts) {
      const shop::GiftPickupItem* pickup = thing.gift;
      bool isMarked = pickup && pickup->item && pickup->gift &&
                      std::ranges::count(pickup->gift->items, pickup->item, &shop::DayContent::item) > 0;
      need(isMarked, thing, "its gift must hold its marker item");
    }
  }
  for (const MissionPickupData& thing : missionPickups) need(thing.item, thing, "item is missing");
  for (const TouchPickupData& thing : touchPickups) need(thing.weapon, thing, "weapon is missing");
  for (auto* stands : {&rentStands, &displayStands, &weapons}) {
    for (const WeaponData& thing : *stands) need(thing.weapon, thing, "weapon is missing");
  }
  for (const HomeData& home : homes) {
    if (home.offer && home.offer->price < 1)
      report("\"" + home.building + "\": a home for sale needs a price");
  }
  for (const CounterRowData& row : counterRows) {
    for (const CounterRowData::Offer& offer : row.offers)
      need(offer.item && offer.item->price > 0, row, "a counter sells only what has a price in money");
  }
}

}  // namespace world
