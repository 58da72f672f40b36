#pragma once
// A row of buttons of which one is chosen; the first at the start. pieces::Tabs builds it.

#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace engine {
class Button;
}

namespace core {

class TabBar : public engine::Component {
 public:
  engine::Event<int> OnSelected;  // only when it is another one

  void AddTab(engine::Button& button);
  // The page is shown while its tab is chosen.
  void SetPage(int index, engine::Node& page);
  void Select(int index);
  // On the tab's corner: how much waits there, and a dot that calls him.
  void SetCount(int index, int count);
  void SetAlert(int index, bool alert);
  int Selected() const { return _selected; }

 private:
  struct Tab {
    engine::Ref<engine::Button> button;
    engine::Ref<engine::Node> page;
  };
  void Show();

  std::vector<Tab> _tabs;
  int _selected = 0;
};

}  // namespace core
