/*
 * Runs a visit to the wardrobe from the event that asks for it to the event that reports its end.
 * A request builds the customizer from a template and turns on the frame updates. Leaving goes
 * through an interstitial and then an asynchronous dressing of the player's figure, and only a
 * dressing that succeeds reaches Close, which saves, destroys the room and fires the finish event.
 * Entering prison or hospital joins that path after the advert. `_customizer` is the state they
 * share: a visit is open while it is alive.
 */
#include "game/skins/wardrobe/skin_customization_handler.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "game/core/assets/instantiate.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/start/provider_container.h"
#include "game/player/model/player_skin.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/skins/characters/skin_provider.h"
#include "game/skins/wardrobe/skin_customization_manager_data.h"
#include "game/skins/wardrobe/skin_customizer.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/event_payloads.h"
#include "game/state/player_record/player_provider.h"

namespace skins {

using Handler = SkinCustomizationHandler;

void Handler::Init() { _scenario.Init(*_game.PlayerMachine, *_game.GamePlayScenarioHandler); }

void Handler::AddListeners() {
  _scenario.AddListeners();
  _listening.Add(_game.PlayerMachine->PrisonState.OnEnterPrepareStateEvent, this,
                 &Handler::FinishCustomization);
  _listening.Add(_game.PlayerMachine->HospitalState.OnEnterPrepareStateEvent, this,
                 &Handler::FinishCustomization);
  _listening.Add(_game.EventMachine->OnSkinCustomizationStarted, this, &Handler::OnSkinCustomizationStarted);
}
void Handler::RemoveListeners() {
  _listening.Clear();
  _scenario.RemoveListeners();
}

void Handler::OnSkinCustomizationStarted(const state::SkinCustomizationStartData& start) {
  StartCustomization({start.Position.Position, start.Position.Rotation});
}

void Handler::StartCustomization(const engine::Pose& pose) {
  if (_customizer) return;
  // Outside exploration the request is refused, but the finish event still goes out, because
  // whoever asked waits for it.
  if (_game.PlayerMachine->GetCurrentState() != state::PlayerState::Exploration)
    return _game.EventMachine->FireSkinCustomizationFinish();
  _game.PlayerMachine->StartCinematic(core::Cinematic::Customization);  // the scenario starts the cut scene
  const auto* room = engine::TheContent().Find<engine::Template>(_data.skinCustomizer.key);
  if (!room) throw engine::ContentError("There is no wardrobe \"" + _data.skinCustomizer.key + "\".");
  _customizer = core::Instantiate<SkinCustomizer>(*room, {.pose = pose});
  _customizer->Init(_game, [this] { FinishCustomizationInterstitial(); });
  _game.RegisterUpdater(*this);
}

void Handler::UpdateFrame() {
  const engine::Input& input = engine::TheInput();
  // Left minus right gives 1, -1 or 0, so both keys together cancel out. At a sensitivity of 160,
  // a key held through a frame of 0.02 s turns him by 3.2 degrees.
  const float turn = float(input.IsDown("SteerLeft")) - float(input.IsDown("SteerRight"));
  if (_customizer && turn != 0)
    _customizer->RotateModel(turn * engine::TheClock().UnscaledDeltaTime() * _data.rotationSensitivity);
}

void Handler::FinishCustomizationInterstitial() {
  _game.ProviderContainer->AdvertsProvider->ShowInterstitial(
      services::AdvertsPlacements::PlacementSkinSelectClose,
      [this, life = Life()] {
        // The advert may outlast this handler, so `life` is tested before anything of `this` is
        // touched.
        if (life.IsAlive()) FinishCustomization();
      },
      core::InterStyle::Instant);
}

void Handler::FinishCustomization() {
  _game.UnregisterUpdater(*this);
  // Prison and hospital come here whether or not the wardrobe is open; without a customizer there
  // is nothing to put on or close.
  if (!_customizer) return;
  engine::Task<> dressing = _game.ProviderContainer->SkinProvider->Attach(
      *_game.PlayerHandler->GetPlayerSkin()->Configuration(), _customizer->GetResult());
  // Only success leads to Close. After a failure the customizer lives on, so IsOpen stays true and
  // no finish event is sent.
  dressing.Then([this, dressing, life = Life()] {
    if (!life.IsAlive()) return;
    if (dressing.IsSucceeded()) return Close();
    core::CrashLogger::LogError("[Wardrobe] His clothes could not be put on; it stays open.");
  });
}

void Handler::Close() {
  // The record takes over the new look from the figure before the save, which would otherwise
  // store the old one.
  _game.ProviderContainer->PlayerProvider->SyncFromConfiguration(
      *_game.PlayerHandler->GetPlayerSkin()->Configuration());
  _game.SilentSave();
  if (_customizer) _customizer->GetNode().Destroy();
  // Emptied before the finish event, so that a listener which asks IsOpen, or asks for the
  // wardrobe again, finds it closed.
  _customizer.Clear();
  _game.EventMachine->FireSkinCustomizationFinish();
  _scenario.RestoreScene();
  OnCloseEvent();
}

namespace {

ENGINE_TEMPLATE("SkinCustomizer", [](engine::Node& node) { node.AddComponent<SkinCustomizer>(); });

const scene::SceneObject<Handler> row(
    "SkinCustomizationHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<Handler>(game, *game.Data->skinCustomizationManagerData);
    },
    [](scene::GamePlayHandler&, Handler& self) { self.Init(); });

}  // namespace
}  // namespace skins
