/*
 * Runs one inspection from Open to Dispose: it holds the player, poses his actor beside the
 * podium, hides what he carries and makes the camera. Orbit, Tick and SetBounds then pass through
 * to that camera. An interruption only raises OnInterruptedEvent; the session stays open until its
 * owner calls Dispose. Dispose undoes what Open did, and the destructor calls it too.
 */
#include "game/machines/dreams/inspection/inspection_session.h"

#include <algorithm>
#include <cmath>

#include "engine/render/cameras/camera.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/loading/scene_provider.h"
#include "game/machines/dreams/inspection/inspection_camera.h"
#include "game/machines/dreams/podium/dream_podium_view.h"
#include "game/player/player_handler.h"
#include "game/shop/offers/offer_event_data.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/weapons/kit/item_manager.h"

namespace machines {

using engine::Quat;
using engine::Vec3;

constexpr Vec3 kActorSize{0.8f, 1.9f, 0.8f};
constexpr float kAircraftSide = 2.3f, kAircraftFront = 1.8f;  // where he stands by one, in metres

void DreamMachineInterruptions::Listen(core::Subscriptions& to, std::function<void()> interrupt) const {
  to.Add(gameMachine.KilledState.OnEnterPrepareStateEvent, interrupt);
  to.Add(gameMachine.ArrestedState.OnEnterPrepareStateEvent, interrupt);
  to.Add(playerMachine.ExplorationState.OnExitPrepareStateEvent, interrupt);
  to.Add(scenes.OnLoadingStartedEvent, interrupt);
  // Offer events with another action than "show" do not end the inspection.
  to.Add(events.OnShopOffer, [interrupt](const shop::OfferEventData& offer) {
    if (offer.Action == "show") interrupt();
  });
  to.Add(events.OnShopShow, [interrupt](auto&&...) { interrupt(); });
  to.Add(events.OnShopProductShow, [interrupt](auto&&...) { interrupt(); });
}

DreamMachineInspectionSession::DreamMachineInspectionSession(const DreamMachineInterruptions& interruptions,
                                                             player::PlayerHandler& player,
                                                             const state::InventoryMapperProvider& mapper,
                                                             weapons::ItemManager* items)
    : _interruptions(interruptions), _player(player), _mapper(mapper), _items(items) {}
DreamMachineInspectionSession::~DreamMachineInspectionSession() { Dispose(); }

// Open does not ask this itself, so the caller must do so first; a second Open would take the hold
// and the protection twice.
bool DreamMachineInspectionSession::CanOpen() const {
  const auto& exploring = _interruptions.playerMachine.ExplorationState;
  return !_isOpen && exploring.IsActive() && _player.IsWalker() && !_player.IsPaused();
}

void DreamMachineInspectionSession::Open(DreamMachinePodiumView& podium) {
  _isOpen = true;
  // PlaceActor reads _podium, so this must be set before it is called below.
  _podium = podium;
  _hold.Take({.player = state::PlayerPauseType::Shop});
  _camera =
      DreamMachineInspectionCamera::Make(*_player.GetCurrentCamera(), podium, _player.GetMovingTransform());
  PlaceActor(_camera->Bounds(), false);
  // Remembers whether the items were in sight, so that Dispose does not bring out ones that were
  // hidden before.
  _hidItems = _items && !_items->IsHidden();
  if (_hidItems) _items->SetHidden(true);
  _player.AddProtection();
  // Listening starts last, so nothing raised by the steps above can interrupt a session that is
  // half open.
  _interruptions.Listen(_listening, [this] { OnInterruptedEvent(); });
}

// Works in the anchor's space, so the result holds however the podium is turned. With half-width
// 3, half-depth 3 and the middle at zero he would stand at 3.8 and 1.8, which is 4.2 metres out;
// the limit of 3.9 pulls him in to about 3.5 and 1.7.
engine::Bounds DreamMachineInspectionSession::PlaceActor(const engine::Bounds& bounds, bool isAircraft) {
  const engine::Node& anchor = *_podium->modelAnchor;
  const Vec3 middle = anchor.ToLocal(bounds.Center());
  float width = 0, depth = 0;
  for (int corner = 0; corner < 8; ++corner) {
    const Vec3 at = anchor.ToLocal(
        {corner & 1 ? bounds.max.x : bounds.min.x, bounds.min.y, corner & 4 ? bounds.max.z : bounds.min.z});
    width = std::max(width, std::fabs(at.x - middle.x));
    depth = std::max(depth, std::fabs(at.z - middle.z));
  }
  // On the side from which the camera looks, and facing it.
  const Vec3 toCamera = Quat::Yaw(_podium->InspectionOrbit().x) * Vec3(0, 0, -1);
  const float side = (anchor.Rotation().Inverse() * toCamera).x >= 0 ? 1 : -1;
  // Wings and rotors make an aircraft's bounds far wider than its body, so its place is fixed and
  // does not follow them.
  Vec3 at = isAircraft
                ? Vec3{kAircraftSide * side, 0, kAircraftFront}
                : Vec3{middle.x + (width + ActorSideGap) * side, 0, middle.z + depth * ActorFrontShare};
  if (at.Length() > ActorMaxRadius) at = at.Normalized() * ActorMaxRadius;
  const Vec3 feet = anchor.ToWorld(at);
  _player.ShowActorPosed(feet, Quat::LookRotation(toCamera));
  return engine::Bounds::FromCenter(feet + Vec3::Up() * (kActorSize.y / 2), kActorSize);
}

void DreamMachineInspectionSession::SetBounds(const engine::Bounds& bounds, std::vector<engine::Bounds> parts,
                                              const state::ItemObject* vehicle) {
  // After Dispose _podium is empty, so a model that arrives late changes nothing.
  if (!_camera || !_podium || bounds.IsEmpty()) return;
  const core::UnitSettings* unit = _mapper.GetUnitSettingsByItemObject(vehicle);
  const bool isAircraft = unit && (unit->unitCategory == core::UnitCategory::Helicopter ||
                                   unit->unitCategory == core::UnitCategory::Plane);
  // He joins the parts but not the bounds: the camera backs off far enough to show him, yet still
  // turns about the vehicle's middle.
  parts.push_back(PlaceActor(bounds, isAircraft));
  _camera->SetBounds(bounds, std::move(parts));
}

void DreamMachineInspectionSession::Orbit(engine::Vec2 delta) {
  if (_camera) _camera->Orbit(delta);
}
void DreamMachineInspectionSession::Tick(float panelFraction) {
  if (_camera) _camera->Tick(panelFraction);
}

void DreamMachineInspectionSession::Dispose() {
  // Makes a second call harmless, such as the destructor's after an explicit Dispose.
  if (!_isOpen) return;
  _isOpen = false;
  // Stops listening before the rest is undone, so closing cannot raise OnInterruptedEvent.
  _listening.Clear();
  if (_camera) _camera->GetNode().Destroy();
  _podium.Clear();
  // If he has died, been arrested or otherwise left exploration, his actor is not touched here.
  if (_interruptions.playerMachine.ExplorationState.IsActive() && _player.IsWalker()) _player.HideActor();
  _player.RemoveProtection();
  if (_hidItems && _items) _items->SetHidden(false);
  _hold.Release();
}

}  // namespace machines
