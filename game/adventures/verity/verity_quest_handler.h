#pragma once
// The quest of a small friend who becomes a monster and a friend again. It runs over several starts of the game. This
// decides whether it runs in this one, and ends it when the player has the pet.

#include <memory>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/adventures/verity/verity_quest_controller.h"
#include "game/core/base/forward.h"
#include "game/scene/objects/updatable.h"

namespace state {
class AnyStorage;
class InventoryMachine;
class InventorySlot;
}  // namespace state

namespace adventures {

class VerityFeatureSettings;

class VerityQuestHandler : public engine::Tracked, public scene::IUpdatable {
 public:
  struct Links {
    core::RegistrationProvider* registrationProvider;  // null: the first start
    const VerityFeatureSettings& settings;
    state::InventoryMachine& inventoryMachine;
    state::AnyStorage& inventoryStorage;
    VerityQuestController::Links quest;
  };
  explicit VerityQuestHandler(const Links& links) : _links(links) {}
  ~VerityQuestHandler() override { Dispose(); }

  engine::Event<> OnQuestActivatedEvent, OnGpsClickedEvent, OnFollowerCapturedEvent, OnBossSpawnedEvent,
      OnBossFirstDamagedEvent, OnBossKilledEvent, OnQuestCompletedEvent;

  void Starting();
  void UpdateFrame() override;
  void Dispose();
  void InvokeVerityButtonClicked();
  bool IsWaiting() const;
  VerityQuestController* Controller() const { return _controller.get(); }

 private:
  VerityQuestStorage& Record() const;
  bool OwnsVerityPet() const;
  bool IsVerityPet(const state::ItemObject* item) const;
  static engine::Task<> Activate(engine::Ref<VerityQuestHandler> self);
  void AddListeners();
  void OnInventoryItemCreated(state::InventorySlot& slot);
  void CompleteQuest();

  const Links _links;
  // One that is disposed in one of its own events lives until the next frame.
  std::unique_ptr<VerityQuestController> _controller, _previous;
  bool _isQuestActive = false;
  core::Subscriptions _listening;
};

}  // namespace adventures
