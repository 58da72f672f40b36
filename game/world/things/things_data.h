#pragma once
// What a designer writes about the things to use, in content/things/*.json. As with the city, all `CityThings` assets
// count together. Save and garage icons, job boards and the like need no line here: each place of their kind has one.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"
#include "game/world/city/city_data.h"

namespace shop {
class GiftPickupItem;
}

namespace world {

// Where a thing stands: seen from a place, from the middle of a named building's ground (z is its front), or, with
// neither, in the world with y above the ground. A thing's front is its z.
struct Spot {
  std::string place{}, building{};
  Vec3 offset{};   // metres
  float turn = 0;  // degrees
  void Fields(engine::Archive& a);
};

// The field "spot" and a name, by which nodes and other things are found; left out, it is that of the place.
struct ThingData {
  std::string name;
  Spot spot;
  void Fields(engine::Archive& a);
};

// Its gift must hold its marker item, or it fills again.
struct GiftData : ThingData {
  shop::GiftPickupItem* gift = nullptr;
  std::string look = "Present";  // of one that is taken by touch: a kind of prop
  Color color = Color::Hex(0xE4572E);
  void Fields(engine::Archive& a);
};

struct MissionPickupData : ThingData {
  state::ItemObject* item = nullptr;
  state::ItemObject* reward = nullptr;
  int rewardAmount = 0;
  void Fields(engine::Archive& a);
};

struct TouchPickupData : ThingData {
  shop::GiftPickupItem *weapon = nullptr, *ammo = nullptr;
  void Fields(engine::Archive& a);
};

struct WeaponData : ThingData {
  state::WeaponObject* weapon = nullptr;
  int ammo = 0;
  bool isFree = false;         // of one that is lent: without an advert
  std::vector<Spot> switches;  // of one to keep: it is locked while its switch is off
  void Fields(engine::Archive& a);
};

struct DoorData : ThingData {  // its spot is the hinge
  std::vector<state::ItemObject*> keys;
  bool needsAllKeys = false;
  core::WordIDs refusal = core::kEmptyWord;
  void Fields(engine::Archive& a);
};

struct ShuttleData : ThingData {
  Vec3 travel;            // metres, in its own axes
  float duration = 1.5f;  // seconds
  std::vector<Spot> buttons;
  void Fields(engine::Archive& a);
};

struct CounterRowData : ThingData {  // its spot is the first counter; the others follow to the buyer's right
  struct Offer {
    state::PurchasableObject *item = nullptr, *extra = nullptr;
    void Fields(engine::Archive& a);
  };
  std::vector<Offer> offers;
  float spacing = 0.95f;  // metres
  void Fields(engine::Archive& a);
};

// A house with a room to walk into. Its places begin with its name: "_sale", "_save" and "_garage_door", and its
// cameras have that name as their `what`.
struct HomeData {
  std::string building;
  state::PurchasableObject* offer = nullptr;  // none: it is the player's from the start
  void Fields(engine::Archive& a);
};

struct FurnitureData {
  std::string kind;
  Vec2 at;         // metres from the middle of the room
  float turn = 0;  // degrees
  void Fields(engine::Archive& a);
};

struct RadioData : ThingData {
  engine::ContentReference<core::SoundsCatalog> playlist;
  bool hasSwitch = false;  // else it plays for whoever comes near
  void Fields(engine::Archive& a);
};

struct LampData : ThingData {
  Spot switchSpot;
  void Fields(engine::Archive& a);
};

struct BallotBoxData : ThingData {
  bool isZombies = false;  // it asks about them; else about the present wish of the city
  void Fields(engine::Archive& a);
};

class CityThings : public engine::Asset {
 public:
  std::vector<GiftData> chests, giftTriggers;
  std::vector<MissionPickupData> missionPickups;
  std::vector<TouchPickupData> touchPickups;
  std::vector<WeaponData> rentStands, displayStands, weapons;
  std::vector<DoorData> doors;
  std::vector<ShuttleData> gates, lifts;
  std::vector<CounterRowData> counterRows;
  std::vector<HomeData> homes;
  std::vector<FurnitureData> furniture;  // of each of those homes
  std::vector<ThingData> healingBoxes, drinksMachines, scanners, bells, nightLamps;
  std::vector<RadioData> radios;
  std::vector<LampData> lamps;
  std::vector<BallotBoxData> ballotBoxes;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace world
