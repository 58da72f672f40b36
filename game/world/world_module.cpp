#include "game/world/world_module.h"

#include "game/scene/gameplay/game_play_handler.h"
#include "game/world/city/pieces/city_view.h"

namespace world {

WorldModule::WorldModule(CityView* view) : _view(view) {}

engine::Task<> WorldModule::Preload(engine::Vec3 position) {
  _place = position;
  _hasPlace = true;
  return _view ? _view->Prepare(position) : engine::Task<>::Done();
}

engine::Task<> WorldModule::Settle(engine::CancellationToken) {
  return _hasPlace ? Preload(_place) : engine::Task<>::Done();
}

static const scene::SceneObject<WorldModule> row(
    "WorldModule",
    [](scene::GamePlayHandler&) {
      return std::make_unique<WorldModule>(scene::GameObjects::GetSceneObject<CityView>());
    },
    nullptr, &scene::GamePlayHandler::WorldModule);

}  // namespace world
