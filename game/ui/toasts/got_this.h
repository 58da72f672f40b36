#pragma once
// "You have got this": cards and one button, over everything else. Whoever gives several things at once, or while
// another list is still open, needs no care: they wait in a queue.
//
//   ui::GotThis::Show({.gifts = {{.icon = item->Icon(), .amount = "60", .name = item->GetNameTranslation()}}});
//
// It only shows. Give first, or a kill loses the gift.

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/screens/pieces/rarity.h"

namespace ui {

class GotThis : public engine::Component {
 public:
  struct Gift {
    core::IconSource icon;
    std::string sprite = {};  // in place of the icon: a picture by its name, as "money"
    std::string amount = {}, name = {};
    core::Rarity rarity = core::Rarity::Common;
  };
  struct List {
    std::vector<Gift> gifts;
    std::string title = {};              // empty: "You have got this!"
    std::function<void()> onTaken = {};  // after its button; not when the scene ends before
  };
  static void Show(List list);
  static bool IsOpen();

 private:
  void Open();
  void Take();
  std::vector<List> _queue;  // the first one is open
  engine::Ref<engine::Node> _screen;
  core::IconScope _icons{"GotThis"};
};

}  // namespace ui
