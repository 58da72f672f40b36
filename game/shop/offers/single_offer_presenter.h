#pragma once
// Shows one offer, once: loads its picture and its screen, and gives the game back when it is gone.

#include <functional>
#include <memory>
#include <string>

#include "engine/async/task.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/assets/local_asset_reference_creator.h"
#include "game/core/base/forward.h"

namespace shop {

class SingleOfferScreen;
class UniteContentPresenter;
class UnitePurchasesPresenter;

class SingleOfferPresenter : public engine::Tracked {
 public:
  SingleOfferPresenter(ShopProvider& shop, services::AdvertsProvider& adverts, const ProductItemData& data,
                       const core::TemplateReference& screen, state::EventMachine& events);
  virtual ~SingleOfferPresenter();

  // `onComplete`: it has gone, or never came.
  void Show(std::function<void()> onComplete, const std::string& placement);
  bool IsVisible() const { return _visible; }
  const ProductItemData& Data() const { return _data; }
  virtual void Dispose();

 private:
  static engine::Task<> Load(engine::Ref<SingleOfferPresenter> self, std::string placement);
  void Fill(SingleOfferScreen& screen, const engine::Sprite* cover, const std::string& placement);

  ShopProvider& _shopProvider;
  services::AdvertsProvider& _advertsProvider;
  const ProductItemData& _data;
  state::EventMachine& _eventMachine;
  core::LocalAssetReferenceCreator<SingleOfferScreen> _screenCreator;
  core::IconScope _cover{"SingleOffer"};
  std::unique_ptr<UniteContentPresenter> _contentListPresenter;
  std::unique_ptr<UnitePurchasesPresenter> _purchasesPresenter;
  bool _visible = false;
  std::function<void()> _onComplete;
};

}  // namespace shop
