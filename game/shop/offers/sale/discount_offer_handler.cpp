// The sale in the city: an arch over a street tells of it, and whoever walks or drives through begins it.

#include "game/shop/offers/sale/discount_offer_handler.h"
#include "engine/content/content.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/assets/instantiate.h"
#include "game/core/assets/play_sound.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/shop/offers/discount_offer_group_data.h"
#include "game/shop/offers/discount_offer_provider.h"
#include "game/state/events/event_machine.h"
#include "game/ui/world/camera_faced_sticker.h"
#include "game/world/city/city.h"
#include "game/world/things/things_builder.h"

namespace shop {

using engine::Node;
using engine::Vec3;

void DiscountAttractor::OnUpdate() {
  constexpr float kAside = 100;  // m
  const Node* body = _playerHandler ? _playerHandler->GetBodyTransform() : nullptr;
  if (!body) return;
  const Vec3 place = GetNode().ToLocal(body->Position());
  if (place.z < 0 || place.z > DistanceReaction || std::fabs(place.x) > kAside) return;
  core::PlaySound("sounds/sale arch");
  _events->FireDiscountDiamondReceived();
  GetNode().Destroy();
}

DiscountOfferHandler::DiscountOfferHandler(DiscountOfferProvider& offers,
                                           const DiscountOfferSceneBindings& places,
                                           player::PlayerHandler& playerHandler, state::EventMachine& events)
    : _offers(offers), _places(places), _playerHandler(playerHandler), _events(events) {
  _listening.Add(offers.OnInitializedEvent, this, &DiscountOfferHandler::Starting);
}

void DiscountOfferHandler::Starting() {
  const DiscountOfferDataProvider& data = _offers.GetDataProvider();
  const DiscountOfferGroupData* group = data.HasOffer() ? data.GetOffer() : nullptr;
  if (!group) return;
  const auto at = [](const Node& node) {
    return engine::Placement{.pose = {node.Position(), node.Rotation()}};
  };
  if (!data.IsEventActivated() && !_attractor && group->attractionTemplate) {
    _attractor = core::Instantiate<DiscountAttractor>(*group->attractionTemplate, at(*_places.offerPosition));
    _attractor->Initialize(_playerHandler, _events);
    OnAttractorSpawnedEvent(*group);
  }
  if (_banner || !group->bannerTemplate) return;
  _banner = core::Instantiate<DiscountWorldBannerView>(*group->bannerTemplate, at(*_places.bannerPosition));
  const int percent = data.GetDiscountPercent();
  for (engine::Label* title : _banner->GetNode().GetBelow<engine::Label>(true))
    title->SetText(core::Ln::Get(group->bannerTitle, percent));
}

// --- how it looks ---

static void BuildArch(Node& node) {
  node.AddComponent<DiscountWorldBannerView>();
  world::AddPart(node, "SaleArch", {});
  // Below the board, for both ways of the street.
  Node& line = Node::Create("Line", &node);
  auto& sticker = line.AddComponent<ui::CameraFacedSticker>();
  sticker.startTarget = node;
  sticker.offset = 4.9f;
  ui::FacingSheet("Sheet", 1500, 110, 0.0065f)
      .With(engine::make::Text("", "banner").FontSize(84).Fill().Align(engine::Place::Center))
      .Build(line);
}
ENGINE_TEMPLATE("shop/sale_arch", BuildArch);

static void BuildAttractor(Node& node) {
  node.AddComponent<DiscountAttractor>();
  Node& ray = world::AddPart(node, "LightShaft", {0, 0, 0.9f},
                             {.color = engine::Color::Hex(0xFF5FA2).WithAlpha(0.5f)});
  ray.Require<engine::MeshRenderer>().castsShadow = false;
  ray.SetLocalScale({1, 0.4f, 1});  // it ends below the arch's words
  world::KeepTurning(world::AddPart(node, "HintMark", {0, 2, 0.9f}));
}
ENGINE_TEMPLATE("shop/sale_attractor", BuildAttractor);

// --- in the scene ---

static const scene::ScenePart part("Sale", [](scene::SceneBuild& build) {
  const world::Place& place = build.city.Find("sale_arch");
  Node& node = build.Add("SaleArchPlace");
  node.SetPose(place.position, engine::Quat::Yaw(place.yaw));
  build.game.Bind(DiscountOfferSceneBindings{node, node});
});

static const scene::SceneObject<DiscountOfferHandler> row(
    "DiscountOfferHandler", [](scene::GamePlayHandler& game) {
      return std::make_unique<DiscountOfferHandler>(*game.ProviderContainer->DiscountOfferProvider,
                                                    game.Bindings<DiscountOfferSceneBindings>(),
                                                    *game.PlayerHandler, *game.EventMachine);
    });

}  // namespace shop
