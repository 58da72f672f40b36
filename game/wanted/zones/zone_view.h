#pragma once
// A guarded zone as it stands in the scene: where it is, its alarm, and what lies in it.

#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/npc/spawning/groups/static_spawner.h"
#include "game/wanted/zones/zone_step.h"

namespace engine {
class AudioSource;
}

namespace wanted {

// One box of a zone, in its node's space.
class ZoneArea : public engine::Component {
 public:
  engine::Vec3 center, size{1, 1, 1};

  bool Contains(engine::Vec3 point) const;
  float GetFlatDistance(engine::Vec3 point) const;  // 0 at any height over it

 private:
  engine::Vec3 ClosestTo(engine::Vec3 local) const;
};

class ZoneView : public engine::Component {
 public:
  std::vector<engine::Ref<ZoneArea>> areas;
  std::vector<engine::Ref<engine::AudioSource>> alarms;
  std::vector<engine::Ref<engine::Node>> alarmVisuals;
  ZoneType Type = ZoneType::Unknown;
  state::ItemObject* Item = nullptr;  // who has it owns the zone
  npc::StaticSpawnerBindings MapVehicles;
  engine::Ref<engine::Node> MapDefensiveWeapons;                 // the turrets lie below it
  engine::Ref<engine::Node> SoldierPoints, TowerSoldierPoints;   // their children are the posts
  std::vector<engine::Ref<engine::Node>> untilOwned, onceOwned;  // are there only so long, or from then on

  engine::Event<> OnPlayerEntered, OnPlayerExited, OnUnLocked;

  void UpdateFrame(engine::Vec3 playerPosition);
  bool IsInside(engine::Vec3 point) const;      // of an area that is switched on
  float GetDistance(engine::Vec3 point) const;  // over the ground, to any area
  void SetAlarm(bool on);
  void ShowOwned(bool isOwned);
  void InvokeUnLocked() { OnUnLocked(); }

 private:
  bool _isPlayerInside = false;
};

// All zones lie below it. It knows where the map's marker goes for each.
class ZonesGpsMap : public engine::Component {
 public:
  struct ZoneData {
    state::ItemObject* zoneObject;
    engine::Ref<engine::Node> destination;
  };
  std::vector<ZoneData> PositionsMap;
};

struct ZonesBindings {
  engine::Ref<ZonesGpsMap> Map;
};

}  // namespace wanted
