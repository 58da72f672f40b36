#include "game/pets/mind/pets_handler.h"

#include "game/pets/mind/pet_controller.h"
#include "game/pets/pets_settings.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace pets {

void PetsHandler::AddListeners() {
  if (!_petController) return;
  _listening.Add(_petController->OnUnitDeadEvent, [this] { OnUnitDeadEvent(); });
  _listening.Add(_petController->OnStateChangedEvent, [this] { OnStateChangedEvent(); });
  _listening.Add(_petController->OnBehaviourChangedEvent, [this] { OnBehaviourChangedEvent(); });
}

PetsHandler::Status PetsHandler::GetStatus() const {
  if (!_petController) return {};
  const PetController& pet = *_petController;
  return {.Type = pet.PetType(),
          .BehaviourMode = pet.BehaviourMode(),
          .IsUnitDead = pet.IsUnitDead(),
          .IsUnitHungry = pet.IsUnitHungry(),
          .CanRide = pet.CanRide(),
          .CanStartRide = pet.CanStartRide(),
          .CollectedMoney = pet.CollectedMoney(),
          .CollectedTokens = pet.CollectedTokens(),
          .FeedTokenCost = pet.Settings().FeedTokenCost,
          .ReviveTokenCost = pet.Settings().ReviveTokenCost,
          .HealHp = pet.Settings().HealHp};
}

bool PetsHandler::Perform(PetAction action) { return _petController && _petController->Perform(action); }
bool PetsHandler::Ride() { return _petController && _petController->Ride(); }
bool PetsHandler::CanPerform(PetAction action) const {
  return _petController && _petController->CanPerform(action);
}
bool PetsHandler::IsOnCooldown(PetAction action) const {
  return _petController && _petController->IsOnCooldown(action);
}
float PetsHandler::GetCooldownProgress(PetAction action) const {
  return _petController ? _petController->GetCooldownProgress(action) : 0;
}

static const scene::SceneObject<PetsHandler> row(
    "PetsHandler",
    [](scene::GamePlayHandler& game) { return std::make_unique<PetsHandler>(game.Find<PetController>()); },
    nullptr, &scene::GamePlayHandler::PetsHandler);

}  // namespace pets
