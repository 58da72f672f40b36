#pragma once
// A list that makes one item for each model, as the children of its own node. Nothing is reused.
//
//   class AmmoRow : public engine::Component, public IListItemView<WeaponObject*, AmmoPage*> { ... };
//   make::Column().Component<UniListView>(AmmoRowElement()).Keep(_list)
//   _list->Init(weapons, this);

#include <any>
#include <type_traits>
#include <vector>

#include "engine/ui/make.h"

namespace ui {

// Of a model, or of a model and what all items of the list share.
template <class Model, class... Context>
class IListItemView {
 public:
  virtual ~IListItemView() = default;
  virtual void Init(Model model, Context... context) = 0;
};

class UniListView : public engine::Component {
 public:
  explicit UniListView(engine::make::Element itemTemplate) : _itemTemplate(std::move(itemTemplate)) {}
  // Shown by Clear, hidden by Add. It must not lie below this node.
  engine::Ref<engine::Node> emptyMock;

  template <class Model, class... Context>
  std::vector<engine::Node*> Init(const std::vector<Model>& models, Context... context) {
    Clear();
    std::vector<engine::Node*> items;
    for (const Model& model : models) items.push_back(&Add(model, context...));
    return items;
  }

  // Each model at most once.
  template <class Model, class... Context>
  engine::Node& Add(Model model, Context... context) {
    engine::Node& item = _itemTemplate.Build(GetNode());
    _items.push_back({model, item});
    if (auto* view = item.GetComponent<IListItemView<Model, Context...>>()) {
      view->Init(model, context...);
    } else if (auto* plain = item.GetComponent<IListItemView<Model>>()) {
      plain->Init(model);
    }
    if (emptyMock) emptyMock->SetActive(false);
    return item;
  }

  template <class Model>
  Model GetModel(const engine::Node& item) const {
    for (const Entry& entry : _items) {
      if (auto* model = std::any_cast<Model>(&entry.model); model && entry.item == &item) return *model;
    }
    throw engine::InvalidOperation("List View doesn't contain item with certain model type (TModel)");
  }

  template <class Model>
  void Remove(const Model& model) {
    std::erase_if(_items, [&](const Entry& entry) {
      auto* listed = std::any_cast<Model>(&entry.model);
      bool found = listed && *listed == model;
      if (found && entry.item) entry.item->Destroy();
      return found;
    });
  }

  void Clear() {
    for (auto& child : GetNode().Children()) child->Destroy();
    _items.clear();
    if (emptyMock) emptyMock->SetActive(true);
  }

  template <class View>
  std::vector<View*> GetList() const {
    std::vector<View*> views;
    for (const Entry& entry : _items) {
      if (View* view = entry.item ? entry.item->GetComponent<View>() : nullptr) views.push_back(view);
    }
    return views;
  }

 private:
  struct Entry {
    std::any model;
    engine::Ref<engine::Node> item;
  };
  engine::make::Element _itemTemplate;
  std::vector<Entry> _items;
};

}  // namespace ui
