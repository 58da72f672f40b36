/*
 * Plays a looping playlist while the player drives, fading in at the start and turning down for
 * calls and finished orders. Driving starts a worker that runs PlayerLoop once per track, and
 * walking or leaving exploration stops it and notes the position. Three things are shared by
 * nearly all methods: the stored on/off flag, the single volume tween, and the track index with
 * its stop time. Init must come before AddListeners, which uses the machines and the input it is
 * given.
 */
#include "game/vehicles/features/extras/vehicle_music_player.h"

#include "engine/audio/audio.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/catalogues/catalogues.h"
#include "game/minigames/mini_game_machine.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/vehicles/features/extras/vehicle_music_player_data.h"
#include "game/vehicles/features/extras/vehicle_music_player_storage.h"
#include "game/vehicles/features/input/i_vehicle_input.h"

namespace vehicles {

using engine::Routine;
using engine::Wait;
using Self = VehicleMusicPlayer;

VehicleMusicPlayer::VehicleMusicPlayer(core::ICoroutineHandler& coroutines,
                                       const VehicleMusicPlayerData& data,
                                       state::Storage<VehicleMusicPlayerStorage>& storage,
                                       engine::AudioSource& source)
    : _coroutines(coroutines),
      _data(data),
      _storage(storage),
      _source(source),
      _worker(&coroutines, data.playerWorker) {}

void VehicleMusicPlayer::Init(state::PlayerMachine& playerMachine, IVehicleInput& vehicleInput,
                              minigames::MiniGameMachine& jobs) {
  _jobs = &jobs;
  _playerMachine = &playerMachine;
  _vehicleInput = vehicleInput;
  _worker.SetProcessCallback([this] { return PlayerLoop(); });
  // Starts at a random track, so that sessions differ. The playlist must not be empty, because
  // Track and NextTrack divide by its size.
  _trackIndex = size_t(engine::TheRandom().Range(0, int(_data.playlist->sounds.size())));
}

void VehicleMusicPlayer::AddListeners() {
  state::ExplorationState& exploration = _playerMachine->ExplorationState;
  exploration.OnDrivingEvent.Add(this, &Self::OnDriving);
  exploration.OnWalkingEvent.Add(this, &Self::StopMusic);
  exploration.OnExitStateEvent.Add(this, &Self::StopMusic);
  _vehicleInput->ToggleMusic.Add(this, &Self::ToggleMusic);
  ListenToJobs();
}

// There are two kinds of interruption: a call mutes until it is decided, with no time limit, while
// a finished or cancelled order mutes for a fixed time. Taxi orders use only the second kind.
void VehicleMusicPlayer::ListenToJobs() {
  auto duringCalls = [this](auto& rings, auto& ends) {
    _listeningToJobs.Add(rings, [this](auto&) { Mute(); });
    _listeningToJobs.Add(ends, [this](bool) { UnMute(); });
  };
  auto afterOrders = [this](auto& job) {
    _listeningToJobs.Add(job.OnCompleteOrderEvent,
                         [this](auto&) { MuteForTime(_data.missionCompleteMuteDuration); });
    _listeningToJobs.Add(job.OnCancelOrderEvent,
                         [this](auto&) { MuteForTime(_data.missionFailMuteDuration); });
  };
  duringCalls(_jobs->HunterState.OnEnterWaitingDecisionEvent, _jobs->HunterState.OnExitWaitingDecisionEvent);
  duringCalls(_jobs->AmbulanceState.OnEnterWaitingAcceptanceEvent,
              _jobs->AmbulanceState.OnExitWaitingAcceptanceEvent);
  afterOrders(_jobs->HunterState);
  afterOrders(_jobs->AmbulanceState);
  afterOrders(_jobs->TaxiState);
}

void VehicleMusicPlayer::RemoveListeners() {
  // Without Init nothing was ever subscribed, and there is no machine to unsubscribe from.
  if (!_playerMachine) return;
  _listeningToJobs.Clear();
  state::ExplorationState& exploration = _playerMachine->ExplorationState;
  exploration.OnDrivingEvent.Remove(this, &Self::OnDriving);
  exploration.OnWalkingEvent.Remove(this, &Self::StopMusic);
  exploration.OnExitStateEvent.Remove(this, &Self::StopMusic);
  if (_vehicleInput) _vehicleInput->ToggleMusic.Remove(this, &Self::ToggleMusic);
}

bool VehicleMusicPlayer::IsMusicOn() const { return _storage.GetData().isOn; }
bool VehicleMusicPlayer::IsPlayingMusic() const { return IsMusicOn() && _source->IsPlaying(); }

// Wraps round at the end: with 3 tracks and _trackIndex at 2, Track(1) is (2 + 1) % 3, the first
// one again.
const engine::AudioClip* VehicleMusicPlayer::Track(size_t ahead) const {
  const auto& tracks = _data.playlist->sounds;
  return engine::TheContent().Find<engine::AudioClip>(
      tracks[(_trackIndex + ahead) % tracks.size()]->audioClip.key);
}

// The stop time belongs to the old track and has to go with it, or the next one would start
// somewhere in its middle.
void VehicleMusicPlayer::NextTrack() {
  _trackIndex = (_trackIndex + 1) % _data.playlist->sounds.size();
  _trackStopTime = 0;
}

void VehicleMusicPlayer::OnDriving() {
  if (IsMusicOn() && !_source->IsPlaying()) PlayMusic();
}

// The volume is set to 0 first because FadeTo starts from the current value. With the default data
// the music stays silent for 1 second and then takes 3 more to reach 0.14.
void VehicleMusicPlayer::PlayMusic() {
  engine::TheAudio().Prepare(Track());
  _source->volume = 0;
  _worker.Start();
  FadeTo(_data.Volume(), {.duration = _data.fadeDuration, .delay = _data.playDelay});
}

// Also in the silence before a track, or the music would begin once he walks.
void VehicleMusicPlayer::StopMusic() {
  _volumeTween.Stop();
  // Stopped before the source: PlayerLoop waits for the source to fall silent, and would take this
  // stop for the end of the track and move on to the next.
  _worker.Stop();
  if (!_source) return;
  // Read before Stop, while the source still has its position. Between two tracks nothing plays,
  // and the 0 set by NextTrack stands.
  if (_source->IsPlaying()) _trackStopTime = _source->Time();
  _source->volume = 0;
  _source->Stop();
}

// One run plays one track, from _trackStopTime on. If StopMusic ends it early, NextTrack is not
// reached, so the next run resumes the same track.
Routine VehicleMusicPlayer::PlayerLoop() {
  _source->clip = Track();
  _source->Play();
  _source->SetTime(_trackStopTime);
  // Gets the following track ready while this one plays, so that it need not be loaded at the
  // changeover.
  engine::TheAudio().Prepare(Track(1));
  // By the sound's own clock, which goes on in a pause.
  co_yield Wait::Until([source = _source] { return !source || !source->IsPlaying(); });
  NextTrack();
}

// Only one fade may run at a time, since two would both write the volume.
void VehicleMusicPlayer::FadeTo(float volume, engine::TweenOptions options) {
  _volumeTween.Stop();
  _volumeTween = engine::TheTweens().Float(
      this, _source->volume, volume, [this](float now) { _source->volume = now; }, std::move(options));
}

// The flag changes before anything else, so during the fade-out IsPlayingMusic is already false
// and neither Mute nor UnMute disturbs it. Listeners are told last and find the new state in
// place.
void VehicleMusicPlayer::ToggleMusic() {
  bool isOn = _storage.GetData().isOn = !IsMusicOn();
  _storage.Flush();
  isOn ? EnableMusic() : DisableMusic();
  OnMusicStateChanged(isOn);
}

// The order matters: StopMusic may store the position of the old track, and NextTrack then
// discards it. This also covers switching on again while the fade-out is still running.
void VehicleMusicPlayer::EnableMusic() {
  StopMusic();
  NextTrack();
  PlayMusic();
}

void VehicleMusicPlayer::DisableMusic() {
  FadeTo(0, {.duration = _data.fadeDuration, .onComplete = [this] { StopMusic(); }});
}

void VehicleMusicPlayer::Mute() {
  if (!IsPlayingMusic()) return;
  // A fade still in progress would overwrite the muted volume at its next step.
  _volumeTween.Stop();
  _source->volume = _data.mutedVolume;
}

// A running fade is left to reach its own target. Otherwise the volume jumps straight back to
// full.
void VehicleMusicPlayer::UnMute() {
  // Also between two tracks, or the next one would stay turned down.
  if (IsMusicOn() && _worker.IsActive() && _volumeTween.IsOver()) _source->volume = _data.Volume();
}

// The timer starts even if Mute found nothing to turn down, as UnMute checks for itself whether
// there is anything to raise.
void VehicleMusicPlayer::MuteForTime(float seconds) {
  Mute();
  _coroutines.StartCoroutine(UnMuteAfter(this, seconds));
}

// Static and given a Ref, because the routine runs on the coroutine handler and may still be
// waiting when the player is gone.
Routine VehicleMusicPlayer::UnMuteAfter(engine::Ref<VehicleMusicPlayer> self, float seconds) {
  co_yield Wait::Seconds(seconds);
  if (self) self->UnMute();
}

static const scene::SceneObject<VehicleMusicPlayer> row(
    "VehicleMusicPlayer",
    [](scene::GamePlayHandler& game) {
      // The source sits on a node of its own below the game's and plays through the music mixer
      // group. The second function passes in the machines and the input once the object is built.
      auto& source = engine::Node::Create("Radio", &game.GetNode()).AddComponent<engine::AudioSource>();
      source.group = engine::TheContent().Find<engine::MixerGroup>("mixer/music");
      return std::make_unique<Self>(game, *game.Data->vehicleMusicPlayerData,
                                    *game.SaveMachine->VehicleMusicStorage, source);
    },
    [](scene::GamePlayHandler& game, Self& self) {
      self.Init(*game.PlayerMachine, *game.PlayerHandler->GetVehicleInput(), *game.MiniGameMachine);
    });

}  // namespace vehicles
