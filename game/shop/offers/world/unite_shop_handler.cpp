// The shop's part of the city: the podiums of its offers. Its window holds the player and the picture by itself.

#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/offers/world/offers_map_handler.h"
#include "game/world/city/city.h"

namespace shop {
namespace {

class UniteShopHandler : public engine::Tracked {
 public:
  explicit UniteShopHandler(scene::GamePlayHandler& game)
      : _podiums(game, *game.InventoryMachine, *game.Bindings<UniteShopBindings>().OfferMapView,
                 game.ProviderContainer->ShopProvider->GetData()) {}
  void Init(player::PlayerHandler& player) { _podiums.Init(player); }
  void Starting() { _podiums.Starting(); }
  void Dispose() { _podiums.Dispose(); }

 private:
  OffersMapHandler _podiums;
};

const scene::ScenePart part("OfferPodiums", [](scene::SceneBuild& build) {
  engine::Node& root = build.Add("OfferPodiums");
  auto& map = root.AddComponent<OfferMapView>();
  std::vector<const world::Place*> places = build.city.FindAll(world::PlaceKind::OfferPodium);
  std::ranges::sort(places, {}, &world::Place::id);
  for (const world::Place* place : places) {
    engine::Node& node = engine::Node::Create(place->name, &root);
    node.SetPose(place->position, engine::Quat::Yaw(place->yaw));
    map.Positions.emplace_back(node);
  }
  build.game.Bind(UniteShopBindings{map});
});

const scene::SceneObject<UniteShopHandler> row(
    "UniteShopHandler", [](scene::GamePlayHandler& game) { return std::make_unique<UniteShopHandler>(game); },
    [](scene::GamePlayHandler& game, UniteShopHandler& self) { self.Init(*game.PlayerHandler); });

}  // namespace
}  // namespace shop
