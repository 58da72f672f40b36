/*
 * Puts the eggs into the world and joins the parts that carry, hatch, guard and hint at them.
 * Starting builds those parts around one shared carrier and connects their events; until it has
 * got through, UpdateFrame does nothing. From then on a view's take event leads to the carrier,
 * whose events set the GPS and refresh the hint, while the provider's change event decides through
 * Refresh which eggs are shown. ReserveGuards is a separate, earlier step, and Dispose copes with
 * a start that never happened or stopped early.
 */
#include "game/adventures/pet_eggs/pet_eggs_handler.h"

#include <algorithm>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/adventures/adventures_config.h"
#include "game/adventures/pet_eggs/guards/pet_egg_guards.h"
#include "game/adventures/pet_eggs/pet_egg_carrier.h"
#include "game/adventures/pet_eggs/pet_egg_hatch_show.h"
#include "game/adventures/pet_eggs/pet_egg_hint.h"
#include "game/adventures/pet_eggs/pet_egg_incubator.h"
#include "game/adventures/pet_eggs/pet_egg_slot_view.h"
#include "game/adventures/pet_eggs/pet_egg_steal_hint_view.h"
#include "game/adventures/pet_eggs/pet_egg_view.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/adventures/pet_eggs/pet_eggs_provider.h"
#include "game/core/assets/instantiate.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/map/mini_map_module.h"
#include "game/map/targets/radar_place_data.h"
#include "game/map/targets/radar_target.h"
#include "game/npc/spawning/groups/spawn_group.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/player_handler.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/state/inventory/items.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/kit/item_settings.h"

