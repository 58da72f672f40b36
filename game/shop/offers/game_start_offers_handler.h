#pragma once
// The offer that greets the player, before the day's gift.

#include <functional>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace shop {

class GameStartOffersData : public engine::Asset {
 public:
  std::vector<ProductItemData*> startSessionOffers;  // the first that may be shown
  void Fields(engine::Archive& a) override;
};

class GameStartOffersHandler : public engine::Tracked {
 public:
  // While it is closed no offer comes by itself: nobody who tests something else meets one.
  static inline bool isOpen = true;

  GameStartOffersHandler(ShopProvider& shop, const GameStartOffersData& data,
                         story::TutorialProvider& tutorial)
      : _shopProvider(shop), _data(data), _tutorialProvider(tutorial) {}
  // `onComplete`: it has closed, or there is none.
  void Starting(const std::function<void()>& onComplete);
  bool CanShow(const ProductItemData* product) const;

 private:
  ShopProvider& _shopProvider;
  const GameStartOffersData& _data;
  story::TutorialProvider& _tutorialProvider;
};

}  // namespace shop
