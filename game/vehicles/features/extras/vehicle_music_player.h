#pragma once
// The radio of whatever the player drives. It goes on where it was when he last got out; switching it off and on
// again brings the next track.

#include "engine/anim/tween.h"
#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/time/worker.h"

namespace engine {
class AudioSource;
}
namespace minigames {
class MiniGameMachine;
}
namespace state {
template <class T>
class Storage;
}

namespace vehicles {

class IVehicleInput;
class VehicleMusicPlayerData;
struct VehicleMusicPlayerStorage;

class VehicleMusicPlayer : public engine::Tracked {
 public:
  VehicleMusicPlayer(core::ICoroutineHandler& coroutines, const VehicleMusicPlayerData& data,
                     state::Storage<VehicleMusicPlayerStorage>& storage, engine::AudioSource& source);
  void Init(state::PlayerMachine& playerMachine, IVehicleInput& vehicleInput,
            minigames::MiniGameMachine& jobs);
  void AddListeners();
  void RemoveListeners();

  engine::Event<bool> OnMusicStateChanged;
  bool IsMusicOn() const;
  bool IsPlayingMusic() const;
  void ToggleMusic();

  // Down and up again, for what a job has to say. Nothing while it is silent.
  void Mute();
  void UnMute();
  void MuteForTime(float seconds);

 private:
  void ListenToJobs();
  void OnDriving();
  void EnableMusic();  // with the next track
  void DisableMusic();
  void PlayMusic();
  void StopMusic();
  void FadeTo(float volume, engine::TweenOptions options);
  const engine::AudioClip* Track(size_t ahead = 0) const;
  void NextTrack();
  engine::Routine PlayerLoop();
  static engine::Routine UnMuteAfter(engine::Ref<VehicleMusicPlayer> self, float seconds);

  core::ICoroutineHandler& _coroutines;
  const VehicleMusicPlayerData& _data;
  state::Storage<VehicleMusicPlayerStorage>& _storage;
  engine::Ref<engine::AudioSource> _source;
  state::PlayerMachine* _playerMachine = nullptr;
  minigames::MiniGameMachine* _jobs = nullptr;
  core::Subscriptions _listeningToJobs;
  engine::Ref<IVehicleInput> _vehicleInput;
  core::Worker _worker;
  engine::Tween _volumeTween;
  size_t _trackIndex = 0;
  float _trackStopTime = 0;  // seconds into the track at which it goes on
};

}  // namespace vehicles
