#include "game/passes/quests/tracking/event_action_handler.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/assets/instantiate.h"
#include "game/core/start/provider_container.h"
#include "game/passes/quests/tracking/event_action_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"
#include "game/world/things/things_builder.h"

namespace passes {

void EventActionHandler::Starting() {
  Dispose();
  const core::TemplateReference& star = _data.GetAttractorPrefabRef();
  if (!_place || !star.IsValid()) return;
  attractor = core::Instantiate(engine::TheContent().Require<engine::Template>(star.key),
                                {.pose = {_place->Position(), _place->Rotation()}});
}

void EventActionHandler::Dispose() {
  if (attractor) attractor->Destroy();
  attractor.Clear();
}

namespace {

constexpr float kHeight = 5.5f;  // m; above the booth's roof

void BuildAttractor(engine::Node& node) {
  world::KeepTurning(world::AddPart(node, "QuestStar", {0, kHeight, 0}));
}
ENGINE_TEMPLATE("passes/attractor", BuildAttractor);

const scene::ScenePart part("EventActionPlace", [](scene::SceneBuild& build) {
  EventActionSceneBindings bindings;
  for (const world::Place* place : build.city.FindAll(world::PlaceKind::EventAttractor)) {
    engine::Node& node = build.Add("EventActionPlace");
    node.SetPosition(place->position);
    bindings.attractorPosition = node;
  }
  build.game.Bind(bindings);
});

const scene::SceneObject<EventActionHandler> row(
    "EventActionHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<EventActionHandler>(
          *game.ProviderContainer->EventActionProvider,
          game.Bindings<EventActionSceneBindings>().attractorPosition);
    },
    nullptr, &scene::GamePlayHandler::EventActionHandler);

}  // namespace
}  // namespace passes
