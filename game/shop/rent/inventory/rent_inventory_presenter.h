#pragma once

#include <memory>
#include <vector>

#include "engine/anim/tween.h"
#include "engine/base/event.h"
#include "game/shop/rent/inventory/rent_inventory_category_presenter.h"

namespace engine {
class ScrollView;
}
namespace ui {
class AbstractRunnable;
}

namespace shop {

// The window of the inventory, made anew for each opening.
class RentInventoryPresenter : public engine::Tracked {
 public:
  explicit RentInventoryPresenter(const RentInventoryLinks& links) : _links(links) {}
  ~RentInventoryPresenter();

  engine::Event<RentInventoryType> OnBuyButtonClicked;
  engine::Event<> OnItemReceived, OnCloseEvent, OnUserCloseEvent;

  void Create();
  void Populate();
  void Show(RentInventoryType type);
  void ScrollTo(RentInventoryType type);
  void ScreenViewClose();  // it leaves, and says so

 private:
  void AddCategory(std::unique_ptr<RentInventoryCategoryPresenter> category, engine::Node& content);
  void OnHidden();

  const RentInventoryLinks& _links;
  std::vector<std::unique_ptr<RentInventoryCategoryPresenter>> _categories;
  engine::Ref<engine::Node> _screenView;
  engine::Ref<engine::ScrollView> _scroll;
  engine::Ref<ui::AbstractRunnable> _show, _hide;
  bool _isUserScreenClosed = false;
};

}  // namespace shop
