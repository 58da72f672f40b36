#pragma once
// What opens over the pages of the upgrades: the question before a step is paid, how to earn tokens, and the packs of
// tokens that the shop has.

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/screens/windows/yes_no_dialog.h"
#include "game/pets/upgrades/progression_screen_data.h"
#include "game/pets/upgrades/progression_service_data.h"
#include "game/pets/upgrades/variant_entry.h"

namespace shop {
class ProductItemData;
class UniteCurrencyPagePresenter;
}  // namespace shop

namespace pets {

class ConfirmationScreenPresenter : public engine::Tracked {
 public:
  ~ConfirmationScreenPresenter() { Close(); }
  engine::Event<const ProgressionVariant&, int> OnOpenedEvent, OnCanceledEvent, OnAcceptedEvent;
  // The callback is called once, when he says yes.
  void Show(const VariantEntry& variant, int step, std::function<void()> onConfirmed);
  void Close();  // tells nobody

 private:
  engine::Ref<core::YesNoDialog> _view;
};

class InstructionsScreenPresenter : public engine::Tracked {
 public:
  explicit InstructionsScreenPresenter(const ProgressionServiceData& data) : _data(data) {}
  ~InstructionsScreenPresenter() { Hide(); }
  engine::Event<EarningType> OnContinueEvent;
  void Show(EarningType type);
  void Hide();

 private:
  const ProgressionServiceData& _data;
  engine::Ref<core::YesNoDialog> _view;
};

class PurchaseScreenPresenter : public engine::Tracked {
 public:
  explicit PurchaseScreenPresenter(ProgressionProvider& provider);
  ~PurchaseScreenPresenter();
  engine::Event<> OnHowToEarnClickEvent;
  engine::Event<const PurchaseData&> OnOpenedEvent, OnClosedEvent;
  void Show(const PurchaseData& data);
  void Hide();
  bool IsPresented() const { return bool(_view); }

 private:
  void UpdateWarning();
  void Buy(const shop::ProductItemData& product);
  void OnProductAccepted(const shop::ProductItemData& product);

  ProgressionProvider& _provider;
  PurchaseData _purchaseData;
  engine::Ref<engine::Node> _view, _warning;
  std::unique_ptr<shop::UniteCurrencyPagePresenter> _packs;
  core::Subscriptions _listening;
};

}  // namespace pets
