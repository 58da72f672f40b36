// The display of the taxi job.

#include "engine/feedback/feedback.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/jobs/screens/driving_job_screen.h"
#include "game/minigames/mini_game_machine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/screens/game_screen.h"
#include "game/ui/widgets/ribbon.h"

namespace minigames {
namespace {

// Adds to the common driving display what is the taxi's own: a card that describes each new order
// and a sound for it. The card goes after kCardTime, or sooner if the cancel countdown starts.
class TaxiScreen final : public DrivingJobScreen {
 public:
  void Build() {
    BuildDisplay(LevelType::Taxi, ui::RibbonColors::kGold, {AtTheWheel({RepairBanner()})});
    _orderSound = AddSound("jobs/order");
  }

  void Init(scene::GamePlayHandler& game) {
    // Set before the base class is given the state, and needed by AddListeners, so Init has to
    // come before listening.
    _taxi = &game.MiniGameMachine->TaxiState;
    DrivingJobScreen::Init(game, *_taxi, core::PaymentService::RepairTaxi);
  }

  void AddListeners() {
    Follow(*_taxi);
    OfferRepairs(true);
    _listening.Add(_taxi->OnEnterOrderEvent, [this](const OrderPtr& order) {
      // The card is filled before it is shown, so the text of the last order does not flash up.
      FillCard(core::Ln::Get(core::WordIDs::new_order), Describe(*order), *order);
      _card.ShowFor(kCardTime);
      _orderSound->PlayFeedbacks();
    });
    // The countdown shows in its place.
    _listening.Add(_taxi->OnCancelOrderTimerStartedEvent, [this](float) { _card.Hide(); });
  }

 private:
  TaxiState* _taxi = nullptr;
  engine::Ref<engine::FeedbackPlayer> _orderSound;
};

const scene::ScenePart part("TaxiScreen", [](scene::SceneBuild& build) {
  AddJobScreenNode(build, "TaxiScreen").AddComponent<TaxiScreen>().Build();
});
const scene::GameScreen<TaxiScreen> row("TaxiScreen", [](auto& game, TaxiScreen& self) { self.Init(game); });

}  // namespace
}  // namespace minigames
