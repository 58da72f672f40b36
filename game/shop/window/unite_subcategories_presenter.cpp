#include "game/shop/window/unite_subcategories_presenter.h"

#include <algorithm>

#include "engine/ui/pictures/sprite.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/windows/page.h"
#include "game/scene/objects/game_objects.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/state/counters/counters_provider.h"

namespace shop {

namespace pieces = core::pieces;

namespace {

constexpr float kAside = 80;  // clear of the tabs at the left; so stand the pages below

// "atlases/items#pistol" is the picture "items/pistol"; those of the icons go by their name alone.
std::string PictureOf(const UniteShopCategoryData& category) {
  std::string text = category.icon.Text();
  for (const char* beginning : {"atlases/icons#", "atlases/"}) {
    if (text.starts_with(beginning)) text.erase(0, std::string_view(beginning).size());
  }
  std::ranges::replace(text, '#', '/');
  return text;
}

}  // namespace

UniteSubcategoriesPresenter::UniteSubcategoriesPresenter(state::CountersProvider& counters,
                                                         engine::Node& container, Place place)
    : _counters(counters), _container(container), _place(place) {
  _counters.OnTotalChangedEvent.Add(this, [this](int) { ShowCounts(); });
}

bool UniteSubcategoriesPresenter::HasSubcategory(const UniteShopCategoryData& category,
                                                 const UniteShopCategoryData& part) {
  return std::ranges::find(category.subcategories, &part) != category.subcategories.end();
}

void UniteSubcategoriesPresenter::Populate(const std::vector<UniteShopCategoryData*>& categories) {
  DisposeView();
  if (categories.size() < 2) return;
  _categories = categories;
  std::vector<pieces::Tab> tabs;
  for (const UniteShopCategoryData* category : categories) {
    tabs.push_back({category->Key(), category->title, _place == Place::Side ? PictureOf(*category) : ""});
  }
  auto element = pieces::Tabs("Tabs", tabs, _place == Place::Side).Keep(_tabs);
  if (_place == Place::Side) {
    pieces::PageTabs(element).Build(*_container);
  } else {
    element.At(engine::Place::Top, kAside, core::PagePlan::kHead).Build(*_container);
  }
  for (auto& tab : _tabs->GetNode().Children()) {
    auto& box = tab->Require<engine::Box>();
    box.fitsHeight = false;
    box.SetSize({box.Size().x, std::max(box.Size().y, kTabHeight)});
  }
  _tabs->OnSelected.Add(this, &UniteSubcategoriesPresenter::OnTab);
  ShowCounts();
}

void UniteSubcategoriesPresenter::ShowCounts() {
  for (size_t i = 0; i < _categories.size() && _tabs; ++i)
    _tabs->SetCount(int(i), _counters.GetCountContains(_categories[i]->Key()));
}

// It writes the save, which would be felt at each tab.
void UniteSubcategoriesPresenter::Watch(const UniteShopCategoryData& category) {
  if (_counters.GetCountContains(category.Key()) > 0) _counters.WatchByLastId(category.Key());
}

void UniteSubcategoriesPresenter::Select(const UniteShopCategoryData& category) {
  for (size_t i = 0; i < _categories.size(); ++i) {
    if (_categories[i] != &category && !HasSubcategory(*_categories[i], category)) continue;
    _isSelecting = true;
    if (_tabs) _tabs->Select(int(i));
    _isSelecting = false;
    Watch(category);
    return;
  }
}

void UniteSubcategoriesPresenter::OnTab(int index) {
  if (_isSelecting) return;
  UniteShopCategoryData& category = *_categories[size_t(index)];
  Watch(category);
  OnCategorySelected(category);
}

void UniteSubcategoriesPresenter::DisposeView() {
  _categories.clear();
  _tabs.Clear();
  if (_container) scene::GameObjects::DeleteChildren(*_container);
}

}  // namespace shop
