#pragma once
// The buttons of the features on the display. At most four stand in one row: shop, levels, pass, upgrades, each once
// it is open. What calls for a while (a giant, Verity, a sale, a gift) shares a fifth place, the newest on top.
//
// All are built hidden: a feature finds its button by name in core::DisplaySlots and switches it on. Keys reach only
// what is shown.

#include <vector>

#include "engine/ui/make.h"

namespace ui {

class FeatureDock : public engine::Component {
 public:
  static engine::make::Element Make(const std::vector<engine::make::Element>& features,
                                    const std::vector<engine::make::Element>& callers);
  // Its action's key is shown at it.
  static engine::make::Element Feature(const char* name, const char* icon, const char* action);
  static engine::make::Element Caller(const char* name, const char* icon);
  // Beside the balances; its text "Amount" says how many there are.
  static engine::make::Element SkinCoins();

  engine::Node& Row() const { return *_row; }
  void OnCreated() override;
  void OnLateUpdate() override;

 private:
  void ShowNewestCaller();
  engine::Ref<engine::Node> _row, _plate, _callers;
  std::vector<engine::Ref<engine::Node>> _calling;  // the newest last
  int _isLong = -1;                                 // of the screen; -1: not looked yet
};

}  // namespace ui
