#pragma once

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/screens/subscriptions.h"

namespace player {
class PlayerHandler;
}
namespace state {
class EventMachine;
}

namespace shop {

class DiscountOfferGroupData;
class DiscountOfferProvider;

struct DiscountOfferSceneBindings {
  engine::Ref<engine::Node> offerPosition, bannerPosition;
};

// A slab across the whole street, at any height.
class DiscountAttractor : public engine::Component {
 public:
  static constexpr float DistanceReaction = 1.8f;  // m
  void Initialize(player::PlayerHandler& playerHandler, state::EventMachine& events) {
    _playerHandler = &playerHandler, _events = &events;
  }
  void OnUpdate() override;

 private:
  player::PlayerHandler* _playerHandler = nullptr;
  state::EventMachine* _events = nullptr;
};

class DiscountWorldBannerView : public engine::Component {};

class DiscountOfferHandler : public engine::Tracked {
 public:
  DiscountOfferHandler(DiscountOfferProvider& offers, const DiscountOfferSceneBindings& places,
                       player::PlayerHandler& playerHandler, state::EventMachine& events);
  engine::Event<const DiscountOfferGroupData&> OnAttractorSpawnedEvent;
  void Starting();
  void Dispose() { _listening.Clear(); }

 private:
  DiscountOfferProvider& _offers;
  const DiscountOfferSceneBindings _places;
  player::PlayerHandler& _playerHandler;
  state::EventMachine& _events;
  engine::Ref<DiscountAttractor> _attractor;
  engine::Ref<DiscountWorldBannerView> _banner;
  core::Subscriptions _listening;
};

}  // namespace shop
