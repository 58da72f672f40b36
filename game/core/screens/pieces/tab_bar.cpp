/*
 * Keeps the choice as an index in the order of the AddTab calls, and after a change Show sets all
 * styles and pages anew. A tab has to be added before SetPage, SetCount or SetAlert names it, as
 * at() throws otherwise.
 */
#include "game/core/screens/pieces/tab_bar.h"

#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "game/core/screens/pieces/signs.h"

namespace core {

void TabBar::AddTab(engine::Button& button) {
  button.OnClick.Add(this, [this, index = int(_tabs.size())] { Select(index); });
  _tabs.push_back({button, {}});
  Show();
}

void TabBar::SetPage(int index, engine::Node& page) {
  _tabs.at(size_t(index)).page = page;
  Show();
}

void TabBar::Select(int index) {
  if (index == _selected || index < 0 || index >= int(_tabs.size())) return;
  // The choice and the pages change before OnSelected, so its listeners already find the new
  // state.
  _selected = index;
  Show();
  OnSelected(index);
}

void TabBar::SetCount(int index, int count) {
  pieces::SetCount(_tabs.at(size_t(index)).button->GetNode(), count);
}
void TabBar::SetAlert(int index, bool alert) {
  pieces::SetAlert(_tabs.at(size_t(index)).button->GetNode(), alert);
}

void TabBar::Show() {
  for (size_t i = 0; i < _tabs.size(); ++i) {
    bool chosen = int(i) == _selected;
    _tabs[i].button->SetStyle(engine::TheLook().Button(chosen ? "chosen tab" : "tab"));
    if (_tabs[i].page) _tabs[i].page->SetActive(chosen);
  }
}

}  // namespace core
