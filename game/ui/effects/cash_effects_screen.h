#pragma once
// Floats a signed amount up towards the balances whenever money, gold or tokens change, each in a line of its own. It
// listens by itself. What changes below a window, as the full map, or has no line is shown in one sum later.

#include <map>

#include "game/core/screens/subscriptions.h"
#include "game/scene/objects/pool_handler.h"
#include "game/ui/effects/popup_text.h"

namespace engine {
class FeedbackPlayer;
}

namespace ui {

class CanvasCounter;

class CashEffectsScreen : public engine::Component {
 public:
  float cashEffectInDuration = 0.25f, cashEffectOutDuration = 0.7f;  // seconds
  float cashEffectInStartSize = 0.5f, cashEffectInFinishSize = 1.15f, cashEffectOutFinishSize = 0.9f;
  float cashEffectInStartAlpha = 0, cashEffectInFinishAlpha = 1, cashEffectOutFinishAlpha = 0;

  static CashEffectsScreen& Build(engine::Node& node);
  void Init(state::InventoryMachine& inventoryMachine);
  void EnableCanvas();
  void DisableCanvas();

  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override { _listening.Clear(); }

 private:
  struct Currency {
    const char* popupTemplate;
    int line;  // from the top
  };
  bool HasLine() const;
  void OnChange(const state::ItemObject* item, int amount);
  void ShowPopup(const Currency& currency, int amount);

  engine::Ref<state::InventoryMachine> _inventoryMachine;
  engine::Ref<CanvasCounter> _canvas;
  engine::Ref<engine::FeedbackPlayer> _cashFeedbacks;
  scene::PoolHandler<PopupText> _popupPool;
  std::map<const Currency*, int> _unseen;  // amounts
  int _running = 0, _lastLine = 0;         // of the pop-ups that fly
  core::Subscriptions _listening;
};

}  // namespace ui
