#pragma once
// Opens the screen of the upgrades in the city: it shows the chosen step's model on the stage, leads to the jobs that
// pay tokens, and passes on what the player does there.

#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/pets/upgrades/progression_bindings.h"
#include "game/pets/upgrades/progression_screen_data.h"
#include "game/pets/upgrades/progression_service_data.h"
#include "game/pets/upgrades/variant_entry.h"

namespace player {
class PlayerHandler;
}
namespace ui {
class PreviewProvider;
class PreviewShowcaseView;
}  // namespace ui

namespace pets {

class PetController;
class Preview;
class ProgressionScreenPresenter;

class ProgressionScreenHandler : public engine::Tracked {
 public:
  struct Links {
    ProgressionProvider& progression;
    profile::ProfileLevelingProvider& levels;
    state::EventMachine& events;
    ui::PreviewProvider& preview;
    state::CountersProvider& counters;
  };
  explicit ProgressionScreenHandler(const Links& links);
  ~ProgressionScreenHandler();
  // `entry`: its button on the display, which shows once the upgrades are open.
  void Init(player::PlayerHandler& player, const PetController* pets, const ProgressionBindings& bindings,
            engine::Ref<engine::Node> entry);
  void AddListeners();
  void RemoveListeners();

  engine::Event<> OnDumpstersClicked;
  engine::Event<const ProgressionScreenData&> OnScreenOpenedEvent;
  engine::Event<const ProgressionScreenData&, bool /*isUserAction*/, bool /*isSilent*/> OnScreenClosedEvent;
  engine::Event<EarningType> OnEarningTypeSelectedEvent, OnEarningTypeContinueEvent;
  engine::Event<const ProgressionData*, const std::string&>
      OnProgressionTabSelectedEvent;  // null: the first page
  engine::Event<const VariantEntry&> OnStepUnlockedEvent;
  engine::Event<const ProgressionVariant&, int> OnConfirmationOpenedEvent, OnConfirmationCanceledEvent,
      OnConfirmationAcceptedEvent, OnStepLockedClickEvent;
  engine::Event<const ProgressionVariant&> OnVariantLockedClickEvent;
  engine::Event<const PurchaseData&> OnPurchaseOpenedEvent, OnPurchaseClosedEvent;

  // Returns at once.
  void TryShow(int stepIndex, const StepData& step, bool isCompleted);
  bool IsOpened() const;
  std::string TroubleOf(
      const std::vector<StepData>& steps) const;  // what is wrong with the pet that they brought

 private:
  void Show(const ProgressionScreenData& data);
  void OnClosed(const ProgressionScreenData& data, bool isUserAction, bool isSilent);
  static engine::Task<> ShowModel(engine::Ref<ProgressionScreenHandler> self, int stepIndex, StepData step,
                                  bool isCompleted);
  void FrameCamera();
  void ShowEntry();
  void OnEarningContinue(EarningType type);

  Links _links;
  std::unique_ptr<ProgressionScreenPresenter> _screen;
  player::PlayerHandler* _player = nullptr;
  const PetController* _pets = nullptr;
  std::vector<engine::Ref<world::VacanciesInteraction>> _vacancies;
  engine::Ref<engine::Node> _entry;
  engine::Ref<ui::PreviewShowcaseView> _view;  // while the screen is open
  std::unique_ptr<Preview> _previewModel;
  PreviewStepData _looks;  // of the step that was shown last
  core::Subscriptions _listening;
};

}  // namespace pets
