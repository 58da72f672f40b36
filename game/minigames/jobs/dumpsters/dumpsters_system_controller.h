#pragma once
// The dumpsters job as a whole. It runs beside whatever else the player does: he carries garbage into a dumpster,
// presses its button and picks up the pay.

#include "game/minigames/jobs/dumpsters/dumpsters_bonus_handler.h"
#include "game/minigames/jobs/dumpsters/garbage_handler.h"

namespace map {
class MiniMapModule;
}
namespace pets {
class ProgressionScreenHandler;
}

namespace minigames {

class DumpstersSystemController : public engine::Tracked {
 public:
  struct Links {
    scene::CoinsHandler& coinsHandler;
    core::ConfigProvider& configProvider;
    pets::ProgressionScreenHandler& progressionScreen;
    map::MiniMapModule& map;
    pets::ProgressionProvider& progressionProvider;
    const npc::PathHandler& pathHandler;
    state::Storage<DumpstersStorage>& storage;
    state::EventMachine& eventMachine;
  };
  DumpstersSystemController(const DumpsterBindings& bindings, const DumpstersSettings& settings,
                            DumpstersWorld world, Links links);
  void Init(DumpsterTutorialHandler& tutorialHandler);
  void AddListeners();
  void RemoveListeners();
  void Starting();
  void Dispose();

  minigames::DumpstersHandler DumpstersHandler;
  minigames::GarbageHandler GarbageHandler;
  DumpstersBonusHandler BonusHandler;

  engine::Event<> OnGarbagePut, OnGarbageButtonClicked;
  engine::Event<int /*pieces*/> OnGarbageRecycled;

  bool IsActive() const { return _isActive; }

 private:
  void UpdateState();
  void EnableNavigation();

  const DumpstersRemoteConfig& _rules;
  const Links _links;
  DumpsterTutorialHandler* _tutorialHandler = nullptr;
  bool _isActive = false;
  core::Subscriptions _listening;
};

}  // namespace minigames
