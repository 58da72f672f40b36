#pragma once
// The pursuit: a star for each level, a bar that fills while the police are about to arrest the player, and one
// that fills while he is getting away.

#include <vector>

#include "engine/anim/tween.h"
#include "engine/scene/component.h"
#include "game/core/screens/subscriptions.h"

namespace engine {
class Canvas;
class FeedbackPlayer;
class Image;
class Slider;
}  // namespace engine
namespace map {
class MiniMapModule;
}
namespace state {
class GameMachine;
class WantedState;
}  // namespace state

namespace ui {

class Sparks;

class WantedScreen : public engine::Component {
 public:
  float starEffectScale = 3;
  float starEffectDuration = 0.5f;  // seconds

  static WantedScreen& Build(engine::Node& node);
  void Init(state::GameMachine& gameMachine, map::MiniMapModule& miniMap);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  struct Bar {
    engine::Ref<engine::Node> container;
    engine::Ref<engine::Slider> progress;
  };
  void OnEntered();
  void OnLevelUpdated(int level);
  void OnArrestUpdated(float share);
  void Celebrate(size_t star);

  engine::Ref<state::WantedState> _state;
  engine::Ref<engine::Canvas> _screenCanvas;
  std::vector<engine::Ref<engine::Image>> _stars;
  Bar _arrest, _escaping;
  engine::Ref<engine::FeedbackPlayer> _arrestTick;
  int _ticks = 0;  // since the arrest began
  engine::Ref<Sparks> _starsParticle;
  core::Subscriptions _listening;
};

}  // namespace ui
