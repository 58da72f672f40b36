// The display of the ambulance job.

#include "game/core/start/provider_container.h"
#include "game/minigames/jobs/screens/driving_job_screen.h"
#include "game/minigames/mini_game_machine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/screens/game_screen.h"
#include "game/ui/widgets/ribbon.h"

namespace minigames {
namespace {

class AmbulanceScreen final : public CallJobScreen {
 public:
  void Build() {
    BuildDisplay(LevelType::Ambulance, ui::RibbonColors::kDanger,
                 {AtTheWheel({RepairBanner(), CallButtons()})});
  }

  void Init(scene::GamePlayHandler& game) {
    MiniGameMachine& machine = *game.MiniGameMachine;
    _ambulance = &machine.AmbulanceState;
    DrivingJobScreen::Init(game, *_ambulance, core::PaymentService::RepairAmbulance);
    InitCalls(*game.ProviderContainer->AdvertsProvider,
              {"ambulance", [&machine] { machine.AmbulanceAccept(); },
               [&machine] { machine.AmbulanceCancelAcceptance(); }});
  }

  void AddListeners() {
    Follow(*_ambulance);
    OfferRepairs(true);
    _listening.Add(_ambulance->OnEnterWaitingAcceptanceEvent, [this](const AmbulanceOrderPtr& order) {
      ShowCall(order->Title, *order->PickingOrder, _ambulance->GetIncomeCallExpireTime());
    });
    _listening.Add(_ambulance->OnExitWaitingAcceptanceEvent, [this](bool) { HideCall(); });
  }

 private:
  AmbulanceState* _ambulance = nullptr;
};

const scene::ScenePart part("AmbulanceScreen", [](scene::SceneBuild& build) {
  AddJobScreenNode(build, "AmbulanceScreen").AddComponent<AmbulanceScreen>().Build();
});
const scene::GameScreen<AmbulanceScreen> row("AmbulanceScreen",
                                             [](auto& game, AmbulanceScreen& self) { self.Init(game); });

}  // namespace
}  // namespace minigames
