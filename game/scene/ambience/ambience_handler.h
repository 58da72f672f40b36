#pragma once
// The sound of the city behind everything else. Near a place with a sound of its own it gives way to that one, and both
// fall silent while the player is not roaming.

#include <functional>
#include <vector>

#include "game/core/time/worker.h"
#include "game/scene/ambience/ambience_mixer.h"

namespace scene {

class AmbienceManagerData;
class AmbienceSoundProducer;

struct AmbienceBindings {
  std::vector<engine::Ref<AmbienceSoundProducer>> producers;
  AmbienceMixer primaryAmbience, secondaryAmbience;
};

class AmbienceHandler : public engine::Tracked {
 public:
  AmbienceHandler(core::ICoroutineHandler& coroutines, AmbienceBindings bindings,
                  const AmbienceManagerData& data);
  void Init(state::PlayerMachine& playerMachine, std::function<engine::Vec3()> playerPosition,
            std::function<core::DayPeriod()> dayPeriod);
  void AddListeners();
  void RemoveListeners();
  void Starting() { _checkWorker.Start(); }

 private:
  struct AmbienceParameters {
    float PrimaryVolume = 0, SecondaryVolume = 0;
    AmbienceSoundProducer* SecondaryProducer = nullptr;
  };

  AmbienceParameters ScanAmbienceParameters() const;
  engine::Routine MixSources();
  engine::Routine Unmute();
  void OnExplorationEnter();
  void OnExplorationExit();
  void Fade(AmbienceMixer& mixer, float volume) const;
  static engine::Wait Faded(const AmbienceMixer& mixer);

  core::ICoroutineHandler& _coroutines;
  AmbienceBindings _bindings;
  const AmbienceManagerData& _data;
  core::Worker _checkWorker;
  state::PlayerMachine* _playerMachine = nullptr;
  std::function<engine::Vec3()> _playerPosition;
  std::function<core::DayPeriod()> _dayPeriod;
  const core::AmbienceClips* _secondaryClips = nullptr;
  bool _isMuted = false;
  int _mutings = 0;  // whoever has waited sees by it that the sound has been muted meanwhile
};

}  // namespace scene
