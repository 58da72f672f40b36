#pragma once
// Entries that lead into another feature: the shop, the wardrobe, the cards, the progression trees.

#include <optional>

#include "game/world/interactables/entries/simple_entries.h"

namespace shop {
class FoodList;
class UniteShopCategoryData;
}  // namespace shop
namespace state {
class MemeCardObject;
}

namespace world {

// It lies there until its card is collected.
class MemeCardInteraction : public TitledInteraction {
 public:
  MemeCardInteraction(core::WordIDs buttonText, state::MemeCardObject& card)
      : TitledInteraction(buttonText), _card(card) {}

  state::MemeCardObject& GetCard() const { return _card; }
  void Interact() override;
  void OnCreated() override;
  void OnEnabled() override;

 private:
  state::MemeCardObject& _card;
};

// Opens a vote of the community.
class VoteInteraction : public TitledInteraction {
 public:
  VoteInteraction(std::string placement, bool isZombies);
  void Interact() override;

 private:
  const std::string _placement;
  const bool _isZombies;
};

class ProgressionEntryInteraction : public engine::Component, public ISimpleInteraction {
 public:
  static constexpr const char* PlacementId = "interaction";

  explicit ProgressionEntryInteraction(core::ProgressionTypes type) : _type(type) {}
  core::ProgressionTypes Type() const { return _type; }
  std::string GetButtonText() const override;
  void Interact() override;

 private:
  core::ProgressionTypes _type;
};

// Opens a page of the shop.
class ShowcaseInteraction : public TitledInteraction {
 public:
  ShowcaseInteraction(core::WordIDs title, shop::UniteShopCategoryData* category)
      : TitledInteraction(title), _category(category) {}
  std::string eventSource = "cashier";
  void Interact() override;

 private:
  shop::UniteShopCategoryData* _category;
};

class SkinCustomizationInteraction : public TitledInteraction {
 public:
  // The player stands at `placement` while he dresses; `icon` is hidden meanwhile.
  SkinCustomizationInteraction(core::WordIDs title, engine::Node& placement, engine::Node& icon);

  std::string eventTitle;  // under which the press is reported
  void Interact() override;
  void RunInteraction();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void ShowIcon();

  engine::Ref<engine::Node> _placement, _icon;
};

class FoodShopInteraction : public engine::Component, public IFoodShopInteraction {
 public:
  FoodShopInteraction(const shop::FoodList& list, std::string placement)
      : _list(list), _placement(std::move(placement)) {}
  std::vector<shop::ProductItemData*> GetItems() const override;
  void Buy(shop::ProductItemData& product) override;

 private:
  const shop::FoodList& _list;
  std::string _placement;
};

// A podium whose offer shows itself to whoever looks at it.
class OfferInteraction : public engine::Component, public IOfferInteraction {
 public:
  static constexpr const char* Placement = "offer_3d";
  static constexpr float InteractionDelay = 10;  // seconds before it shows itself again

  void SetOffer(shop::ProductItemData* offer);
  bool TryShow() override;
  void OnEnabled() override { InitMenu(); }

 private:
  void InitMenu();

  shop::ProductItemData* _offer = nullptr;
  std::optional<float> _lastInteractionTime;
};

}  // namespace world
