/*
 * Holds the pages of one screen as separate presenters that live from Initialize to Release, while
 * the events and the references to the game's services last as long as the presenter itself.
 * Listeners can therefore subscribe once, before the screen is first opened, and need not know the
 * pages.
 */
#pragma once
// Opens the screen of the upgrades, switches between its pages, and tells what the player does there.

#include <memory>

#include "game/core/screens/subscriptions.h"
#include "game/core/screens/windows/screen_presenters.h"
#include "game/pets/upgrades/progression_screen_data.h"
#include "game/pets/upgrades/progression_screen_view.h"
#include "game/pets/upgrades/progression_service_data.h"
#include "game/pets/upgrades/variant_entry.h"

namespace pets {

class ConfirmationScreenPresenter;
class HubScreenPresenter;
class InstructionsScreenPresenter;
class ProgressionScreenHandler;
class PurchaseScreenPresenter;
class UpgradeScreenPresenter;

class ProgressionScreenPresenter
    : public core::BasePrefabScreenPresenter<ProgressionScreenView, ProgressionScreenData> {
 public:
  // Tell which control led to a page. They go out as the second value of
  // OnProgressionTabSelectedEvent, except the plus sign's, which is passed to the purchase page.
  static constexpr const char *PlacementHeader = "header", *PlacementHubTypeCard = "hub_type_card",
                              *PlacementUpgradeHowToEarn = "upgrade_how_to_earn",
                              *PlacementPurchaseHowToEarn = "purchase_how_to_earn",
                              *PlacementPlusSign = "plus_sign";

  ProgressionScreenPresenter(ProgressionProvider& provider, ProgressionScreenHandler& handler,
                             state::EventMachine& events, profile::ProfileLevelingProvider& levels);
  // Defined in the source file, where the page types declared above are complete and can be
  // deleted.
  ~ProgressionScreenPresenter() override;

  // The first is raised once the instructions for a job are shown, the second when the player goes
  // on from them, after the close has been asked for.
  engine::Event<EarningType> OnEarningTypeSelectedEvent, OnEarningTypeContinueEvent;
  engine::Event<const ProgressionData*, const std::string&> OnProgressionTabSelectedEvent;  // null: the hub
  engine::Event<const VariantEntry&> OnStepUnlockedEvent;
  engine::Event<const ProgressionVariant&, int> OnConfirmationOpenedEvent, OnConfirmationCanceledEvent,
      OnConfirmationAcceptedEvent, OnStepLockedClickEvent;
  engine::Event<const ProgressionVariant&> OnVariantLockedClickEvent;
  engine::Event<const PurchaseData&> OnPurchaseOpenedEvent, OnPurchaseClosedEvent;

 private:
  void Initialize() override;
  void Release() override;
  void ChangeTab(const ProgressionData* tree);  // null: the hub
  // A null placement changes the page without raising OnProgressionTabSelectedEvent.
  void SelectTab(const ProgressionData* tree, const char* placement);
  void UpdateTabNotifications();

  // These four are not owned and must outlive the presenter.
  ProgressionProvider& _provider;
  ProgressionScreenHandler& _handler;
  state::EventMachine& _eventMachine;
  profile::ProfileLevelingProvider& _profileLevelingProvider;
  std::unique_ptr<ConfirmationScreenPresenter> _confirmation;
  std::unique_ptr<PurchaseScreenPresenter> _purchase;
  std::unique_ptr<InstructionsScreenPresenter> _instructions;
  std::unique_ptr<HubScreenPresenter> _hub;
  std::unique_ptr<UpgradeScreenPresenter> _upgrade;
  // True only during the Select call in SelectTab, where the tab callback must not act.
  bool _isSelecting = false;  // by the code
  core::Subscriptions _listening;
};

}  // namespace pets
