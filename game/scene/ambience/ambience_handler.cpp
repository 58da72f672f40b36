#include "game/scene/ambience/ambience_handler.h"

#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/catalogues/catalogues.h"
#include "game/player/player_handler.h"
#include "game/scene/ambience/ambience_manager_data.h"
#include "game/scene/ambience/ambience_sound_producer.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/modes/player_machine.h"
#include "game/world/city/city.h"

namespace scene {

AmbienceHandler::AmbienceHandler(core::ICoroutineHandler& coroutines, AmbienceBindings bindings,
                                 const AmbienceManagerData& data)
    : _coroutines(coroutines),
      _bindings(std::move(bindings)),
      _data(data),
      _checkWorker(&coroutines, data.checkWorker) {}

void AmbienceHandler::Init(state::PlayerMachine& playerMachine, std::function<engine::Vec3()> playerPosition,
                           std::function<core::DayPeriod()> dayPeriod) {
  _playerMachine = &playerMachine;
  _playerPosition = std::move(playerPosition);
  _dayPeriod = std::move(dayPeriod);
  _bindings.primaryAmbience.SetClips(*_data.defaultAmbience);
  _checkWorker.SetProcessCallback([this] { return _isMuted ? engine::Routine() : MixSources(); });
}

void AmbienceHandler::AddListeners() {
  _playerMachine->ExplorationState.OnEnterStateEvent.Add(this, &AmbienceHandler::OnExplorationEnter);
  _playerMachine->ExplorationState.OnExitStateEvent.Add(this, &AmbienceHandler::OnExplorationExit);
}

void AmbienceHandler::RemoveListeners() {
  if (!_playerMachine) return;
  _playerMachine->ExplorationState.OnEnterStateEvent.Remove(this, &AmbienceHandler::OnExplorationEnter);
  _playerMachine->ExplorationState.OnExitStateEvent.Remove(this, &AmbienceHandler::OnExplorationExit);
}

void AmbienceHandler::Fade(AmbienceMixer& mixer, float volume) const {
  mixer.FadeVolume(volume, _dayPeriod(), _data.instantFadeSpeed);
}

engine::Wait AmbienceHandler::Faded(const AmbienceMixer& mixer) {
  return engine::Wait::Until([&mixer] { return !mixer.IsFading(); });
}

AmbienceHandler::AmbienceParameters AmbienceHandler::ScanAmbienceParameters() const {
  engine::Vec3 player = _playerPosition();
  AmbienceSoundProducer* nearest = nullptr;
  float least = 0;
  for (const auto& producer : _bindings.producers) {
    float distance = engine::Vec3::Distance(producer->GetNode().Position(), player);
    if (distance <= producer->OuterRadius && (!nearest || distance <= least))
      nearest = producer.Get(), least = distance;
  }
  float city = _data.defaultAmbience->volume;
  if (!nearest) return {city};
  float weight = least <= nearest->InnerRadius
                     ? 1
                     : engine::InverseLerp(nearest->OuterRadius, nearest->InnerRadius, least);
  return {(1 - weight) * city, weight * nearest->Clips.volume, nearest};
}

engine::Routine AmbienceHandler::MixSources() {
  const AmbienceParameters scan = ScanAmbienceParameters();
  AmbienceMixer& secondary = _bindings.secondaryAmbience;
  // Along a shore one producer follows the next with the same clips, and the sea doesn't pause between them.
  if (scan.SecondaryProducer && _secondaryClips != &scan.SecondaryProducer->Clips) {
    int mutings = _mutings;
    _secondaryClips = &scan.SecondaryProducer->Clips;
    Fade(secondary, 0);
    co_yield Faded(secondary);
    secondary.SetClips(*_secondaryClips);
    if (mutings != _mutings) co_return;
  }
  Fade(_bindings.primaryAmbience, scan.PrimaryVolume);
  Fade(secondary, scan.SecondaryVolume);
  co_yield Faded(secondary);
}

void AmbienceHandler::OnExplorationExit() {
  _isMuted = true;
  ++_mutings;
  Fade(_bindings.primaryAmbience, 0);
  Fade(_bindings.secondaryAmbience, 0);
}

void AmbienceHandler::OnExplorationEnter() {
  if (_isMuted) _coroutines.StartCoroutine(Unmute());
}

engine::Routine AmbienceHandler::Unmute() {
  int mutings = _mutings;
  Fade(_bindings.primaryAmbience, _data.defaultAmbience->volume);
  co_yield Faded(_bindings.primaryAmbience);
  if (mutings == _mutings) _isMuted = false;
}

namespace {

constexpr float kInnerShare = 0.5f;  // of a place's radius

AmbienceMixer AddMixer(engine::Node& parent, const char* name) {
  engine::Node& node = engine::Node::Create(name, &parent);
  auto add = [&]() -> engine::AudioSource& {
    auto& source = node.AddComponent<engine::AudioSource>(nullptr, true);
    source.group = engine::TheContent().Find<engine::MixerGroup>("mixer/ambience");
    source.volume = 0;
    return source;
  };
  engine::AudioSource& day = add();
  return {day, add()};
}

const ScenePart part("Ambience", [](SceneBuild& build) {
  engine::Node& root = build.Add("Ambience");
  AmbienceBindings bindings{{}, AddMixer(root, "Primary"), AddMixer(root, "Secondary")};
  for (const world::Place* place : build.city.FindAll(world::PlaceKind::Ambience)) {
    auto* clips = engine::TheContent().Find<core::AmbienceClips>("places/" + place->what);
    if (!clips)
      throw engine::ContentError("The place \"" + place->name + "\" has an unknown sound: \"" + place->what +
                                 "\".");
    engine::Node& node = engine::Node::Create(place->name, &root);
    node.SetPosition(place->position);
    bindings.producers.emplace_back(
        node.AddComponent<AmbienceSoundProducer>(*clips, place->radius * kInnerShare, place->radius));
  }
  build.game.Bind(std::move(bindings));
});

const SceneObject<AmbienceHandler> row(
    "AmbienceHandler",
    [](GamePlayHandler& game) {
      return std::make_unique<AmbienceHandler>(game, game.Bindings<AmbienceBindings>(),
                                               *game.Data->ambienceManagerData);
    },
    [](GamePlayHandler& game, AmbienceHandler& self) {
      self.Init(
          *game.PlayerMachine, [player = game.PlayerHandler] { return player->GetPosition(); },
          [cycle = game.DayNightCycleHandler] { return cycle->GetCurrentDayPeriod(); });
    });

}  // namespace
}  // namespace scene
