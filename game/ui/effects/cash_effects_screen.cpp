/*
 * Shows every change of money, gold or tokens in the inventory as a signed amount that flies up
 * and fades within about a second. Init hands over the inventory, and OnEnabled subscribes to it.
 * From there OnChange either shows an amount at once or adds it to _unseen, which OnUpdate empties
 * as soon as the game is uncovered and a line is free. ShowPopup takes a line through _running and
 * _lastLine, and the end of its last tween gives it back.
 */
#include "game/ui/effects/cash_effects_screen.h"

#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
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
  // The text is empty here, since ShowPopup sets it anew at every use.
  PopupText::BuildInto(node, make::Row(8)
                                 .At(engine::Place::RightTop)
                                 .With(make::Text("", "shout").FontSize(48).OneLine(), make::Icon(icon, 56)));
}
// These names must match the popupTemplate of the currencies in OnChange.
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
  // If the component was enabled before this call, OnEnabled had no inventory and returned at
  // once, so it runs again here.
  if (IsActive()) OnEnabled();
}

void CashEffectsScreen::EnableCanvas() { _canvas->In(); }
void CashEffectsScreen::DisableCanvas() { _canvas->Out(); }

void CashEffectsScreen::OnEnabled() {
  if (!_inventoryMachine) return;
  _running = 0;
  _canvas->Reset();
  // The tweens stop before the pop-ups go back to the pool, because their functions hold
  // references to them.
  engine::TheTweens().StopAll(*this);
  _popupPool.ReleaseAll();
  _unseen.clear();
  state::InventoryState& inventory = _inventoryMachine->State;
  // A new slot had nothing before, so its whole amount is the change; a changed slot tells the
  // difference itself.
  _listening.Add(inventory.OnCreatedEvent,
                 [this](state::InventorySlot& slot) { OnChange(slot.Item, slot.Amount); });
  _listening.Add(inventory.OnChangedEvent,
                 [this](state::InventorySlot& slot, int by) { OnChange(slot.Item, by); });
}

void CashEffectsScreen::OnChange(const state::ItemObject* item, int amount) {
  // Static, because _unseen keeps the addresses of these as its keys long after the call has
  // ended.
  static constexpr Currency kCash{"ui/cash_popup", 0}, kTokens{"ui/token_popup", 1},
      kGold{"ui/gold_popup", 1};
  const Currency* currency = item == _inventoryMachine->GetMoneyItem()   ? &kCash
                             : item == _inventoryMachine->GetGoldItem()  ? &kGold
                             : item == _inventoryMachine->GetTokenItem() ? &kTokens
                                                                         : nullptr;
  if (!currency) return;
  if (core::IsGameCovered() || !HasLine())
    _unseen[currency] += amount;
  else
    ShowPopup(*currency, amount);
}

void CashEffectsScreen::OnUpdate() {
  if (_unseen.empty() || core::IsGameCovered()) return;
  // Each pop-up may take the last line, so HasLine is asked before every entry. Gains and losses
  // cancel out: +50 and -50 below a window leave 0, which is erased without a pop-up.
  for (auto next = _unseen.begin(); next != _unseen.end() && HasLine(); next = _unseen.erase(next))
    if (next->second != 0) ShowPopup(*next->first, next->second);
}

bool CashEffectsScreen::HasLine() const {
  constexpr int kLines = 2;  // below them is the right thumb
  return _running == 0 || _lastLine + 1 < kLines;
}

// In a pause it still comes, moves out and ends; only its fading waits.
void CashEffectsScreen::ShowPopup(const Currency& currency, int amount) {
  // All rise alike, so whoever comes later and starts lower never meets those before him. They end below the features and
  // who calls; a long phone has him beside the row.
  constexpr float kLine = 64, kRise = 32;  // units
  _lastLine = _running++ == 0 ? currency.line : std::max(currency.line, _lastLine + 1);
  const Vec2 end(-core::ScreenPlan::kMargin, (core::IsLongPhone() ? -408 : -512) - kLine * float(_lastLine)),
      middle = end - Vec2(0, kRise), start = middle - Vec2(0, kRise);

  EnableCanvas();
  auto& item = _popupPool.Pool(std::string(currency.popupTemplate));
  PopupText& popup = item.GetItem();
  popup.GetLabel().SetText(core::Strings::FormatAmountSigned(amount));
  popup.GetLabel().color =
      amount > 0 ? core::Palette::MoneyPositiveColor : core::Palette::ResourceNegativeColor;
  _cashFeedbacks->PlayFeedbacks();

  auto arrive = [this, &popup, start, middle](float share) {
    popup.GetCanvasGroup().alpha = Lerp(cashEffectInStartAlpha, cashEffectInFinishAlpha, share);
    SetSize(popup.GetNode(), Lerp(cashEffectInStartSize, cashEffectInFinishSize, share));
    popup.GetRectTransform().SetPosition(Vec2::Lerp(start, middle, share));
  };
  auto fade = [this, &popup](float share) {
    popup.GetCanvasGroup().alpha = Lerp(cashEffectInFinishAlpha, cashEffectOutFinishAlpha, share);
    SetSize(popup.GetNode(), Lerp(cashEffectInFinishSize, cashEffectOutFinishSize, share));
  };
  auto rise = [&popup, middle, end](float share) {
    popup.GetRectTransform().SetPosition(Vec2::Lerp(middle, end, share));
  };
  // Fading and rising are two tweens because they follow different clocks. The release hangs on
  // the rise, which runs in unscaled time and so ends even in a pause.
  auto leave = [this, &item, fade, rise] {
    engine::Tween fading = engine::TheTweens().Run(this, fade, {.duration = cashEffectOutDuration});
    auto release = [this, &item, fading]() mutable {
      --_running;
      fading.Stop();  // or after a pause it would fade whoever has the pop-up next
      DisableCanvas();
      item.Release();
    };
    engine::TheTweens().Run(this, rise,
                            {.duration = cashEffectOutDuration, .unscaled = true, .onComplete = release});
  };
  // Set before the first step of the tween, as a pop-up from the pool may still have the place,
  // size and alpha of its last flight.
  arrive(0);
  engine::TheTweens().Run(this, arrive,
                          {.duration = cashEffectInDuration, .unscaled = true, .onComplete = leave});
}

}  // namespace ui
