#include "game/adventures/verity/verity_quest_handler.h"

#include "game/adventures/verity/map_verity.h"
#include "game/adventures/verity/verity_feature_settings.h"
#include "game/adventures/verity/verity_quest_button.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/registration_provider.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/state/storage/trade.h"
#include "game/world/city/city.h"

namespace adventures {

using State = VerityQuestState;

VerityQuestStorage& VerityQuestHandler::Record() const { return _links.quest.storage.GetData(); }
bool VerityQuestHandler::IsWaiting() const { return Record().state == State::Waiting; }

// --- whether it runs ---

void VerityQuestHandler::Starting() {
  state::Storage<VerityQuestStorage>& storage = _links.quest.storage;
  if (_isQuestActive || Record().state == State::Completed) return;
  if (OwnsVerityPet()) {
    Record().state = State::Completed;
    storage.Flush();
    return;
  }
  const core::RegistrationProvider* registration = _links.registrationProvider;
  const int session = registration ? registration->GetSessions() : core::RegistrationProvider::FirstSession;
  const bool isEarly = session < _links.settings.StartSessionNumber;
  if (isEarly || Record().state == State::Inactive) {
    Record().state = isEarly ? State::Inactive : State::Following;
    storage.Save();
  }
  if (!isEarly) Activate(this).Forget();
}

bool VerityQuestHandler::IsVerityPet(const state::ItemObject* item) const {
  return dynamic_cast<const state::PetObject*>(item) && item->id == _links.settings.GetVerityPetId();
}

bool VerityQuestHandler::OwnsVerityPet() const {
  for (const auto& slot : _links.inventoryMachine.Settings().inventory->GetItems()) {
    if (IsVerityPet(slot->Item) && slot->Amount >= 1 && !slot->IsTemporary()) return true;
  }
  return false;
}

engine::Task<> VerityQuestHandler::Activate(engine::Ref<VerityQuestHandler> self) {
  if (std::exchange(self->_isQuestActive, true)) co_return;
  self->_controller = std::make_unique<VerityQuestController>(self->_links.quest);
  self->AddListeners();
  const engine::Ref<VerityQuestController> controller(self->_controller.get());
  co_await VerityQuestController::StartingAsync(controller);
  if (self && self->_isQuestActive && controller && self->_controller.get() == controller.Get())
    self->OnQuestActivatedEvent();
}

void VerityQuestHandler::AddListeners() {
  VerityQuestController& quest = *_controller;
  _listening.Add(quest.OnGpsClickedEvent, [this] { OnGpsClickedEvent(); });
  _listening.Add(quest.OnFollowerCapturedEvent, [this] { OnFollowerCapturedEvent(); });
  _listening.Add(quest.OnBossSpawnedEvent, [this] { OnBossSpawnedEvent(); });
  _listening.Add(quest.OnBossFirstDamagedEvent, [this] { OnBossFirstDamagedEvent(); });
  _listening.Add(quest.OnBossKilledEvent, [this] { OnBossKilledEvent(); });
  _listening.Add(_links.inventoryMachine.State.OnCreatedEvent, this,
                 &VerityQuestHandler::OnInventoryItemCreated);
}

void VerityQuestHandler::InvokeVerityButtonClicked() {
  if (_controller) _controller->ShowPopup(Record().state);
}

// --- how it ends ---

void VerityQuestHandler::UpdateFrame() {
  _previous.reset();
  if (!_isQuestActive) return;
  if (_controller) _controller->UpdateFrame();
  if (Record().state == State::Completed && (!_controller || !_controller->IsBossReleasePending())) Dispose();
}

void VerityQuestHandler::OnInventoryItemCreated(state::InventorySlot& slot) {
  if (IsVerityPet(slot.Item) && !slot.IsTemporary()) CompleteQuest();
}

void VerityQuestHandler::CompleteQuest() {
  if (Record().state == State::Completed) return;
  // The quest never ends without the pet.
  const state::Trade claim{&_links.inventoryStorage, &_links.quest.storage};
  OnQuestCompletedEvent();
  if (_controller) {
    _controller->CompleteQuest();
    if (_controller->IsBossReleasePending()) return;  // the dead one goes first
  }
  Dispose();
}

void VerityQuestHandler::Dispose() {
  _listening.Clear();
  if (_controller) _controller->Dispose();
  if (_controller) _previous = std::move(_controller);
  _isQuestActive = false;
}

// --- in the scene ---

static const scene::ScenePart part("VerityQuest", [](scene::SceneBuild& build) {
  const std::vector<const world::Place*> starts = build.city.FindAll(world::PlaceKind::VerityStart),
                                         altars = build.city.FindAll(world::PlaceKind::VerityAltar);
  if (starts.empty() || altars.empty()) return;
  engine::Node& root = build.Add("Verity");
  const auto point = [&root](const char* name, const world::Place& place) -> engine::Node& {
    engine::Node& node = engine::Node::Create(name, &root);
    node.SetPose(place.position, engine::Quat::Yaw(place.yaw));
    return node;
  };
  auto& map = root.AddComponent<MapVerity>();
  map.veritySpawnPoint = point("Start", *starts.front());
  map.altarSpawnPoint = point("Altar", *altars.front());
  build.game.Bind(VerityBindings{map});
});

static const scene::SceneObject<VerityQuestHandler> row(
    "VerityQuestHandler", [](scene::GamePlayHandler& game) -> std::unique_ptr<VerityQuestHandler> {
      const VerityFeatureSettings* settings = game.Data->verityFeatureSettings;
      // A scene without a player has no quest.
      if (!settings || !settings->QuestConfig || !game.PlayerHandler || !game.MiniMapModule) return nullptr;
      auto& spawner = *game.Find<npc::SpawnManager>();
      state::SaveMachine& saves = *game.SaveMachine;
      auto quest = std::make_unique<VerityQuestHandler>(VerityQuestHandler::Links{
          game.ProviderContainer->RegistrationProvider, *settings, *game.InventoryMachine,
          *saves.InventoryStorage,
          VerityQuestController::Links{*saves.VerityStorage, *game.Bindings<VerityBindings>().MapVerity,
                                       spawner.Verity, *game.PlayerHandler, *game.PlayerMachine,
                                       *game.MiniGameMachine, *settings->QuestConfig, *game.MiniMapModule,
                                       spawner.Npc, game}});
      AddVerityQuestButton(game, *quest);
      return quest;
    });

}  // namespace adventures
