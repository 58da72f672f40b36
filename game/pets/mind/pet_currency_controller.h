#pragma once
// The pet's bank: it walks to coins and tokens that lie near the player and keeps them until he asks.

#include <map>
#include <optional>

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/pets/i_pet_commands.h"
#include "game/pets/pets_storage.h"
#include "game/state/storage/storage.h"

namespace player {
class PlayerHandler;
}
namespace scene {
class CoinsHandler;
class EffectsHandler;
struct CollectedCurrency;
}  // namespace scene
namespace state {
class InventoryMachine;
class SaveMachine;
}  // namespace state

namespace pets {

class PetBehaviourController;
class PetBotUnit;
class PetsSettings;

class PetCurrencyController : public engine::Tracked {
 public:
  static constexpr float CurrencyCheckInterval = 1;                      // s
  static constexpr float MoneyPickEffectHeightOffset = 1;                // m
  static constexpr float ProgressTimeout = 4, ProgressDistance = 0.25f;  // s, m
  static constexpr float RetryDelay = 10;                                // s

  struct Links {
    scene::CoinsHandler& coinsHandler;
    player::PlayerHandler& playerHandler;
    state::Storage<PetsStorage>& storage;
    state::InventoryMachine& inventoryMachine;
    state::SaveMachine& saveMachine;
    scene::EffectsHandler* effectsHandler;  // none: nobody sees it
    PetBehaviourController& behaviour;
  };
  struct Pet {  // as its controller has it
    std::function<PetBotUnit*()> unit;
    std::function<PetLifeState()> lifeState;
    std::function<PetBehaviourMode()> mode;
  };
  PetCurrencyController(const Links& links, const PetsSettings& settings, Pet pet)
      : _links(links), _settings(settings), _pet(std::move(pet)) {}

  engine::Event<> OnBankChanged;

  void UpdateFrame();
  bool Withdraw();  // into the inventory; false when it is empty
  void CancelSeek();
  void Release();

 private:
  bool CanSeek(const engine::Node& coin) const;
  std::optional<engine::Vec3> TryGetDestination(const engine::Node& coin) const;
  void Seek(engine::Node& coin, engine::Vec3 destination);
  void Collect(const scene::CollectedCurrency& currency);

  const Links _links;
  const PetsSettings& _settings;
  const Pet _pet;
  std::map<int, float> _ignoredUntil;  // by the coin's ObjectId: game time
  engine::Ref<engine::Node> _seekTarget;
  float _nextCurrencyCheckTime = 0, _lastProgressTime = 0;  // game time
  float _lastDistance = 0;                                  // m
};

}  // namespace pets
