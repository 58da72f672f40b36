#pragma once
// An island on the map: its guide always; while its adventure runs, the island and where he is led.

#include <string>

#include "engine/base/object.h"
#include "game/adventures/world/biome_root.h"
#include "game/map/targets/radar_place_data.h"
#include "game/map/targets/radar_target.h"

namespace adventures {

class AdventureHandler;

class AdventureMapTarget : public map::RadarTargetBehaviour {
 public:
  static AdventureMapTarget& Create(engine::Node& parent, const char* name,
                                    const map::RadarPlaceIconData& icon, bool visible);

  std::string Description;  // empty: the icon's
  const map::RadarPlaceIconData* Icon() const override { return _icon; }
  void SetIcon(const map::RadarPlaceIconData* icon) override { _icon = icon; }
  bool IsInteractable() const override { return true; }

 private:
  const map::RadarPlaceIconData* _icon = nullptr;
};

class AdventureMapDescription : public map::RadarPlaceDescriptionProvider {
 public:
  std::string GetDescription(const map::IRadarTarget* target) const override;
};

class AdventureMap : public engine::Tracked {
 public:
  AdventureMap(BiomeRoot& biome, AdventureHandler& handler) : _biome(biome), _handler(handler) {}
  void Starting();
  void UpdateFrame();

 private:
  void NameGuide();
  void OnGoalChanged(const std::string& goal);

  BiomeRoot& _biome;
  AdventureHandler& _handler;
  engine::Ref<AdventureMapTarget> _guide, _island, _target;
};

}  // namespace adventures
