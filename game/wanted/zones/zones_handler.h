#pragma once
// The Fort and the Airport. Until the player buys one, its guards and turrets keep him out, its weapons are locked,
// and a jet hunts whoever drives off in one of its vehicles.

#include <map>
#include <memory>
#include <vector>

#include "game/scene/objects/updatable.h"
#include "game/wanted/zones/zone_model.h"

namespace map {
class MiniMapModule;
}
namespace npc {
class CarUnit;
}
namespace scene {
class GamePlayHandler;
}

namespace wanted {

class ZoneJetChase;

class ZonesHandler : public engine::Tracked, public scene::IUpdatable {
 public:
  struct Links {
    scene::GamePlayHandler& game;
    ZoneWorld world;
    npc::UnitManager<npc::CarUnit>& cars;
    state::EventMachine& events;
    map::MiniMapModule& map;
    core::TimeScaleProvider& timeScale;
  };

  ZonesHandler(const ZonesBindings& bindings, const ZonesSettings& settings);
  ~ZonesHandler() override;
  void Init(Links links);
  void AddListeners();
  void RemoveListeners();
  void UpdateFrame() override;

  engine::Event<const ZoneStepData&> OnStepEvent;  // of both zones and of the jet, as they happen

  bool IsVehicleLocked(const core::UnitSettings* vehicle) const;
  const ZoneModel* Find(ZoneType type) const;
  const ZoneJetChase& JetChase() const { return *_jetChase; }

 private:
  struct LockedItem {
    std::function<void()> unlock;  // empty for what only wears the marker
    engine::Ref<engine::Node> marker;
  };

  void LockZoneItems();
  bool TryClaim(engine::Node& item, engine::Vec3 markerPosition, std::function<void()> unlock);
  void UnlockZoneItems(ZoneModel& zone);
  void Relay(const ZoneStepData& step) { OnStepEvent(step); }
  void OnShopNavigation(state::ItemObject* item);

  const engine::Ref<ZonesGpsMap> _gpsMap;
  const ZonesSettings& _settings;
  std::unique_ptr<Links> _links;
  std::vector<std::unique_ptr<ZoneModel>> _zoneModels;  // in the order of ZoneType
  std::unique_ptr<ZoneJetChase> _jetChase;
  std::map<const ZoneModel*, std::vector<LockedItem>> _lockedItems;
};

}  // namespace wanted
