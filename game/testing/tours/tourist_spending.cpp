// What the tourist does with what he has earned: he buys, claims, dresses, trades in and plays.

#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/testing/tours/sight.h"
#include "game/testing/tours/tourist.h"
#include "game/world/city/city.h"

namespace game::test::tours {
namespace {

using engine::Key;
using world::PlaceKind;

// How the names begin of those buttons that take him to a purchase, a gift or a change of clothes.
constexpr std::string_view kDeals[] = {"Buy",    "Upgrade", "Yes",    "Claim", "Take",     "Great", "Spin",
                                       "Equip",  "Next",    "Borrow", "Rent",  "Act",      "Spawn", "Play",
                                       "Vote",   "Act",     "Extend", "Item",  "Category", "Card:", "Feed",
                                       "Revive", "Super",   "Levels", "Tabs/", "Use",      "Go",    "Lead",
                                       "Skin",   "Pattern", "tokens", "Offer", "GetMore"};

}  // namespace

// Until it closes under his fingers or he has had enough.
void Tourist::Deal() {
  while (!HasControl()) {
    const bool isDeal = _hands.random.Chance(0.6f) && _hands.TapAny(kDeals);
    if (!isDeal && !_hands.TapAny()) _hands.Swipe();
    _hands.Wait(0.05f, 0.9f);
  }
}

// One of the big windows, by its key or by its button.
void Tourist::OpenAWindow() {
  static constexpr Key kKeys[] = {Key::F1, Key::F2, Key::F3, Key::F4, Key::F5, Key::F6, Key::F7, Key::F8};
  static constexpr const char* kButtons[] = {"Shop",      "ProfileLevel",  "StarterPass",  "Progression",
                                             "SkinCoins", "DiscountGifts", "DiscountShop", "Invasion",
                                             "Verity",    "SkinButton"};
  if (_hands.random.Chance(0.5f) || !_hands.Tap(_hands.Any(kButtons))) _hands.Strike(_hands.Any(kKeys));
  _hands.Wait(0.1f, 1);
  Deal();
}

// Whatever the place offers to one who stands before it.
bool Tourist::UseThingAt(Vec3 thing, float reach) {
  if (!GoTo(thing, reach)) return false;
  for (int tries = 0; tries < 6; ++tries) {
    AimAt(thing + Vec3::Up() * _hands.random.Range(0.3f, 1.6f), 0.7);
    for (const char* button : {"Use", "Interact", "OpenMenu"}) {
      if (!_hands.Tap(button)) continue;
      _hands.Wait(0.1f, 1.5f);
      return true;
    }
  }
  return false;
}

void Tourist::DressUp() {
  if (UseThingAt(_hands.Any(City().FindAll(PlaceKind::Wardrobe))->position, 2)) Deal();
}

void Tourist::DreamOfACar() {
  const world::Place& podium = *_hands.Any(City().FindAll(PlaceKind::DreamPodium));
  while (UseThingAt(podium.position, 3.2f)) Deal();
}

void Tourist::PlayArcade() {
  if (UseThingAt(_hands.Any(City().FindAll(PlaceKind::Arcade))->position, 1.5f)) Deal();
}

void Tourist::LookAtOffers() {
  static constexpr PlaceKind kStands[] = {PlaceKind::OfferPodium, PlaceKind::Constructor, PlaceKind::PetShop,
                                          PlaceKind::PumpkinStand, PlaceKind::ShopCounter};
  if (UseThingAt(_hands.Any(City().FindAll(_hands.Any(kStands)))->position, 3)) Deal();
}

}  // namespace game::test::tours
