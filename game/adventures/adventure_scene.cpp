// How the adventures join the street, and what their content names.

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/mesh_renderer.h"
#include "game/adventures/adventure_handler.h"
#include "game/adventures/boss/adventure_boss_fight.h"
#include "game/adventures/guide/adventure_defeat_screen.h"
#include "game/adventures/pet_eggs/pet_eggs_handler.h"
#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/scene/scenarios/game_play_scenario_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/weapons/hud/player_weapon_observer.h"
#include "game/world/city/pieces/prop_node.h"

namespace adventures {
namespace {

using engine::Node;

// A gear as it lies about, as it sits on its axle, and as the machine shows that it lacks it.
ENGINE_TEMPLATE("adventures/gear", [](Node& node) {
  world::MakePropLook("MachineGear", node).SetLocalPose({0, 0.75f, 0}, engine::Quat::FromEuler(-15, 0, 0));
});
ENGINE_TEMPLATE("adventures/gear_in", [](Node& node) { world::MakePropLook("MachineGear", node); });
ENGINE_TEMPLATE("adventures/gear_missing", [](Node& node) {
  constexpr int kMissing = 1;  // variant
  world::MakePropLook("MachineGear", node, kMissing).Require<engine::MeshRenderer>().tint.a = 0.6f;
});

const scene::SceneObject<AdventureHandler> row("AdventureHandler", [](scene::GamePlayHandler& game) {
  const core::ProviderContainer& services = *game.ProviderContainer;
  auto& npcs = game.Find<npc::SpawnManager>()->Npc;
  auto fight = std::make_unique<AdventureBossFight>(*services.AdventureProvider, *game.PlayerHandler, npcs,
                                                    *game.ManualSpawnerController, *game.EffectsHandler,
                                                    *game.PaycheckHandler);
  AdventureHandler::Links links{game.Bindings<AdventuresBindings>(),
                                *services.AdventureProvider,
                                *game.PlayerHandler,
                                *game.PlayerMachine,
                                npcs,
                                *services.PetEggsProvider,
                                *game.Find<PetEggsHandler>(),
                                *game.UIGameHandler->Get<AdventureDefeatScreen>(),
                                *game.Find<weapons::PlayerWeaponObserver>(),
                                *game.EventMachine,
                                game.MiniMapModule->Navigator(),
                                *game.EffectsHandler,
                                game};
  auto handler = std::make_unique<AdventureHandler>(std::move(links), std::move(fight));
  game.WorldModule->AddPreloader(engine::Ref<world::IPositionPreloader>(handler.get()));
  game.GamePlayScenarioHandler->SetDeathHandler(*handler);
  return handler;
});

}  // namespace
}  // namespace adventures
