#pragma once
// A pass in the city: after a run of the collector the quests open, and in the starter pass his blows earn points.

#include "game/core/screens/subscriptions.h"
#include "game/passes/pass_provider.h"

namespace npc {
struct LocationAreaDamage;
}
namespace scene {
class GamePlayHandler;
}

namespace passes {

class PassHandler : public engine::Tracked {
 public:
  static constexpr const char* CollectorAutoShow = "collector_autoshow";

  PassHandler(scene::GamePlayHandler& game, PassProvider& pass) : _game(game), _pass(pass) {}
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 protected:
  scene::GamePlayHandler& _game;
  PassProvider& _pass;
  core::Subscriptions _listening;
};

class BpHandler : public PassHandler {
 public:
  using PassHandler::PassHandler;
};

class SbpHandler : public PassHandler {
 public:
  using PassHandler::PassHandler;
  void AddListeners();

 private:
  void OnHit(const npc::LocationAreaDamage& hit);
};

}  // namespace passes
