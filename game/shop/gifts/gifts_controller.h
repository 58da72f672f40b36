#pragma once

#include <functional>
#include <string>

#include "engine/base/event.h"
#include "game/core/base/forward.h"

namespace npc {
class PedestriansHandler;
}

namespace shop {

class GiftDayItem;
class GiftPickupItem;

// Gives what the player finds in the city, saves it and tells him. Not built yet: the daily gifts, so their window
// never opens; skins, skin coins and the bonus for an advert.
class GiftsController : public engine::Tracked {
 public:
  struct Links {
    GiftsProvider& gifts;
    state::SaveMachine& save;
    state::EventMachine& events;
    services::AdvertsProvider& adverts;
    npc::PedestriansHandler* pedestrians;  // null where nobody walks
  };
  explicit GiftsController(Links links) : _links(links) {}

  engine::Event<const GiftDayItem&> OnLootPickedEvent, OnWorldLootBoxPickedEvent;
  engine::Event<> OnFunGunsChestTakenEvent;

  void Pickup(const GiftPickupItem& pickup);
  void PickupSilent(const GiftPickupItem& pickup);  // for one that shows its contents itself
  void ShowFunGunsChestCloseInterstitial() { ShowInterstitial("chest_fun_guns"); }
  void ReportFunGunsChestTaken() { OnFunGunsChestTakenEvent(); }

  void AutoShow(std::function<void()> onClosed) { onClosed(); }
  std::function<bool()> CanShow;  // others may keep it closed
  bool IsScreenOpen() const { return false; }

 private:
  void ShowInterstitial(const std::string& placement);

  Links _links;
};

}  // namespace shop
