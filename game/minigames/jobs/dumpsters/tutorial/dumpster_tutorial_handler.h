#pragma once
// Brings the player to the nearest dumpster and leads him through one recycling. Walking away ends it.

#include <memory>

#include "game/minigames/jobs/dumpsters/tutorial/dumpster_tutorial_states.h"

namespace engine {
class Template;
}
namespace scene {
class IInstantiator;
}

namespace minigames {

class DumpsterTutorialHandler : public engine::Tracked {
 public:
  static constexpr const char* kScreenTemplate = "dumpsters/tutorial_screen";

  // Moves the player behind the wipe, while the street at his goal is loaded.
  struct Travel {
    std::function<void(engine::Vec3, const engine::Quat&)> begin;
    std::function<bool()> isUnderWay;
  };

  DumpsterTutorialHandler(DumpsterTutorialLinks links, Travel travel, const engine::Template& screenTemplate,
                          scene::IInstantiator& instantiator)
      : _links(links),
        _travel(std::move(travel)),
        _screenTemplate(screenTemplate),
        _instantiator(instantiator) {}
  void Dispose();

  engine::Event<> OnTutorialStartedEvent, OnTutorialContinueEvent, OnTutorialFinishedEvent;
  engine::Event<int /*step*/> OnStepCompletedEvent, OnTutorialFailedEvent;

  void Start();
  void Stop();  // abandons the run
  bool IsActive() const { return _isActive; }
  int DumpsterId() const { return _dumpsterId; }
  bool TutorialCompleted() const { return _links.storage.GetData().tutorialCompleted; }

 private:
  void EndRun();
  story::TutorialScreen& Screen();
  void BringPlayerTo(const Dumpster& dumpster);
  engine::Routine WatchDistance(float period, engine::Vec3 dumpster);

  const DumpsterTutorialLinks _links;
  const Travel _travel;
  const engine::Template& _screenTemplate;
  scene::IInstantiator& _instantiator;
  engine::Ref<story::TutorialScreen> _screen;
  std::unique_ptr<TutorialStateMachine> _stateMachine;
  engine::RoutineHandle _distanceWatch;
  bool _isActive = false;
  int _dumpsterId = 0;
  core::Subscriptions _duringRun;
};

}  // namespace minigames
