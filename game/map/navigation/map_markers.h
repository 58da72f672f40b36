#pragma once
// What marks one target on the map: nothing, an icon, or a circle that is also seen in the world.

#include <memory>

#include "game/map/targets/radar_target.h"
#include "game/scene/objects/pool_handler.h"

namespace map {

class IMapTarget {
 public:
  virtual ~IMapTarget() = default;
  virtual void SetPosition(engine::Vec3 position) = 0;
  void SetPosition(const engine::Node& node) { SetPosition(node.Position()); }  // once: it does not follow
  virtual void Hide() = 0;
  virtual void Show() = 0;
  virtual void Release() = 0;
};

class HiddenTarget : public IMapTarget {
 public:
  void SetPosition(engine::Vec3) override {}
  void Hide() override {}
  void Show() override {}
  void Release() override {}
};

// An icon from a pool, or one that a feature lends.
struct MarkerIcon {
  engine::Ref<RadarTargetBehaviour> icon;
  engine::Ref<scene::PooledObject> pooled;
  void SetShown(bool shown) const;
  void Release() const;
};

class MissionTargetMarker : public IMapTarget {
 public:
  explicit MissionTargetMarker(MarkerIcon target) : _target(target) {}
  void SetPosition(engine::Vec3 position) override;
  void Hide() override { _target.SetShown(false); }
  void Show() override { _target.SetShown(true); }
  void Release() override { _target.Release(); }

 private:
  MarkerIcon _target;
};

// The root of what stands in the world for a search zone, made with a radius of 1.
class WorldZone : public engine::Component {};

class SearchingZone : public IMapTarget {
 public:
  static constexpr float kHeight = 0.185f;  // metres: just above the pavement, wherever its target is

  SearchingZone(scene::PooledObject& worldZone, MarkerIcon uiZone) : _worldZone(worldZone), _uiZone(uiZone) {}
  void SetPosition(engine::Vec3 position) override;
  void Resize(float radius);
  void SetRadarState(bool visible) { _uiZone.SetShown(visible); }
  void Hide() override;
  void Show() override;
  void Release() override;

 private:
  engine::Ref<scene::PooledObject> _worldZone;
  MarkerIcon _uiZone;
};

}  // namespace map
