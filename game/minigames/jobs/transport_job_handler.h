#pragma once
// What the handlers of the taxi and of the ambulance share: their list of clients, two workers, and the two waits
// in a client's life, for his actor before he gets in and for a frame after he has got out.

#include "game/core/screens/subscriptions.h"
#include "game/core/time/worker.h"
#include "game/minigames/jobs/job_clients.h"
#include "game/minigames/jobs/job_manager_data.h"
#include "game/npc/roles/scripted/job_customers.h"
#include "game/npc/spawning/releaser.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/player/rigs/rig_universal.h"

namespace minigames {

template <class Client>
class TransportJobHandler : public engine::Tracked {
 public:
  using ClientPtr = std::shared_ptr<Client>;
  using State = decltype(std::declval<Client>().GetState());
  using Seat = engine::Ref<player::RigUniversal>;

  virtual ~TransportJobHandler() = default;

  void Starting() {
    _spawnWorker.Start();
    _brainsWorker.Start();
  }

  static bool IsAboard(const ClientPtr& client) {
    return client->GetState() == State::Boarding || client->GetState() == State::Boarded;
  }

 protected:
  TransportJobHandler(core::ICoroutineHandler& coroutines, const JobClientsData& data,
                      const TransportJobSettings& settings)
      : _spawnWorker(&coroutines, data.spawnSettings->spawnWorker),
        _brainsWorker(&coroutines, settings.brainsWorker) {}

  // What happens to a client of the list.
  virtual engine::Task<> OnEnterCarAsync(ClientPtr client, Seat seat) = 0;
  virtual void OnExitCar(Client& client) = 0;
  virtual void OnDead(Client& client) = 0;

  static ClientPtr Keep(Client& client) {
    return std::static_pointer_cast<Client>(client.shared_from_this());
  }

  void Enlist(const ClientPtr& client) {
    _clients->Enlist(*client);
    client->OnEnterCarEvent.Add(this, [this](Client& who, player::RigUniversal& seat) {
      npc::SpawnTasks::Observe(OnEnterCarAsync(Keep(who), seat));
    });
    client->OnExitCarEvent.Add(this, &TransportJobHandler::OnExitCar);
    client->OnDeadEvent.Add(this, &TransportJobHandler::OnDead);
    _list.push_back(client);
  }

  // Takes him from Waiting to Boarded, and gives the actor who will sit there for him. Null when he was not waiting,
  // when the scene has ended, and, after `giveUp`, when he can no longer get in.
  engine::Task<npc::HumanActorUnit*> AwaitActor(ClientPtr client, Seat seat, std::function<bool()> isWanted,
                                                std::function<void()> giveUp) {
    if (client->GetState() != State::Waiting) co_return nullptr;
    engine::Ref self(this);
    client->SetState(State::Boarding);
    npc::HumanActorUnit* actor = nullptr;
    try {
      actor = co_await _clients->PoolActor(*client);
    } catch (...) {
      giveUp();
      throw;
    }
    if (!self) co_return nullptr;
    if (!isWanted() || client->GetState() != State::Boarding || !seat || !_clients->CanBoard(*client)) {
      _clients->ReleaseActor(actor);
      giveUp();
      co_return nullptr;
    }
    client->SetState(State::Boarded);
    co_return actor;
  }

  // In the next frame he walks about like anybody, and does that first.
  void SetFreeSoon(Client& client, void (Client::*farewell)()) {
    engine::TheRoutines().Start(ResetDelivered(Keep(client), farewell), this);
  }

  void StopListening() {
    ++_spawning.Version;
    _listening.Clear();
    _list.clear();  // the scene ends: nobody is to get out of a vehicle that goes with it
  }

  std::optional<JobWorld> _world;
  std::optional<JobClients> _clients;
  npc::RoleList<Client> _list;
  SpawnState _spawning;
  SpawnHistory _lastSpawnPositions;
  core::Worker _spawnWorker, _brainsWorker;
  core::Subscriptions _listening;

 private:
  static engine::Routine ResetDelivered(ClientPtr client, void (Client::*farewell)()) {
    co_yield engine::Wait::Frame();
    if (!JobClients::IsThere(*client)) co_return;
    JobClients::SetFree(*client);
    std::invoke(farewell, *client);
  }
};

}  // namespace minigames
