#include "game/state/saved_game/garage_loader.h"

#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/saved_game/garage_data.h"
#include "game/state/saved_game/save_machine.h"
#include "game/vehicles/features/garage/garage_handler.h"

namespace state {

void GarageLoader::Init(vehicles::GarageHandler& garageHandler) { _garageHandler = garageHandler; }

void GarageLoader::AddListeners() {
  _storage.OnSavedEvent.Add(this, &GarageLoader::OnSaved);
  _storage.OnUpdateAfterLoadingEvent.Add(this, &GarageLoader::OnUpdateAfterLoading);
}
void GarageLoader::RemoveListeners() {
  _storage.OnSavedEvent.Remove(this, &GarageLoader::OnSaved);
  _storage.OnUpdateAfterLoadingEvent.Remove(this, &GarageLoader::OnUpdateAfterLoading);
}

void GarageLoader::OnSaved() { _garageHandler->OnSaved(_storage.GetData()); }
void GarageLoader::OnUpdateAfterLoading() { _garageHandler->OnUpdateAfterLoading(_storage.GetData()); }

static const scene::SceneObject<GarageLoader> row(
    "GarageLoader",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<GarageLoader>(*game.SaveMachine->GarageStorage);
    },
    [](scene::GamePlayHandler& game, GarageLoader& self) {
      self.Init(*game.Find<vehicles::GarageHandler>());
    });

}  // namespace state
