#pragma once
// What is shown on the map. A feature puts a component on its object, and the map finds it:
//
//   auto& dot = node.AddComponent<map::RadarTargetEntity>("map/icons/client");
//   dot.SetAnimationPlaying(true);
//   dot.SetVisible(false);
//
// Setters only store; the map looks again five times a second, at sticky icons in every frame.

#include <optional>
#include <string>

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace map {

class RadarPlaceIconData;

// Whoever implements it is also an engine::Tracked.
class IRadarTarget {
 public:
  virtual ~IRadarTarget() = default;
  virtual const RadarPlaceIconData* Icon() const = 0;  // without one it is never shown
  virtual engine::Vec3 Position() const = 0;
  virtual engine::Quat Rotation() const = 0;
  virtual float Size() const = 0;  // by the icon's size mode
  virtual bool IsAvailable() const = 0;
  virtual bool IsInteractable() const = 0;  // takes taps on the full map
};

// On the map while it is active, if it had its icon when it was switched on.
class RadarTargetBehaviour : public engine::Component, public IRadarTarget {
 public:
  engine::Vec3 Position() const override;
  engine::Quat Rotation() const override;
  float Size() const override;
  bool IsAvailable() const override { return IsActive(); }
  virtual void SetIcon(const RadarPlaceIconData* icon) = 0;

  void SetVisible(bool visible) { SetEnabled(visible); }
  void SetSize(float size) { _state.Size = std::max(size, 0.0f); }  // 0: the icon's own
  void SetAnimationPlaying(bool playing) { _state.AnimationPlaying = playing; }
  void SetColor(std::optional<engine::Color> color) { _state.Color = color; }  // none: the icon's own
  void SetRenderOrder(int order, bool behindRoute) {
    _state.RenderOrder = order, _state.BehindRoute = behindRoute;
  }

  bool IsAnimationPlaying() const { return _state.AnimationPlaying; }
  std::optional<engine::Color> ColorOverride() const { return _state.Color; }
  int RenderOrder() const { return _state.RenderOrder; }
  bool IsBehindRoute() const { return _state.BehindRoute; }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct RuntimeState {
    float Size = 0;
    bool AnimationPlaying = false;
    std::optional<engine::Color> Color;
    int RenderOrder = 0;
    bool BehindRoute = false;
  } _state;
};

// A place that stays.
class RadarPlace : public RadarTargetBehaviour {
 public:
  explicit RadarPlace(const RadarPlaceIconData* icon) : _icon(icon) {}
  const RadarPlaceIconData* Icon() const override { return _icon; }
  void SetIcon(const RadarPlaceIconData* icon) override { _icon = icon; }
  bool IsInteractable() const override;
  std::string Title() const;

 private:
  const RadarPlaceIconData* _icon;
};

// Somebody or something that comes and goes.
class RadarTargetEntity : public RadarTargetBehaviour {
 public:
  explicit RadarTargetEntity(const RadarPlaceIconData* icon = nullptr, bool interactable = false)
      : _isInteractable(interactable), _icon(icon) {}
  explicit RadarTargetEntity(const std::string& iconKey, bool interactable = false);
  // Counts from the next time that it is switched on.
  void Configure(const RadarPlaceIconData* icon, bool interactable) {
    _icon = icon, _isInteractable = interactable;
  }
  const RadarPlaceIconData* Icon() const override { return _icon; }
  void SetIcon(const RadarPlaceIconData* icon) override { _icon = icon; }
  bool IsInteractable() const override { return _isInteractable; }

 private:
  bool _isInteractable;
  const RadarPlaceIconData* _icon;
};

// For the icons on another component's node, where it has any.
struct RadarTargetEntityExtensions {
  static void SetRadarVisible(const engine::Component& component, bool visible);
  static void SetRadarSize(const engine::Component& component, float size);
};

}  // namespace map
