#pragma once
// A bubble that pops up, stays a moment and shrinks away; at once when he gets in or takes his phone.

#include "engine/anim/tween.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/story/tutorial/parts/tutorial_part.h"

namespace story {

struct TipData {
  std::string name;
  std::string icon;
  core::WordIDs title{};                                                                    // what to do
  core::WordIDs touch = core::kEmptyWord, keys = core::kEmptyWord, pad = core::kEmptyWord;  // and how
  Named<engine::Node> control;  // pulses for as long as the tip is switched on
  void Fields(engine::Archive& a);
};

class TutorialTip : public engine::Component {
 public:
  static constexpr float kScaleDuration = 0.3f, kStay = 2;  // seconds

  // On a canvas. It is switched off at first.
  static TutorialTip& Build(engine::Node& canvas, const TipData& data);

  explicit TutorialTip(engine::Node& view) : _view(view) {}
  void Show();

  void OnUpdate() override;

 private:
  static bool IsInTheWay();

  engine::Ref<engine::Node> _view;
  engine::Tween _tween;
};

}  // namespace story
