#pragma once
// What the displays of all four jobs have: a logo with the player's level when the job starts, and the card of an
// order. They lie below the scene's node "Jobs". It is they who tell everybody of a completed order, so they listen
// also while they are hidden.

#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/minigames/jobs/screens/job_pieces.h"
#include "game/minigames/mastery_levels.h"
#include "game/minigames/orders/order.h"
#include "game/scene/objects/pausable.h"

namespace engine {
class FeedbackPlayer;
}
namespace scene {
class GamePlayHandler;
struct SceneBuild;
}  // namespace scene
namespace state {
class BaseState;
}
namespace ui {
class LevelingWidget;
class StartOrderInfoWidget;
struct RibbonColors;
}  // namespace ui

namespace minigames {

// A new node below "Jobs".
engine::Node& AddJobScreenNode(scene::SceneBuild& build, const char* name);

class JobScreen : public engine::Component, public scene::IPausable {
 public:
  static constexpr float kLogoTime = 4, kCardTime = 5;  // seconds for which they show

  void RemoveListeners() { _listening.Clear(); }
  // Never register it with the TimeScaleHandler: it is "paused" while it shows.
  void Pause() override;
  void Resume() override;
  bool IsPaused() const override;

 protected:
  // `others`: the rest of this job's display.
  void BuildDisplay(LevelType levelType, const ui::RibbonColors& colors,
                    const std::vector<engine::make::Element>& others);
  void Init(scene::GamePlayHandler& game, core::MiniGameType type);
  template <class State>
  void Follow(State& state) {
    _listening.Add(state.OnEnterStateEvent, [this] { OnEnterJob(); });
    _listening.Add(state.OnExitStateEvent, [this] { OnExitJob(); });
    _listening.Add(state.OnCompleteOrderEvent, [this](auto& order) { this->Report(*order); });
    _listening.Add(state.OnCancelOrderEvent, [this](auto& order) { OnOrderFailed(ReasonOf(*order)); });
  }
  virtual void PrepareElements();
  void FillCard(const std::string& title, const std::string& description, const OrderTerms& order);
  static std::string Describe(const Order& drive);  // "Old market, Old Town, 250m"
  engine::FeedbackPlayer& AddSound(const char* key);

  state::EventMachine* _eventMachine = nullptr;
  core::Subscriptions _listening;
  Popup _card;

 private:
  void OnEnterJob();
  void OnExitJob();
  void OnOrderFailed(OrderCancelReason reason);
  static OrderCancelReason ReasonOf(const auto& order) { return order.CancelReason; }
  static OrderCancelReason ReasonOf(const HunterOrder& hunt) { return hunt.Order->CancelReason; }
  template <class AnyOrder>
  void Report(const AnyOrder& order);

  engine::Ref<state::BaseState> _state;
  engine::Ref<engine::Node> _canvas;
  engine::Ref<engine::Label> _title;
  engine::Ref<engine::Image> _mascot;
  engine::Ref<ui::LevelingWidget> _levelingWidget;
  engine::Ref<ui::StartOrderInfoWidget> _startOrderInfoWidget;
  engine::Ref<engine::FeedbackPlayer> _startSound, _failSound;
  const class MiniGameData* _data = nullptr;
  Popup _logotype;
};

}  // namespace minigames