namespace adventures {

using core::CrashLogger;
using engine::Node;
using engine::Vec3;

PetEggsHandler::PetEggsHandler(Links links) : _links(std::move(links)) {}
// Defined here because the header only declares the classes behind the unique_ptr members, and
// deleting them needs the full types. Members go in reverse order of declaration, so the carrier
// outlives the parts that were given a reference to it.
PetEggsHandler::~PetEggsHandler() = default;

// Finds the keeper's spawn group by its name, the first match winning. The result is null when the
// scene has no such group, which ReserveGuards allows for.
Node* PetEggsHandler::KeeperGroup() const {
  for (auto* group : scene::GameObjects::GetSceneObjects<npc::UniversalSpawnGroup>()) {
    if (group->GetName() == _links.bindings.KeeperPlace) return &group->GetNode();
  }
  return nullptr;
}

void PetEggsHandler::ReserveGuards() {
  std::vector<engine::Ref<Node>> nests;
  for (const auto& nest : _links.bindings.Nests) nests.emplace_back(nest->GetNode());
  PetEggGuards::ReserveGroups(nests);
  if (Node* keeper = KeeperGroup()) {
    keeper->AddComponent<map::RadarPlace>(&map::RadarPlaceIconData::Get("map/icons/egg_keeper"));
    // Decided once, at this call: the group is switched on if some egg is neither collected nor
    // locked. Later changes do not come back here.
    keeper->SetActive(_links.provider.HasEggsLeft());
  }
}

// Biomes without an egg are skipped silently. One whose egg is unknown to the config or has no
// point is logged and left out, so Starting may still put that egg on an ordinary nest.
std::vector<PetEggsHandler::BiomeEgg> PetEggsHandler::CollectBiomeEggs() const {
  std::vector<BiomeEgg> eggs;
  for (const auto& biome : _links.adventures.Biomes) {
    if (!biome || !biome->Settings || !biome->Settings->Egg) continue;
    const PetEggSettings* egg = _links.provider.Config().GetEgg(biome->Settings->Egg);
    // The point is looked up only for a known egg, so a null point stands for both failures that
    // the message names.
    Node* point = egg ? biome->GetPoint(BiomePoints::Egg) : nullptr;
    if (point) {
      eggs.push_back({egg, point, biome->Settings->NestScale});
    } else {
      CrashLogger::Log("Biome '" + biome->GetNode().name +
                       "' egg is not in PetEggsConfig or has no egg point.");
    }
  }
  return eggs;
}

// Builds a nest under the point and an egg set up on the nest's anchor. The view is kept in _eggs,
// where the per-frame work, Refresh and FindEgg look for it.
PetEggView& PetEggsHandler::AddEgg(const PetEggSettings& egg, Node& point, float nestScale,
                                   bool holdRequired) {
  const PetEggsConfig& config = _links.provider.Config();
  auto make = [](const core::TemplateReference& key, Node* parent) -> Node& {
    return core::Instantiate(engine::TheContent().Require<engine::Template>(key.key), {.parent = parent});
  };
  Node& nest = make(config.NestPrefab, &point);
  // Set on the nest alone; the egg has a scale of its own in its settings.
  nest.SetLocalScale(Vec3::One() * nestScale);
  PetEggView& view = core::ComponentOf<PetEggView>(make(config.EggPrefab, nullptr), config.EggPrefab.key);
  view.Setup(egg, *nest.Require<PetEggNest>().EggAnchor, config.Pickup, holdRequired);
  _listening.Add(view.OnTakeEvent, this, &PetEggsHandler::Take);
  _eggs.emplace_back(view);
  return view;
}

void PetEggsHandler::Starting() {
  // Without nests or a base the whole quest stays off, biome eggs included.
  if (_links.bindings.Nests.empty() || !_links.bindings.Base) return;
  Node& base = *_links.bindings.Base;
  const PetEggsConfig& config = _links.provider.Config();
  weapons::ItemSettings* hands = nullptr;
  for (auto* item : _links.walkingCamera.ItemManager()->GetNode().GetBelow<weapons::ItemSettings>(true)) {
    if (!hands && item->item == config.Carry.hands) hands = item;
  }
  // An unset hands item in the config could match an ItemSettings whose item is unset too, so the
  // config's value is tested as well as the search result.
  if (!hands || !config.Carry.hands) {
    return CrashLogger::LogError("Hands item '" +
                                 (config.Carry.hands ? config.Carry.hands->Key() : std::string()) +
                                 "' is not in the ItemManager, pet eggs are disabled.");
  }
  // Made first because the incubator, the guards and the steal hint all take a reference to it.
  _carrier = std::make_unique<PetEggCarrier>(config.Carry, hands->GetNode(), _links.playerHandler,
                                             _links.walkingCamera, _links.inventoryMachine);

  // Collected before the nests are filled, so that an egg with both a biome and a nest is placed
  // once, at its biome.
  std::vector<BiomeEgg> biomeEggs = CollectBiomeEggs();
  std::vector<PetEggGuards::Nest> nests;
  for (const auto& point : _links.bindings.Nests) {
    const PetEggSettings* egg = config.GetEgg(point->Pet);
    if (!egg) {
      CrashLogger::Log("Egg point '" + point->GetNode().name + "' has a pet that is not in PetEggsConfig.");
    } else if (std::ranges::find(biomeEggs, egg, &BiomeEgg::egg) == biomeEggs.end()) {
      // Only these eggs are passed on to the guards, and only they ask for the pickup to be held.
      nests.push_back({point->GetNode(), AddEgg(*egg, point->GetNode(), 1, true)});
    }
  }
  // Biome eggs get no guards and need no holding. Their views are remembered so that GetNextEgg
  // can leave them out.
  for (const BiomeEgg& one : biomeEggs)
    _biomeEggs.insert(&AddEgg(*one.egg, *one.point, one.nestScale, false));

  PetEggReporter report = [this](PetEggStage stage, const PetEggSettings& egg) { Report(stage, egg); };
  _incubator = std::make_unique<PetEggIncubator>(
      _links.provider, *_carrier, _links.adverts, [this](const PetEggSettings& egg) { return FindEgg(egg); },
      report, base.GetBelow<PetEggSlotView>());
  _hint = std::make_unique<PetEggHint>(PetEggHint::Links{config.Hint, _links.provider, _links.npcManager,
                                                         _links.map, [this] { return GetNextEgg(); }, report,
                                                         KeeperGroup()});
  _hatchShow = std::make_unique<PetEggHatchShow>(_links.petManager, _links.mapper);
  _guards = std::make_unique<PetEggGuards>(
      PetEggGuards::Links{config, _links.npcManager, _links.playerHandler, *_carrier}, nests);
  // Comes after the hint and the carrier, which it refers to. The scene must contain a
  // PetEggStealHintView, since the result is dereferenced at once.
  _stealHint = std::make_unique<PetEggStealHint>(
      PetEggStealHint::Links{*scene::GameObjects::GetSceneObject<PetEggStealHintView>(), *_hint, *_carrier,
                             _links.playerHandler, _links.playerMachine, _links.map, base, config});
  _carrier->AddListeners();
  // GetNextEgg passes over the held egg, so its answer can change whenever the held egg does.
  _listening.Add(_carrier->OnHeldChangedEvent, [this] { _hint->Refresh(); });
  _listening.Add(_incubator->OnHatchedEvent,
                 [this](const PetEggSettings& egg, Node& anchor) { _hatchShow->Show(egg, anchor); });
  _listening.Add(_carrier->OnTakenEvent, [this](PetEggView& view) {
    Report(PetEggStage::PickedUp, view.Egg());
    _links.map.SetMarker(*_links.bindings.Base);
  });
  _listening.Add(_carrier->OnLostEvent, [this] {
    // Cleared only while it still points to the base, so a destination chosen in the meantime
    // survives the loss of the egg.
    if (_links.map.IsGpsDestination(_links.bindings.Base->Position())) _links.map.ClearGpsDestination(true);
  });
  _incubator->Starting();
  _hint->Starting();
  _listening.Add(_links.provider.OnEggsChangedEvent, this, &PetEggsHandler::Refresh);
  // The event reports later changes only. This first call hides the eggs that are already
  // collected or still locked.
  Refresh();
}

// The parts are tested one by one because Starting may have returned before making them, or never
// have run.
void PetEggsHandler::Dispose() {
  if (_carrier) _carrier->RemoveListeners();
  if (_guards) _guards->Dispose();
  if (_incubator) _incubator->Dispose();
  if (_hint) _hint->Dispose();
  if (_hatchShow) _hatchShow->Dispose();
  _listening.Clear();
}

void PetEggsHandler::UpdateFrame() {
  // The hint is made after the carrier and the incubator, and the steal hint and guards follow in
  // the same call, so this one test stands for all five.
  if (!_hint) return;
  _carrier->UpdateFrame();
  _incubator->UpdateFrame();
  _hint->UpdateFrame();
  _stealHint->UpdateFrame();
  _guards->UpdateFrame();
  Vec3 player = _links.playerHandler.GetMovingTransform()->Position();
  DiscoverEggs(player);
  for (auto& egg : _eggs) egg->UpdatePickup(player);
}

void PetEggsHandler::DiscoverEggs(Vec3 player) {
  float distance = _links.provider.Config().DiscoverDistance;
  for (auto& view : _eggs) {
    bool isNear = view->GetNode().IsActive() &&
                  (view->GetNode().Position() - player).SqrLength() <= distance * distance;
    // TryDiscover writes to the record, so it is asked last, and it says yes once per egg. That
    // keeps the event from repeating each frame while he stands near.
    if (isNear && _links.provider.TryDiscover(view->Egg()))
      OnEggStageEvent(PetEggStage::Discovered, view->Egg());
  }
}

// An egg whose pet he has got meanwhile is gone; one that is locked is not there yet.
void PetEggsHandler::Refresh() {
  // Let go of before the loop below, which hides the view of a collected egg.
  if (_carrier->Held() && _links.provider.IsCollected(_carrier->Held()->Egg())) _carrier->Release();
  for (auto& view : _eggs) {
    // Not the same as IsInWorld: an egg in the incubator is neither collected nor locked, so its
    // view stays active.
    bool isShown = !_links.provider.IsCollected(view->Egg()) && !_links.provider.IsLocked(view->Egg());
    if (view->GetNode().IsActiveSelf() != isShown) view->GetNode().SetActive(isShown);
  }
}

void PetEggsHandler::Take(PetEggView& egg) {
  if (!_links.provider.IsLocked(egg.Egg())) _carrier->Take(egg);
}

void PetEggsHandler::Report(PetEggStage stage, const PetEggSettings& egg) {
  // The base is known to be set here, because the parts that report are made only after Starting
  // has tested it.
  if (stage == PetEggStage::Hatched)
    _links.effects.PlayEffect(core::EffectName::SoundEggHatch, _links.bindings.Base->Position());
  OnEggStageEvent(stage, egg);
}

// Compares addresses, not ids, so the argument has to be the config's own entry; a copy would find
// nothing.
PetEggView* PetEggsHandler::FindEgg(const PetEggSettings& egg) const {
  for (const auto& view : _eggs) {
    if (view && &view->Egg() == &egg) return view.Get();
  }
  return nullptr;
}

// The first egg in config order that he could still fetch from a guarded nest. If the first is
// collected, the second in his hands and the third a biome egg, the fourth is returned.
PetEggView* PetEggsHandler::GetNextEgg() const {
  for (const PetEggSettings& egg : _links.provider.Config().Eggs()) {
    PetEggView* view = _links.provider.IsInWorld(egg) ? FindEgg(egg) : nullptr;
    if (view && view != _carrier->Held() && !_biomeEggs.contains(view)) return view;
  }
  return nullptr;
}

void PetEggsHandler::PointGpsToBase() {
  // May be called before Starting, when there is no carrier yet. A held egg implies that the base
  // is set.
  if (_carrier && _carrier->Held()) _links.map.SetMarker(*_links.bindings.Base);
}

}  // namespace adventures
