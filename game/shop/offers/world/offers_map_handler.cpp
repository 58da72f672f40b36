#include "game/shop/offers/world/offers_map_handler.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/render/world_bounds.h"
#include "engine/ui/make.h"
#include "game/core/device/weak_profile.h"
#include "game/core/text/strings.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/player/player_handler.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/ui/world/camera_faced_sticker.h"
#include "game/world/interactables/entries/feature_entries.h"
#include "game/world/things/things_builder.h"

namespace shop {

using engine::Node;
using engine::Ref;
using engine::Vec3;

OffersMapHandler::OffersMapHandler(core::ICoroutineHandler& coroutines, state::InventoryMachine& inventory,
                                   OfferMapView& map, const ShopData& data)
    : _inventory(inventory), _map(map), _data(data), _worker(&coroutines, data.podiumOffersWorker) {
  _worker.SetProcessCallback([self = Ref(this)] { return self ? Process(self) : engine::Routine(); });
}
OffersMapHandler::~OffersMapHandler() { Dispose(); }

void OffersMapHandler::Init(player::PlayerHandler& playerHandler) {
  for (auto& position : _map->Positions) {
    auto place = std::make_unique<OfferMapPlace>();
    place->Index = _places.size();
    place->Pose = {position->Position(), position->Rotation()};
    _places.push_back(std::move(place));
  }
  RefreshProducts();
  _playerHandler = &playerHandler;
}

void OffersMapHandler::Starting() {
  if (!_disposed) _worker.Start();
}

void OffersMapHandler::Dispose() {
  if (std::exchange(_disposed, true)) return;
  _worker.Stop();
  ReleaseAll();
}

void OffersMapHandler::RefreshProducts() {
  _products.clear();
  for (const ProductItemData* product : _data.podiumOffersProducts) {
    if (product->HasOffer() && !product->offer->inWorldPreviews.empty() &&
        !_inventory.HasPersistentItem(product->offer->mainProductItem))
      _products.push_back(product);
  }
}

// --- near and far ---

engine::Routine OffersMapHandler::Process(Ref<OffersMapHandler> self) {
  if (self->_disposed) co_return;
  self->RefreshProducts();
  if (self->_products.empty()) {  // he has them all
    self->ReleaseAll();
    self->_worker.Stop();
    co_return;
  }
  for (auto& place : self->_places) {
    if (place->IsLoading) continue;
    const float now = engine::TheClock().Time();
    const float distance = Vec3::Distance(place->Pose.position, self->_playerHandler->GetPosition());
    if (distance > self->_data.podiumSpawnDistance) {
      if (place->Busy && now > place->LastTouch + self->_data.podiumDespawnDelaySeconds) Release(*place);
    } else if (place->Busy) {
      place->LastTouch = now;
    } else {
      engine::Task<> placing = Place(self, place.get());
      npc::SpawnTasks::Observe(placing);
      co_yield engine::Wait::For(placing);
      co_yield engine::Wait::Frame();
      if (!self || self->_disposed) co_return;
    }
  }
}

engine::Task<> OffersMapHandler::Place(Ref<OffersMapHandler> self, OfferMapPlace* place) {
  self->RefreshProducts();
  if (self->_products.empty()) co_return;
  place->Busy = place->IsLoading = true;
  place->LastTouch = engine::TheClock().Time();
  place->Product = self->_products[place->Index % self->_products.size()];
  bool isLoaded = false;
  std::exception_ptr error;
  try {
    isLoaded = co_await Load(self, place);
  } catch (...) {
    error = std::current_exception();
  }
  if (!self) co_return;  // and the place with it
  place->IsLoading = false;
  if (!isLoaded) Release(*place);
  if (error) std::rethrow_exception(error);
}

engine::Task<bool> OffersMapHandler::Load(Ref<OffersMapHandler> self, OfferMapPlace* place) {
  constexpr float kLeast = 2, kMost = 6;  // m long
  constexpr float kLow = 1,
                  kHigh = 0.9f;  // m: what is lower than this floats so high, or nobody would see it
  const ProductItemData& product = *place->Product;
  const auto& previews = product.offer->inWorldPreviews;
  const int choice = core::WeakProfile::IsActive() ? 0 : engine::TheRandom().Range(0, int(previews.size()));
  // Held here too: the handler may go while they load.
  const auto podium = place->Podium = std::make_shared<Creator>(self->_data.podiumTemplate);
  const auto thing = place->Model = std::make_shared<Creator>(previews[size_t(choice)]);
  Node* made = co_await podium->InstantiateAsync({.pose = place->Pose});
  const auto isOver = [&self] { return !self || self->_disposed; };
  if (isOver() || !made) co_return false;
  const Ref<OfferPodiumView> view(made->Require<OfferPodiumView>());
  view->Interaction->SetOffer(const_cast<ProductItemData*>(&product));
  view->Title->SetText(self->TitleOf(product));
  co_await engine::NextFrame();
  if (isOver() || !view || !view->Container) co_return false;
  Node* model = co_await thing->InstantiateAsync({.parent = view->Container.Get()});
  if (isOver() || !view || !view->Container || !model) co_return false;
  model->SetLocalPose({}, {});
  const Vec3 size = engine::WorldBoundsBelow(*model).Size();
  const float length = std::max({size.x, size.y, size.z, 0.1f});
  const float scale = std::clamp(length, kLeast, kMost) / length;
  view->Container->SetLocalScale(Vec3::One() * scale);
  if (size.y * scale < kLow) view->Container->SetLocalPosition({0, kHigh, 0});
  place->LastTouch = engine::TheClock().Time();
  co_return true;
}

std::string OffersMapHandler::TitleOf(const ProductItemData& product) const {
  auto emoji = std::ranges::find(_data.offerTagToEmojiMap, product.offer->tag, &TagEmoji::tag);
  return (emoji != _data.offerTagToEmojiMap.end() ? core::Strings::Emoji(emoji->emoji) : "") +
         product.offer->Theme();
}

void OffersMapHandler::ReleaseAll() {
  for (auto& place : _places) {
    if (!place->IsLoading || _disposed) Release(*place);
  }
}

void OffersMapHandler::Release(OfferMapPlace& place) {
  place.Busy = false;
  place.Product = nullptr;
  if (const auto model = std::exchange(place.Model, nullptr)) model->Release();
  if (const auto podium = std::exchange(place.Podium, nullptr)) podium->Release();
}

// --- how it looks: the round step is the city's own ---

static void BuildPodium(Node& node) {
  constexpr float kTitle = 3.1f;  // m
  node.AddComponent<engine::BoxCollider>(Vec3(3, 2, 3), Vec3(0, 1, 0));
  world::AddMenu(node, core::MenuType::OfferInteraction, world::OfferInteraction::Placement);
  auto& view = node.AddComponent<OfferPodiumView>();
  view.Interaction = node.AddComponent<world::OfferInteraction>();
  Node& stage = Node::Create("Stage", &node);
  world::KeepTurning(stage);
  view.Container = Node::Create("Container", &stage);
  Node& sign = Node::Create("Title", &node);
  auto& sticker = sign.AddComponent<ui::CameraFacedSticker>();
  sticker.startTarget = node;
  sticker.offset = kTitle;
  ui::FacingSheet("Sheet", 600, 120, 0.008f)
      .With(
          engine::make::Text("", "banner").FontSize(72).Fill().Align(engine::Place::Center).Keep(view.Title))
      .Build(sign);
}
ENGINE_TEMPLATE("shop/podium", BuildPodium);

}  // namespace shop
