#pragma once
// Shows a stunt's combo as it builds up, then its total or its failure, and has it paid. One combo at a time:
// while a result shows, other results are dropped.

#include "engine/scene/component.h"
#include "game/core/screens/subscriptions.h"
#include "game/vehicles/physics/stunt_data.h"

namespace engine {
class FeedbackPlayer;
class Label;
}  // namespace engine
namespace scene {
class PaycheckHandler;
}
namespace vehicles {
class PlayerVehicleStuntsObserver;
}

namespace ui {

class AbstractRunnable;

class StuntsScreen : public engine::Component {
 public:
  static StuntsScreen& Build(engine::Node& node);
  void Init(vehicles::PlayerVehicleStuntsObserver& observer, scene::PaycheckHandler& paycheck);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  void OnStuntStarted();
  void OnUpdated(const vehicles::StuntData& stunt);
  void OnComplete(const vehicles::StuntData& stunt);
  void OnCanceled();
  void ShowCombo();
  void ShowResult(AbstractRunnable& animation, const char* color);
  void ComboHidden();
  void OnPay();

  engine::Ref<engine::Label> _scoreText, _stuntsText;
  engine::Ref<AbstractRunnable> _stuntsShow, _stuntsComplete, _stuntsFailed, _stuntsCountUpdated;
  engine::Ref<engine::FeedbackPlayer> _tick, _paid, _failed;
  engine::Ref<vehicles::PlayerVehicleStuntsObserver> _observer;
  engine::Ref<scene::PaycheckHandler> _paycheck;
  core::Subscriptions _listening;
  vehicles::StuntData _lastCompleteStunt;
  int _startedCount = 0, _stuntsCount = 0;
  bool _updateLocked = false;  // a result is on the screen
};

}  // namespace ui
