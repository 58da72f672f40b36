#pragma once
// One icon on the map. The setters are called many times a second, and change the interface only when they must.

#include <optional>

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/map/targets/radar_target.h"

namespace engine {
class Box;
class Button;
class Image;
class Label;
}  // namespace engine

namespace map {

class RadarIconColorAnimation;

class RadarIconView : public engine::Component {
 public:
  static constexpr float kLookSize = 44;  // units

  engine::Ref<engine::Box> Rect;
  engine::Ref<engine::Image> Image;  // takes the icon's sprite
  engine::Ref<engine::Image>
      Tinted;  // takes its colour, and the taps: a badge behind the picture, or the picture
  // Made at kLookSize and scaled, as a sprite would be drawn anew for each size. Without it the icon is a disc.
  engine::Ref<engine::Node> Look;
  engine::Ref<engine::Button> Button;
  engine::Ref<engine::Node> DetailsRoot;
  engine::Ref<engine::Label> Title;

  engine::Event<IRadarTarget*> Clicked;

  void Bind(IRadarTarget& target);
  IRadarTarget* Target() const { return _target.Get(); }
  engine::Vec2 Size() const { return _size; }
  bool IsSelected() const { return _selected; }

  void SetColor(std::optional<engine::Color> color);
  void SetRaycastEnabled(bool enabled);
  void SetPosition(engine::Vec2 position);
  void SetRotation(float degrees);
  void SetSelected(bool selected) { _selected = selected; }
  void SetVisible(bool visible);
  void SetAnimationPlaying(bool playing);
  void SetScale(float scale);  // of the target's size
  void SetSize(engine::Vec2 size);
  void SetDetailsVisible(bool visible);
  // Where its name lies beside the other icons; none while no name is due.
  std::optional<engine::Rect> NameArea() const;
  engine::Rect Middle() const;        // which no other icon's name may cover
  void SetNameCovered(bool covered);  // something else lies there already
  void OnEnabled() override;

 private:
  void OnClick() { Clicked(Target()); }
  void ShowDetails();

  engine::Ref<IRadarTarget> _target;
  engine::Vec2 _size;
  std::optional<engine::Color> _colorOverride;
  bool _selected = false, _detailsVisible = false, _nameCovered = false;
  std::optional<bool> _animationPlaying, _raycastEnabled;
  engine::Ref<RadarIconColorAnimation> _animation;
};

}  // namespace map
