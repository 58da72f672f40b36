#include "game/minigames/races/ui/race_air_checkpoint_navigation.h"

#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/ui/ui.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/word_ids.h"
#include "game/map/guides/navigation_arrow.h"
#include "game/map/mini_map_module.h"
#include "game/minigames/races/session/i_race_session.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"

namespace minigames {

namespace make = engine::make;
using engine::Vec3;
using Self = RaceAirCheckpointNavigation;

make::Element Self::Make() {
  return make::Layer("AirNavigation").Do([](engine::Node& node) {
    make::Text("", "hud")
        .Named("RingHeight")
        .FontSize(44)
        .Size(240, 56)
        .Align(engine::Place::Center)
        .Center()
        .Hidden()
        .Keep(node.AddComponent<Self>().height)
        .Build(node);
  });
}

void Self::Bind(std::shared_ptr<IRaceSession> session, map::MiniMapModule* miniMap,
                player::PlayerHandler& player) {
  Hide();
  _session = std::move(session), _miniMap = miniMap, _player = player;
  _displayedHeight.reset();
  SetEnabled(_session != nullptr);
}

void Self::Hide() {
  if (height) height->GetNode().SetActive(false);
  if (!_target) return;
  if (_miniMap) _miniMap->DeactivateNavigator(*_target);
  std::exchange(_target, nullptr)->Destroy();
}

bool Self::IsNeeded() const {
  if (!_session || !_session->IsRunning() || !_session->PlayerVehicle() || !_miniMap) return false;
  const engine::Camera* camera = _player->GetCurrentCamera();
  if (!camera) return false;
  const Vec3 ring = camera->ToScreen(_session->PlayerProgress()->Target().Position);
  const engine::Vec2 size = engine::TheUi().ScreenSize();
  const bool isInView = ring.z >= camera->near && ring.z <= camera->far &&
                        engine::Rect{0, 0, size.x, size.y}.Contains({ring.x, ring.y});
  return !isInView || _session->HasMissedCheckpoint();
}

void Self::OnLateUpdate() {
  if (!IsNeeded()) return Hide();
  const bool begins = !_target;
  if (begins) _target = engine::Node::Create("Next ring");
  _target->SetPosition(_session->PlayerProgress()->Target().Position);
  if (begins) _miniMap->ActivateNavigator(*_target, false);
  ShowHeight();
}

void Self::ShowHeight() {
  map::NavigationArrow* arrow = _miniMap->Arrow();
  height->GetNode().SetActive(arrow && arrow->IsActive());
  if (!height->GetNode().IsActiveSelf()) return;
  arrow->LateUpdateFrame();
  const int metres = int(std::nearbyint(_target->Position().y - _session->PlayerVehicle()->Position().y));
  if (std::exchange(_displayedHeight, metres) != metres) {
    height->SetText(metres > 0 ? core::NumberWithSign(metres, core::Unit::Metres)
                               : core::Number(metres, core::Unit::Metres));
  }
  const Vec3 at = _player->GetCurrentCamera()->ToScreen(arrow->GetNode().Position());
  engine::Box& area = GetNode().Require<engine::Box>();
  height->GetNode().Require<engine::Box>().SetPosition(area.FromScreen({at.x, at.y}) -
                                                       area.LocalRect().Center() + heightOffset);
}

}  // namespace minigames
