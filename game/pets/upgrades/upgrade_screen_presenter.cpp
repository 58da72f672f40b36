#include "game/pets/upgrades/upgrade_screen_presenter.h"

#include <algorithm>

#include "engine/feedback/feedback.h"
#include "engine/scene/node.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/road.h"
#include "game/core/screens/pieces/signs.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/word_ids.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/pets/upgrades/progression_screen_handler.h"
#include "game/pets/upgrades/tokens/token_pages.h"
#include "game/pets/upgrades/upgrade_page_plan.h"
#include "game/scene/objects/game_objects.h"
#include "game/state/inventory/inventory_machine.h"

namespace pets {

namespace pieces = core::pieces;
using core::Ln;
using core::PriceButtonView;
using core::RewardState;
using core::WordIDs;
using engine::Node;
using Self = UpgradeScreenPresenter;

Self::UpgradeScreenPresenter(ProgressionScreenView& view, ProgressionProvider& provider,
                             ProgressionScreenHandler& handler, Pages pages)
    : _rootView(view), _view(view.Upgrade), _provider(provider), _handler(handler), _pages(pages) {
  _listening.Add(provider.OnProgressStepNotifiedChanged, this, &Self::UpdateVariants);
  _listening.Add(provider.OnTokensLimitChangedEvent, [this] {
    if (_progressionData && _shown.Variant) ShowAction();  // he has bought tokens
  });
  _listening.Add(_view.EarnButton->OnClick, [this] { OnHowToEarnClickEvent(); });
  _listening.Add(_view.Action->button->OnClick, this, &Self::OnActionRequest);
  _view.Road->SetFill([this](core::RoadStop& stop) { FillStop(stop); });
}
Self::~UpgradeScreenPresenter() { Release(); }

void Self::Show(const ProgressionData& tree) {
  if (_progressionData == &tree) return;
  _progressionData = &tree;
  Release();
  _view.page->SetActive(true);
  Create();
}

void Self::Hide() {
  if (!std::exchange(_progressionData, nullptr)) return;
  if (_view.page) _view.page->SetActive(false);
  Release();
}

void Self::Release() {
  _variants.clear();
  _steps.clear();
  _selected.clear();
  if (_view.ItemsTransform) scene::GameObjects::DeleteChildren(*_view.ItemsTransform);
}

// --- variants ----------------------------------------------------------------------------------------------

void Self::Create() {
  const VariantEntry current = _provider.GetCurrentVariant(_progressionData->Type);
  for (const VariantEntry& entry : _provider.GetVariants(_progressionData->Type)) {
    const ProgressionVariant& variant = *entry.Variant;
    Node& card = pieces::ShelfCard(variant.ID, UpgradePagePlan::kVariant, UpgradePagePlan::kVariantHeight)
                     .OnClick(this, [this, id = variant.ID] { OnVariantClicked(id); })
                     .Build(*_view.ItemsTransform);
    auto& view = card.Require<core::ItemCardView>();
    view.icon->SetSprite(variant.Icon);
    view.SetRarity(core::Rarity::Common);
    view.SetNote(Ln::Get(variant.Name));
    _variants.push_back({entry, view});
  }
  if (!current.Variant->Locked) _selected = current.Variant->ID;
  UpdateVariants();
  ChangeSteps(current);
}

void Self::OnVariantClicked(const std::string& id) {
  if (_selected == id) return;
  _selected = id;
  UpdateVariants();
  const VariantEntry entry = _provider.GetCurrentVariant(_progressionData->Type, id);
  ChangeSteps(entry);
  if (entry.Variant->Locked) OnVariantLockedClickEvent(*entry.Variant);
}

// The chosen one has been looked at by that.
void Self::UpdateVariants() {
  if (!_progressionData) return;
  for (Variant& variant : _variants) {
    const std::string& id = variant.entry.Variant->ID;
    variant.entry = _provider.GetCurrentVariant(_progressionData->Type, id);
    if (id == _selected && variant.entry.HasToNotify) {
      _provider.UpdateSeenStep(_progressionData->Type, id, variant.entry.StepUnlocked);
      variant.entry = _provider.GetCurrentVariant(_progressionData->Type, id);
    }
    if (!variant.view) continue;
    variant.view->SetSign(variant.entry.Variant->Locked ? core::ItemSign::Locked
                          : variant.entry.Completed     ? core::ItemSign::Owned
                                                        : core::ItemSign::None);
    variant.view->SetSelected(id == _selected);
    pieces::SetAlert(variant.view->GetNode(), variant.entry.HasToNotify);
  }
}

// --- steps -------------------------------------------------------------------------------------------------

void Self::ChangeSteps(const VariantEntry& entry) {
  ++_builtSteps;
  _shown = entry;
  _steps = entry.GetSteps();
  _selectedStep = -1;
  _view.Name->SetText(Ln::Get(entry.Variant->Name));
  _view.Road->SetWho(entry.Variant->Icon);
  _view.Road->Show(int(_steps.size()), float(entry.StepUnlocked + 1));
  ShowAction();
  ShowContent(entry.GetNextStepIndex());
}

void Self::FillStop(core::RoadStop& stop) {
  const int index = stop.index, next = _shown.GetNextStepIndex();
  const bool isBought = index < next || _shown.Completed;
  const StepData& step = _steps[size_t(index)];
  stop.SetStone(std::to_string(index + 1), isBought);
  stop.above->Set({.amount = isBought ? "" : core::Number(step.UnlockPrice),
                   .state = isBought        ? RewardState::Taken
                            : index == next ? RewardState::Next
                                            : RewardState::Locked});
  stop.above->icon->SetSprite(step.Icon);
  stop.above->SetSign(index > next && !_shown.Completed ? "lock" : "", "off");
  stop.SetPressed([this](int pressed) { OnStepClicked(pressed); });
}

void Self::OnStepClicked(int step) {
  if (step > _shown.GetNextStepIndex()) OnStepLockedClickEvent(*_shown.Variant, step);
  if (std::exchange(_selectedStep, step) != step) ShowContent(step);
}

void Self::ShowContent(int step) {
  const std::string trouble = _handler.TroubleOf(_steps);
  _view.Step->SetText(trouble.empty() ? Ln::Get(_steps[size_t(step)].Name) : trouble);
  _handler.TryShow(step, _steps[size_t(step)], _shown.Completed);
}

// What is locked can't be bought, though its steps are shown.
void Self::ShowAction() {
  const bool canBuy = !_shown.Completed && !_shown.Variant->Locked;
  _view.Action->GetNode().SetActive(canBuy);
  if (!canBuy) return;
  const int price = _shown.GetNextStep().UnlockPrice;
  _view.Action->asksIfDear = false;
  _view.Action->SetPrice(price, PriceButtonView::Currency::Tokens);
  _view.Action->SetAffordable(_provider.GetInventoryMachine().GetTokenAmount() >= price);
}

void Self::OnActionRequest() {
  const int step = _shown.GetNextStepIndex(), price = _steps[size_t(step)].UnlockPrice;
  if (_provider.GetInventoryMachine().GetTokenAmount() < price) {
    _rootView.DeficitFeedback->PlayFeedbacks();
    return _pages.purchase.Show({PlacementStep, price, _shown.Variant, step, true});
  }
  _pages.confirmation.Show(_shown, step, [self = engine::Ref(this), built = _builtSteps] {
    if (self) self->OnUpgradeConfirmed(built);
  });
}

void Self::OnUpgradeConfirmed(int builtSteps) {
  if (builtSteps != _builtSteps || !_progressionData) return;  // he has chosen something else meanwhile
  const std::string id = _shown.Variant->ID;
  if (!_provider.UpdateProgression(_progressionData->Type, id)) return;
  const VariantEntry entry = _provider.GetCurrentVariant(_progressionData->Type, id);
  const bool isBuilt = _progressionData->Type != core::ProgressionTypes::Pet;
  (!isBuilt          ? _rootView.ConfirmFeedback
   : entry.Completed ? _rootView.DoneFeedback
                     : _rootView.PartFeedback)
      ->PlayFeedbacks();
  UpdateVariants();
  ChangeSteps(entry);
  OnStepUnlockedEvent(entry);
}

}  // namespace pets
