/*
 * Plays effects from small pools, one for each effect name. Init fills the collection from the
 * catalogue, so requests made before it play nothing. A request, by call or through the event
 * channel, picks a place in the pool, makes a player if the place is empty, and starts it at the
 * given pose. Idle players go in two steps driven from outside: ObserveIdle notes since when each
 * has been idle, and TrimUnused destroys those that have been idle long enough. Impacts are first
 * turned into two materials and then into an effect name.
 */
#include "game/scene/effects/effects_handler.h"

#include "engine/feedback/feedback.h"
#include "game/core/assets/instantiate.h"
#include "game/core/base/tags_layers.h"
#include "game/core/catalogues/catalogues.h"
#include "game/scene/effects/effects_manager_data.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/pool_handler.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_view.h"

namespace scene {

using core::EffectName;
using engine::Quat;
using engine::Vec3;

namespace {
constexpr float kBusy = std::numeric_limits<float>::infinity();
}

bool EffectsHandler::Instance::Exists() const { return player && !player->GetNode().IsBeingDestroyed(); }
bool EffectsHandler::Instance::IsBusy() const { return Exists() && player->IsPlaying(); }

EffectsHandler::EffectsHandler(engine::Node& container, const EffectsManagerData& data)
    : _container(container), _data(data) {
  RuntimePoolCleanup::Register(*this);
}

void EffectsHandler::Init(GroundMaterial groundAt) {
  _groundAt = std::move(groundAt);
  for (auto [name, item] : _data.effectsCollection->GetAllEffects()) _collection[name] = {item};
}

void EffectsHandler::AddListeners() { _data.effectEvent->OnRaised.Add(this, &EffectsHandler::OnEffect); }
void EffectsHandler::RemoveListeners() {
  _data.effectEvent->OnRaised.Remove(this, &EffectsHandler::OnEffect);
}

void EffectsHandler::PlayEffect(const EffectEvent& effectEvent) {
  PlayEffect(effectEvent.EffectName, effectEvent.Position, effectEvent.Rotation);
}

void EffectsHandler::PlayEffect(EffectName effectName, Vec3 position, const Quat& rotation, float intensity) {
  auto found = _collection.find(effectName);
  if (effectName == EffectName::None || found == _collection.end()) return;
  Instance* instance = Choose(found->second);
  if (!instance) return;
  // A place is empty when Choose has just added it or when its node was destroyed from elsewhere.
  // Both are filled here, so the pool repairs itself on the next use.
  if (!instance->Exists()) *instance = CreateEffect(*found->second.EffectItem);
  Play(*instance, position, rotation, intensity);
}

// May answer with an empty place.
EffectsHandler::Instance* EffectsHandler::Choose(Effect& effect) {
  auto& instances = effect.Effects;
  // A dynamic effect reuses the first place that isn't busy and grows only when all are, so
  // nothing that plays is cut off.
  if (effect.EffectItem->dynamicCount) {
    auto free = std::ranges::find_if_not(instances, &Instance::IsBusy);
    return free != instances.end() ? &*free : &instances.emplace_back();
  }
  if (effect.EffectItem->startCount < 1) return nullptr;
  // The fixed places are added one by one as they are first needed. With a startCount of 3, the
  // calls use places 0, 1 and 2, and the fourth restarts place 0 even if it still plays. Index
  // never exceeds the size, so one new place is enough.
  if (effect.Index == int(instances.size())) instances.emplace_back();
  Instance& next = instances[size_t(effect.Index)];
  effect.Index = (effect.Index + 1) % effect.EffectItem->startCount;
  return &next;
}

EffectsHandler::Instance EffectsHandler::CreateEffect(const core::EffectItem& effectItem) {
  const engine::Template& source = ObjectPool::TemplateOf(effectItem.effectPlayer.key);
  return {core::Instantiate<engine::FeedbackPlayer>(source, {.parent = _container.Get()}), kBusy};
}

void EffectsHandler::Play(Instance& instance, Vec3 position, const Quat& rotation, float intensity) {
  instance.IdleSince = kBusy;
  instance.player->GetNode().SetPose(position, rotation.Normalized());  // all zeros count as no turn
  instance.player->PlayFeedbacks(position, intensity);
}

core::ImpactMaterial EffectsHandler::MaterialOf(const engine::Node& object, Vec3 position) const {
  static const int kGround = core::TagsLayers::LayerIndex(core::TagsLayers::LayerGround);
  core::ImpactMaterial ground =
      _groundAt && object.layer == kGround ? _groundAt(position) : core::ImpactMaterial::None;
  // The ground function is asked only for objects in the ground layer. Its None, or no function at
  // all, leaves the answer to the catalogue.
  return ground != core::ImpactMaterial::None ? ground : _data.impactsCollection->GetMaterial(object);
}

EffectName EffectsHandler::ImpactOf(core::ImpactMaterial taker, core::ImpactMaterial receiver) const {
  return _data.impactsCollection->GetImpactEffect(taker, receiver);
}

void EffectsHandler::ObserveIdle(float now) {
  for (auto& [name, effect] : _collection) {
    for (Instance& instance : effect.Effects) {
      // The minimum keeps the first time a player was seen idle: infinity becomes 100 when
      // observed at 100, and stays 100 when observed at 200.
      instance.IdleSince = instance.IsBusy() ? kBusy : std::min(instance.IdleSince, now);
    }
  }
}

int EffectsHandler::TrimUnused(float idleBefore) {
  int destroyed = 0;
  for (auto& [name, effect] : _collection) {
    // Backwards, so that erasing a place doesn't shift those still to be visited.
    for (int i = int(effect.Effects.size()); i-- > 0;) {
      Instance& instance = effect.Effects[size_t(i)];
      if (instance.Exists()) {
        // A player not yet observed as idle carries infinity and stays. One stamped 100 survives a
        // limit of 99 and goes at 100.
        if (instance.IdleSince > idleBefore || instance.IsBusy()) continue;
        instance.player->GetNode().Destroy();
        ++destroyed;
      }
      effect.Effects.erase(effect.Effects.begin() + i);
      // Index moves down with the places behind a removed one, so the turn stays with the same
      // instance: if it was 2 and place 0 goes, it becomes 1.
      if (i < effect.Index) --effect.Index;
    }
  }
  return destroyed;
}

// Lawns, beaches and other soft ground. What is built on them is hard.
static core::ImpactMaterial SoilAt(const world::City& city, Vec3 point) {
  using enum world::Cover;
  constexpr world::Cover kSoft[] = {Grass, Sand, Turf, Snow, Cinders, Moss};
  constexpr float kAbove = 0.3f;  // metres
  const engine::Vec2 at(point.x, point.z);
  // A point 0.3 m or more above the ground counts as standing on something built, and gets None
  // even over a lawn.
  bool isSoft = point.y < city.GroundHeight(at) + kAbove && std::ranges::count(kSoft, city.CoverAt(at)) > 0;
  return isSoft ? core::ImpactMaterial::Grass : core::ImpactMaterial::None;
}

static const SceneObject<EffectsHandler> row(
    "EffectsHandler",
    [](GamePlayHandler& game) {
      return std::make_unique<EffectsHandler>(game.GetNode(), *game.Data->effectsManagerData);
    },
    [](GamePlayHandler&, EffectsHandler& self) {
      const auto* view = GameObjects::GetSceneObject<world::CityView>();
      // Without a city view there is no ground function, and the catalogue decides alone.
      // Otherwise the function holds a reference to the city, which has to outlive its use.
      if (!view) return self.Init();
      self.Init([&city = view->GetCity()](Vec3 point) { return SoilAt(city, point); });
    },
    &GamePlayHandler::EffectsHandler);

}  // namespace scene
