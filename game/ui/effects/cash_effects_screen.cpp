#include "game/ui/effects/cash_effects_screen.h"

#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/palette.h"
#include "game/core/text/strings.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/ui/effects/screen_effect.h"
#include "game/ui/screens/screen_row.h"

namespace ui {
namespace {

namespace make = engine::make;
using engine::Lerp;
using engine::Node;
using engine::Vec2;

void BuildPopup(Node& node, const char* icon) {
  PopupText::BuildInto(node, make::Row(8)
                                 .At(engine::Place::RightTop)
                                 .With(make::Text("", "shout").FontSize(48).OneLine(), make::Icon(icon, 56)));
}
ENGINE_TEMPLATE("ui/cash_popup", [](Node& node) { BuildPopup(node, "money"); });
ENGINE_TEMPLATE("ui/gold_popup", [](Node& node) { BuildPopup(node, "gold"); });
ENGINE_TEMPLATE("ui/token_popup", [](Node& node) { BuildPopup(node, "token"); });

const ScreenRow<CashEffectsScreen> row("CashEffectsScreen",
                                       [](scene::GamePlayHandler& game, CashEffectsScreen& self) {
                                         self.Init(*game.InventoryMachine);
                                       });

}  // namespace

CashEffectsScreen& CashEffectsScreen::Build(Node& node) {
  auto& self = node.AddComponent<CashEffectsScreen>();
  make::Screen("Cash", core::CanvasOrder::kEffects)
      .Component<CanvasCounter>()
      .Keep(self._canvas)
      .Component<engine::FeedbackPlayer>(std::string("ui/cash"))
      .Keep(self._cashFeedbacks)
      .Build(node);
  self._canvas->Reset();
  return self;
}

void CashEffectsScreen::Init(state::InventoryMachine& inventoryMachine) {
  _popupPool.SetDefaultParent(&_canvas->GetNode());
  _inventoryMachine = inventoryMachine;
  if (IsActive()) OnEnabled();
}

void CashEffectsScreen::EnableCanvas() { _canvas->In(); }
void CashEffectsScreen::DisableCanvas() { _canvas->Out(); }

void CashEffectsScreen::OnEnabled() {
  if (!_inventoryMachine) return;
  _canvas->Reset();
  engine::TheTweens().StopAll(*this);
  _popupPool.ReleaseAll();
  _unseen.clear();
  state::InventoryState& inventory = _inventoryMachine->State;
  _listening.Add(inventory.OnCreatedEvent,
                 [this](state::InventorySlot& slot) { OnChange(slot.Item, slot.Amount); });
  _listening.Add(inventory.OnChangedEvent,
                 [this](state::InventorySlot& slot, int by) { OnChange(slot.Item, by); });
}

void CashEffectsScreen::OnChange(const state::ItemObject* item, int amount) {
  // Below the balances and what he holds: further left the phone may lie.
  static constexpr Currency kCash{"ui/cash_popup", {-152, -420}, {-152, -356}, {-152, -292}};
  static constexpr Currency kGold{"ui/gold_popup", {-152, -548}, {-152, -484}, {-152, -420}};
  static constexpr Currency kTokens{"ui/token_popup", {-152, -484}, {-152, -420}, {-152, -356}};
  const Currency* currency = item == _inventoryMachine->GetMoneyItem()   ? &kCash
                             : item == _inventoryMachine->GetGoldItem()  ? &kGold
                             : item == _inventoryMachine->GetTokenItem() ? &kTokens
                                                                         : nullptr;
  if (!currency) return;
  if (core::IsGameCovered())
    _unseen[currency] += amount;
  else
    ShowPopup(*currency, amount);
}

void CashEffectsScreen::OnUpdate() {
  if (_unseen.empty() || core::IsGameCovered()) return;
  for (const auto& [currency, amount] : std::exchange(_unseen, {}))
    if (amount != 0) ShowPopup(*currency, amount);
}

// In a pause it still comes, moves out and ends; only its fading waits.
void CashEffectsScreen::ShowPopup(const Currency& currency, int amount) {
  EnableCanvas();
  auto& item = _popupPool.Pool(std::string(currency.popupTemplate));
  PopupText& popup = item.GetItem();
  popup.GetLabel().SetText(core::Strings::FormatAmountSigned(amount));
  popup.GetLabel().color =
      amount > 0 ? core::Palette::MoneyPositiveColor : core::Palette::ResourceNegativeColor;
  _cashFeedbacks->PlayFeedbacks();

  auto arrive = [this, &popup, &currency](float share) {
    popup.GetCanvasGroup().alpha = Lerp(cashEffectInStartAlpha, cashEffectInFinishAlpha, share);
    SetSize(popup.GetNode(), Lerp(cashEffectInStartSize, cashEffectInFinishSize, share));
    popup.GetRectTransform().SetPosition(Vec2::Lerp(currency.initPosition, currency.inPosition, share));
  };
  auto fade = [this, &popup](float share) {
    popup.GetCanvasGroup().alpha = Lerp(cashEffectInFinishAlpha, cashEffectOutFinishAlpha, share);
    SetSize(popup.GetNode(), Lerp(cashEffectInFinishSize, cashEffectOutFinishSize, share));
  };
  auto rise = [&popup, &currency](float share) {
    popup.GetRectTransform().SetPosition(Vec2::Lerp(currency.inPosition, currency.outPosition, share));
  };
  auto leave = [this, &item, fade, rise] {
    engine::Tween fading = engine::TheTweens().Run(this, fade, {.duration = cashEffectOutDuration});
    auto end = [this, &item, fading]() mutable {
      fading.Stop();  // or after a pause it would fade whoever has the pop-up next
      DisableCanvas();
      item.Release();
    };
    engine::TheTweens().Run(this, rise,
                            {.duration = cashEffectOutDuration, .unscaled = true, .onComplete = end});
  };
  arrive(0);
  engine::TheTweens().Run(this, arrive,
                          {.duration = cashEffectInDuration, .unscaled = true, .onComplete = leave});
}

}  // namespace ui
