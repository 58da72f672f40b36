#include "game/minigames/jobs/dumpsters/dumpsters_system_controller.h"

#include "game/core/config/config_provider.h"
#include "game/map/mini_map_module.h"
#include "game/minigames/jobs/dumpsters/dumpsters_settings.h"
#include "game/minigames/jobs/dumpsters/tutorial/dumpster_tutorial_handler.h"
#include "game/pets/upgrades/progression_screen_handler.h"

namespace minigames {

using Self = DumpstersSystemController;

Self::DumpstersSystemController(const DumpsterBindings& bindings, const DumpstersSettings& settings,
                                DumpstersWorld world, Links links)
    : DumpstersHandler(world, DumpstersSpawner(bindings, settings.DumpstersConfig, settings.GarbageLayers)),
      GarbageHandler(world, {DumpstersHandler, links.pathHandler, links.storage, links.eventMachine},
                     settings.GarbageConfig, settings.GarbageLayers),
      BonusHandler(world, settings.BonusConfig, DumpstersBonusSpawner(links.coinsHandler),
                   links.progressionProvider, GarbageHandler),
      _rules(world.rules),
      _links(links) {}

void Self::Init(DumpsterTutorialHandler& tutorialHandler) {
  _tutorialHandler = &tutorialHandler;
  GarbageHandler.Init();
  DumpstersHandler.Init(tutorialHandler, _links.eventMachine);
}

void Self::AddListeners() {
  _listening.Add(_links.configProvider.OnConfigUpdatedEvent, this, &Self::UpdateState);
  _listening.Add(_links.progressionScreen.OnDumpstersClicked, this, &Self::EnableNavigation);
  _listening.Add(DumpstersHandler.OnGarbagePut, std::ref(OnGarbagePut));
  _listening.Add(DumpstersHandler.OnButtonClicked, std::ref(OnGarbageButtonClicked));
  _listening.Add(GarbageHandler.OnGarbageRecycled,
                 [this](int count, engine::Node&) { OnGarbageRecycled(count); });
  GarbageHandler.AddListeners();
  DumpstersHandler.AddListeners();
  BonusHandler.AddListeners();
}

void Self::RemoveListeners() {
  _listening.Clear();
  DumpstersHandler.RemoveListeners();
  GarbageHandler.RemoveListeners();
  BonusHandler.RemoveListeners();
}

void Self::Starting() {
  if (!_rules.enabled || std::exchange(_isActive, true)) return;
  DumpstersHandler.StartCheckingDistance();
  GarbageHandler.StartCheckingDistance();
}

void Self::Dispose() {
  DumpstersHandler.Dispose();
  GarbageHandler.Dispose();
  BonusHandler.Dispose();
}

void Self::UpdateState() {
  if (_rules.enabled) return Starting();
  if (std::exchange(_isActive, false)) DumpstersHandler.Stop();
}

void Self::EnableNavigation() {
  if (!_rules.enabled || !_isActive) return;
  if (_rules.tutorialEnabled && !_tutorialHandler->TutorialCompleted()) return _tutorialHandler->Start();
  if (Dumpster* nearest = DumpstersHandler.TryGetNearestDumpster())
    _links.map.SetMarker(nearest->Transform());
}

}  // namespace minigames
