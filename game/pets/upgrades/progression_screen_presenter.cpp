/*
 * Builds the pages of the upgrades screen when it opens, wires them together and tears them down
 * when it is released. A tab chosen by the player arrives through OnSelected, while cards, links
 * and the first opening go through SelectTab; both end in ChangeTab, which shows either the hub or
 * one tree. Tab 0 is the hub and tab i + 1 belongs to tree i of GetTypes, an order that the view
 * has to keep. What the pages report is raised again as events of this presenter.
 */
#include "game/pets/upgrades/progression_screen_presenter.h"

#include <algorithm>

#include "game/core/screens/pieces.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/pets/upgrades/progression_screen_handler.h"
#include "game/pets/upgrades/tokens/hub_screen_presenter.h"
#include "game/pets/upgrades/tokens/token_pages.h"
#include "game/pets/upgrades/upgrade_screen_presenter.h"
#include "game/scene/objects/pool_handler.h"

namespace pets {

using Self = ProgressionScreenPresenter;

Self::ProgressionScreenPresenter(ProgressionProvider& provider, ProgressionScreenHandler& handler,
                                 state::EventMachine& events, profile::ProfileLevelingProvider& levels)
    : BasePrefabScreenPresenter(scene::ObjectPool::TemplateOf(ProgressionScreenView::kTemplate)),
      _provider(provider),
      _handler(handler),
      _eventMachine(events),
      _profileLevelingProvider(levels) {}
Self::~ProgressionScreenPresenter() = default;

void Self::Initialize() {
  _confirmation = std::make_unique<ConfirmationScreenPresenter>();
  _purchase = std::make_unique<PurchaseScreenPresenter>(_provider);
  _instructions = std::make_unique<InstructionsScreenPresenter>(_provider.GetData());
  _hub = std::make_unique<HubScreenPresenter>(View->Hub, _provider, _profileLevelingProvider, _eventMachine);
  // Made after the confirmation and purchase pages, because it is given references to both.
  _upgrade = std::make_unique<UpgradeScreenPresenter>(
      *View, _provider, _handler, UpgradeScreenPresenter::Pages{*_confirmation, *_purchase});

  _listening.Add(View->CloseButton->OnClick, [this] { Close(true, false); });
  _listening.Add(View->PurchaseButton->OnClick, [this] { _purchase->Show({PlacementPlusSign}); });
  _listening.Add(View->Tabs->OnSelected, [this](int index) {
    if (_isSelecting) return;
    // Tab 2 gives index 1, the second tree; tab 0 gives null, which stands for the hub.
    const ProgressionData* tree = index > 0 ? _provider.GetTypes()[size_t(index) - 1] : nullptr;
    ChangeTab(tree);
    OnProgressionTabSelectedEvent(tree, PlacementHeader);
  });
  _listening.Add(_provider.OnProgressStepSeenChanged, this, &Self::UpdateTabNotifications);
  _listening.Add(_provider.OnProgressStepNotifiedChanged, this, &Self::UpdateTabNotifications);
  _listening.Add(_hub->OnProgressionSelectEvent,
                 [this](const ProgressionData& tree) { SelectTab(&tree, PlacementHubTypeCard); });
  _listening.Add(_hub->OnEarningSelectEvent, [this](EarningType type) {
    _instructions->Show(type);
    OnEarningTypeSelectedEvent(type);
  });
  _listening.Add(_instructions->OnContinueEvent, [this](EarningType type) {
    // The close is asked for first, so the way to a job starts after the screen has been told to
    // go.
    Close(false, false);
    OnEarningTypeContinueEvent(type);
  });
  _listening.Add(_upgrade->OnHowToEarnClickEvent, [this] { SelectTab(nullptr, PlacementUpgradeHowToEarn); });
  _listening.Add(_purchase->OnHowToEarnClickEvent,
                 [this] { SelectTab(nullptr, PlacementPurchaseHowToEarn); });

  auto relay = [this](auto& from, auto& to) {
    _listening.Add(from, [&to](auto&&... payload) { to(payload...); });
  };
  relay(_upgrade->OnStepUnlockedEvent, OnStepUnlockedEvent);
  relay(_upgrade->OnStepLockedClickEvent, OnStepLockedClickEvent);
  relay(_upgrade->OnVariantLockedClickEvent, OnVariantLockedClickEvent);
  relay(_confirmation->OnOpenedEvent, OnConfirmationOpenedEvent);
  relay(_confirmation->OnCanceledEvent, OnConfirmationCanceledEvent);
  relay(_confirmation->OnAcceptedEvent, OnConfirmationAcceptedEvent);
  relay(_purchase->OnOpenedEvent, OnPurchaseOpenedEvent);
  relay(_purchase->OnClosedEvent, OnPurchaseClosedEvent);

  UpdateTabNotifications();
  // No placement is given, so the page shown at opening is not reported as a choice of the player.
  SelectTab(_provider.GetProgressionData(Data.ProgressionType), nullptr);
}

// Subscriptions go first, so that no callback reaches a page already deleted. The upgrade page
// goes before the confirmation and purchase pages that it refers to.
void Self::Release() {
  _listening.Clear();
  _hub.reset();
  _upgrade.reset();
  _confirmation.reset();
  _purchase.reset();
  _instructions.reset();
}

// Changes the pages only; marking the tab and raising the event are left to the callers.
void Self::ChangeTab(const ProgressionData* tree) {
  if (tree) {
    _hub->Hide();
    _upgrade->Show(*tree);
  } else {
    _upgrade->Hide();
    _hub->Show();
  }
}

// The tree is looked up by its address, so it must be one of GetTypes; another would give an index
// behind the last tab. The third tree is found at 2 and selects tab 3, null selects 0.
void Self::SelectTab(const ProgressionData* tree, const char* placement) {
  const auto& trees = _provider.GetTypes();
  // Keeps the OnSelected callback quiet during Select, which could otherwise change the page a
  // second time and report the choice with the header's placement.
  _isSelecting = true;
  View->Tabs->Select(tree ? int(std::ranges::find(trees, tree) - trees.begin()) + 1 : 0);
  _isSelecting = false;
  ChangeTab(tree);
  if (placement) OnProgressionTabSelectedEvent(tree, placement);
}

void Self::UpdateTabNotifications() {
  for (int i = 0; i < int(_provider.GetTypes().size()); ++i) {
    const std::vector<VariantEntry> variants = _provider.GetVariants(_provider.GetTypes()[size_t(i)]->Type);
    // One variant that has to notify is enough for the dot on its tree. The hub's tab gets none
    // here, as i + 1 starts at 1.
    View->Tabs->SetAlert(i + 1, std::ranges::any_of(variants, &VariantEntry::HasToNotify));
  }
}

}  // namespace pets
