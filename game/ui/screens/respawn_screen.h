#pragma once
// The choice after an arrest or a death: watch an advert and get up on the spot, or go on to prison or hospital.
// It decides nothing by itself; when the player waits, the scenario goes on.

#include <optional>

#include "engine/anim/tween.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class Canvas;
class Slider;
}  // namespace engine
namespace player {
class PlayerHandler;
}
namespace scene {
class PaycheckHandler;
}
namespace state {
class PlayerMachine;
}

namespace ui {

class RespawnScreen : public engine::Component {
 public:
  static constexpr const char* ButtonHospital = "hospital";
  static constexpr const char* ButtonPrison = "prison";
  static constexpr float HoldDuration = 6;  // seconds in which the bar fills

  struct Links {
    scene::PaycheckHandler& paycheck;
    state::PlayerMachine& playerMachine;
    state::EventMachine& eventMachine;
    player::PlayerHandler& playerHandler;
  };
  static RespawnScreen& Build(engine::Node& node);
  void Init(Links links) { _links.emplace(links); }

  engine::Event<bool /*prison*/> OnVariationButtonClicked;  // he turned the offer down, or gave up the advert
  engine::Event<> OnRewardShowed;

  void ShowScreen(bool prison);
  void HideScreen();
  bool IsRespawnClicked() const { return _isRespawnClicked; }
  bool IsRewardShowed() const { return _isRewardShowed; }

 private:
  struct Variation {
    engine::Ref<engine::Node> panel, offer;
    engine::Ref<engine::Slider> progress;
  };
  void SetShown(bool shown);
  void OnRespawnClicked();
  void OnVariationClicked();
  void OnReward();
  void OnAdvertCancelled();
  const char* PlaceName() const { return _isPrison ? ButtonPrison : ButtonHospital; }

  std::optional<Links> _links;
  engine::Ref<engine::Canvas> _canvas;
  Variation _hospital, _prison;
  engine::Tween _autoAcceptTween;
  bool _isPrison = false, _isRespawnClicked = false, _isRewardShowed = false;
};

}  // namespace ui
