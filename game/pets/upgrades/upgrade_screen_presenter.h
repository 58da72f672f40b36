#pragma once
// The page of one tree: its variants, the steps of the chosen one on a road, and the button that buys the next.

#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/pets/upgrades/progression_screen_view.h"
#include "game/pets/upgrades/variant_entry.h"

namespace core {
class ItemCardView;
class RoadStop;
}  // namespace core

namespace pets {

class ConfirmationScreenPresenter;
class ProgressionScreenHandler;
class PurchaseScreenPresenter;

class UpgradeScreenPresenter : public engine::Tracked {
 public:
  static constexpr const char* PlacementStep = "step";
  struct Pages {
    ConfirmationScreenPresenter& confirmation;
    PurchaseScreenPresenter& purchase;
  };
  UpgradeScreenPresenter(ProgressionScreenView& view, ProgressionProvider& provider,
                         ProgressionScreenHandler& handler, Pages pages);
  ~UpgradeScreenPresenter();

  engine::Event<> OnHowToEarnClickEvent;
  engine::Event<const VariantEntry&> OnStepUnlockedEvent;
  engine::Event<const ProgressionVariant&, int> OnStepLockedClickEvent;
  engine::Event<const ProgressionVariant&> OnVariantLockedClickEvent;
  void Show(const ProgressionData& tree);
  void Hide();

 private:
  struct Variant {
    VariantEntry entry;
    engine::Ref<core::ItemCardView> view;
  };
  void Create();
  void Release();
  void OnVariantClicked(const std::string& id);
  void UpdateVariants();  // their marks

  void ChangeSteps(const VariantEntry& entry);
  void FillStop(core::RoadStop& stop);
  void OnStepClicked(int step);
  void ShowContent(int step);
  void ShowAction();
  void OnActionRequest();
  void OnUpgradeConfirmed(int builtSteps);

  ProgressionScreenView& _rootView;
  ProgressionUpgradeView& _view;
  ProgressionProvider& _provider;
  ProgressionScreenHandler& _handler;
  Pages _pages;
  const ProgressionData* _progressionData = nullptr;
  std::vector<Variant> _variants;
  std::string _selected;  // the id of a variant; may be empty
  VariantEntry _shown;    // whose steps are listed
  std::vector<StepData> _steps;
  int _selectedStep = -1;
  int _builtSteps = 0;  // how often the list of steps was made
  core::Subscriptions _listening;
};

}  // namespace pets
