// The display of the police hunter's job.

#include "game/core/screens/screen_plan.h"
#include "game/core/screens/top_message.h"
#include "game/core/start/provider_container.h"
#include "game/minigames/jobs/hunter/hunter_targets.h"
#include "game/minigames/jobs/screens/driving_job_screen.h"
#include "game/minigames/mini_game_machine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/screens/game_screen.h"
#include "game/ui/widgets/ribbon.h"

namespace minigames {
namespace {

class HunterScreen final : public CallJobScreen {
 public:
  void Build() {
    auto targets =
        core::ScreenPlan::kToasts(HunterTargets::Make().Component<core::TopMessage>(core::TopRank::Lasting))
            .Hidden()
            .Keep(_targets.node)
            .Keep(_hunterTargets);
    BuildDisplay(LevelType::Hunter, ui::RibbonColors::kPolice,
                 {AtTheWheel({RepairBanner(), CallButtons()}), targets});
  }

  void Init(scene::GamePlayHandler& game) {
    MiniGameMachine& machine = *game.MiniGameMachine;
    _hunter = &machine.HunterState;
    DrivingJobScreen::Init(game, *_hunter, core::PaymentService::RepairHunter);
    InitCalls(*game.ProviderContainer->AdvertsProvider,
              {"hunter", [&machine] { machine.HunterAcceptDecision(); },
               [&machine] { machine.HunterCancelDecision(); }});
  }

  void AddListeners() {
    _listening.Add(_hunter->OnCompleteOrderEvent, [this](auto&) { _targets.Hide(); });
    _listening.Add(_hunter->OnCancelOrderEvent, [this](auto&) { _targets.Hide(); });
    Follow(*_hunter);
    OfferRepairs(false);
    _listening.Add(_hunter->OnEnterWaitingDecisionEvent, [this](const HunterOrderPtr& order) {
      ShowCall(order->Title, *order->Order, _hunter->GetIncomeCallExpireTime());
    });
    _listening.Add(_hunter->OnExitWaitingDecisionEvent, [this](bool) { HideCall(); });
    _listening.Add(_hunter->OnEnterOrderEvent,
                   [this](const HunterOrderPtr& order) { _hunterTargets->ActivateItems(order->Targets); });
    _listening.Add(_hunter->OnEnterSearchingZoneEvent, [this] { _targets.Show(); });
    _listening.Add(_hunter->OnUpdateTargetHealthEvent, _hunterTargets.Get(), &HunterTargets::UpdateHealth);
  }

 private:
  void PrepareElements() override {
    CallJobScreen::PrepareElements();
    _targets.HideAtOnce();
  }

  HunterState* _hunter = nullptr;
  engine::Ref<HunterTargets> _hunterTargets;
  Popup _targets;
};

const scene::ScenePart part("HunterScreen", [](scene::SceneBuild& build) {
  AddJobScreenNode(build, "HunterScreen").AddComponent<HunterScreen>().Build();
});
const scene::GameScreen<HunterScreen> row("HunterScreen",
                                          [](auto& game, HunterScreen& self) { self.Init(game); });

}  // namespace
}  // namespace minigames
