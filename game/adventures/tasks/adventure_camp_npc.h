#pragma once
// Whoever was freed stays at the camp.

#include "engine/async/task.h"
#include "game/adventures/tasks/adventure_task.h"

namespace adventures {

class AdventureCampNpc : public engine::Tracked {
 public:
  static constexpr float ArriveDistance = 1.5f, StoppingDistance = 0.5f;  // metres
  static constexpr float WalkTimeout = 15, OrderInterval = 0.5f;          // seconds

  AdventureCampNpc(const EscortTaskSettings& settings, const AdventureTaskContext& context)
      : _settings(settings), _context(context) {}
  ~AdventureCampNpc() { Release(); }

  // Calm, friendly, safe, and awake however far away the player is. Restore takes that back.
  static void Prepare(npc::HumanBotUnit& unit);
  static void Restore(npc::HumanBotUnit& unit);

  // He walks to his place. None, or one who is gone: a new one comes.
  void Adopt(npc::HumanBotUnit* unit);
  void Spawn();
  void Release();
  void UpdateFrame();
  npc::HumanBotUnit* Npc() const { return _npc.Get(); }

 private:
  static engine::Task<> SpawnAt(engine::Ref<AdventureCampNpc> self, AdventureTaskContext context,
                                core::UnitSettings* unit, engine::Pose pose, int attempt);
  void Watch(npc::HumanBotUnit& unit);
  void OnReleased(npc::HumanBotUnit& unit);
  void Settle();
  engine::Node* Camp() const;

  const EscortTaskSettings& _settings;
  const AdventureTaskContext _context;
  engine::Ref<npc::HumanBotUnit> _npc;
  int _attempt = 0;
  bool _isWalking = false, _isOrdered = false;
  float _walkUntil = 0, _nextOrder = 0;  // game time
};

}  // namespace adventures
