#include "game/story/tutorial/stage/tutorial_tip.h"

#include <algorithm>
#include <utility>

#include "engine/engine.h"
#include "engine/ui/graphic.h"
#include "engine/ui/joystick.h"
#include "game/core/screens/device_word.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/text/localised_text.h"
#include "game/minigames/mini_game_machine.h"
#include "game/player/hud/ui_manager.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/animation/shows.h"
#include "game/ui/menus/abstract_interaction_menu_ui.h"
#include "game/ui/phone/smartphone_module.h"

namespace story {
namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Node;
using engine::Ref;
namespace {

// Lays a pulsing rim round a control of the display.
class ControlPulse : public engine::Component {
 public:
  explicit ControlPulse(Named<Node> control) : _control(std::move(control)) {}

  void OnEnabled() override {
    Node* control = _control.From(*this);
    if (!control) return;
    // A stick is smaller than the place where the thumb may land.
    if (auto* stick = control->GetComponent<engine::Joystick>()) control = &stick->base->GetNode();
    _rim = make::Picture("Pulse", 0, 0).Fill({-10, -10}).Build(*control);
    _rim->SetSiblingIndex(0);  // under the name of its key
    auto& image = _rim->Require<engine::Image>();
    image.color = {1, 0.77f, 0.19f, 0.15f};
    image.borderColor = engine::Color::Hex(0xFFC531);
    image.border = 8;
    engine::Vec2 size = control->Require<engine::Box>().ActualSize();
    image.radius = size.x == size.y ? 200 : 24;  // round buttons, or a panel
    constexpr float kGrowth = 12;  // units at most: a panel's rim would cover what stands beside it
    ui::shows::Pulse(*_rim, 1 + std::min(0.12f, kGrowth / std::max({size.x, size.y, 1.0f}))).Run();
  }
  void OnDisabled() override {
    if (_rim) _rim->Destroy();
  }

 private:
  Named<Node> _control;
  Ref<Node> _rim;
};

}  // namespace

void TipData::Fields(engine::Archive& a) {
  a("name", name)("icon", icon)("title", title)("touch", touch)("keys", keys)("pad", pad)("control", control);
}

TutorialTip& TutorialTip::Build(Node& canvas, const TipData& data) {
  // On a narrow screen there is just so much room between the stick and "crouch", which he is about to use.
  auto fitted = [](make::Element& text) {
    if (core::IsNarrowScreen()) text.Width(436);
    return std::move(text);
  };
  auto texts = make::Column(0).With(fitted(pieces::Word(data.title, "title").Named("Tip")));
  if (data.touch != core::kEmptyWord) {
    const core::WordIDs pad = data.pad == core::kEmptyWord ? data.keys : data.pad;
    texts.With(fitted(pieces::Word(data.touch)
                          .Named("HowTo")
                          .Component<core::DeviceWord>(core::DeviceWord::Words{data.touch, data.keys, pad})));
  }

  Ref<Node> view;
  auto bubble = pieces::Plate("Bubble", "window")
                    .At(engine::Place::Bottom, 0, core::ScreenPlan::kMargin)  // the arrow has the top
                    .Pad({32, 20})
                    .Component<core::KeepsMarkersOff>()
                    .Hidden()
                    .Keep(view)
                    .With(make::Row(24).With(pieces::Badge(data.icon, "accent", 96), texts));
  Node& node =
      make::Layer(data.name).Hidden().With(bubble).Component<ControlPulse>(data.control).Build(canvas);
  return node.AddComponent<TutorialTip>(*view);
}

// It would lie on a vehicle's display or a cook's recipe, and speaks of what is done on foot; the phone and the menu of
// a thing would cover a part of it.
bool TutorialTip::IsInTheWay() {
  const auto* game = scene::GamePlayHandler::Instance;
  if (!game) return false;
  const auto* phone = game->Find<ui::SmartphoneModule>();
  return game->PlayerMachine->ExplorationState.IsDriving() || (phone && phone->IsOpen()) ||
         game->MiniGameMachine->KitchenState.IsActive() ||
         std::ranges::any_of(game->UIManager->menus, [](const auto& menu) { return menu->IsVisible(); });
}

void TutorialTip::OnUpdate() {
  if (!_view->IsActiveSelf() || !IsInTheWay()) return;
  _tween.Stop();
  _view->SetActive(false);
}

void TutorialTip::Show() {
  if (IsInTheWay()) return;
  static constexpr engine::Vec3 kFull{1, 1, 1};
  _tween.Stop();
  const engine::Vec3 from =
      _view->IsActiveSelf() ? _view->LocalScale() : engine::Vec3();  // or it would blink
  _view->SetActive(true);
  auto shrink = [this] {
    _tween = engine::TweenLocalScale(
        *_view, kFull, {},
        {.duration = kScaleDuration, .delay = kStay, .onComplete = [this] { _view->SetActive(false); }});
  };
  _tween = engine::TweenLocalScale(*_view, from, kFull, {.duration = kScaleDuration, .onComplete = shrink});
}

}  // namespace story
