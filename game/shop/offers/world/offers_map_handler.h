#pragma once
// Podiums in the city with a real thing on each that is on offer. One stands there while the player is near, and only
// what he does not own yet.

#include <memory>
#include <vector>

#include "engine/async/task.h"
#include "engine/scene/component.h"
#include "engine/ui/text/label.h"
#include "game/core/assets/local_asset_go_reference_creator.h"
#include "game/core/base/forward.h"
#include "game/core/time/worker.h"

namespace player {
class PlayerHandler;
}
namespace world {
class OfferInteraction;
}

namespace shop {

class OfferMapView : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Node>> Positions;
};
struct UniteShopBindings {
  engine::Ref<shop::OfferMapView> OfferMapView;
};

class OfferPodiumView : public engine::Component {
 public:
  engine::Ref<world::OfferInteraction> Interaction;
  engine::Ref<engine::Node> Container;  // of the thing
  engine::Ref<engine::Label> Title;
};

class OffersMapHandler : public engine::Tracked {
 public:
  OffersMapHandler(core::ICoroutineHandler& coroutines, state::InventoryMachine& inventory, OfferMapView& map,
                   const ShopData& data);
  ~OffersMapHandler();
  void Init(player::PlayerHandler& playerHandler);
  void Starting();
  void Dispose();

 private:
  using Creator = core::LocalAssetGOReferenceCreator;
  struct OfferMapPlace {
    size_t Index = 0;
    bool Busy = false, IsLoading = false;
    engine::Pose Pose;
    float LastTouch = 0;  // game time
    const ProductItemData* Product = nullptr;
    std::shared_ptr<Creator> Podium, Model;
  };

  static engine::Routine Process(engine::Ref<OffersMapHandler> self);
  static engine::Task<> Place(engine::Ref<OffersMapHandler> self, OfferMapPlace* place);
  static engine::Task<bool> Load(engine::Ref<OffersMapHandler> self, OfferMapPlace* place);
  void RefreshProducts();
  std::string TitleOf(const ProductItemData& product) const;
  void ReleaseAll();
  static void Release(OfferMapPlace& place);

  state::InventoryMachine& _inventory;
  engine::Ref<OfferMapView> _map;
  const ShopData& _data;
  core::Worker _worker;
  player::PlayerHandler* _playerHandler = nullptr;
  std::vector<std::unique_ptr<OfferMapPlace>> _places;
  std::vector<const ProductItemData*> _products;
  bool _disposed = false;
};

}  // namespace shop
