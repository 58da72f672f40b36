/*
 * Builds a button that a tap works on the ground and a hold works high up. Make puts the ring
 * inside the button, and OnCreated finds it again by its name. While a finger is down, each frame
 * adds to the held time and fills the ring; once it is full, the leave callback runs.
 */
#include "game/vehicles/features/hud/way_out.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"

namespace vehicles {

namespace make = engine::make;

make::Element WayOut::Make(make::Element button, float size, std::function<bool()> isHighUp,
                           std::function<void()> leave) {
  auto ring = make::Picture("Held", size, size).Center().Tint("money").Do([size](engine::Node& node) {
    auto& image = node.Require<engine::Image>();
    image.blocksTouches = false;
    image.radius = size / 2;
    image.filling = engine::Image::Filling::Radial;
    image.fill = 0;
    node.AddComponent<engine::CanvasGroup>().alpha = 0.6f;
  });
  return button.With(ring).Component<WayOut>(std::move(isHighUp), std::move(leave));
}

void WayOut::OnCreated() {
  _ring = GetNode().Find("Held")->Require<engine::Image>();
  GetNode().Require<engine::Button>().OnClick.Add(this, &WayOut::OnClick);
}

void WayOut::OnPointerDown(const engine::Pointer&) { _held = 0; }

void WayOut::OnPointerUp(const engine::Pointer&) {
  // OnClick compares this with the current frame: a click in the frame of a lift came from a
  // finger, any other leaves at once.
  _liftedInFrame = engine::TheClock().FrameCount();
  OnDisabled();
}

void WayOut::OnDisabled() {
  _held = -1;
  if (_ring) _ring->fill = 0;
}

void WayOut::OnUpdate() {
  if (_held < 0) return;
  if (!_isHighUp()) {
    _held = 0, _ring->fill = 0;
    return;
  }
  _held += engine::TheClock().DeltaTime();
  // 0.3 s of the 0.6 s fill half the ring.
  _ring->fill = engine::Clamp01(_held / kHold);
  if (_held < kHold) return;
  // Stops the count before leaving, or the next frame would leave again.
  OnDisabled();
  _leave();
}

void WayOut::OnClick() {
  if (_liftedInFrame != engine::TheClock().FrameCount() || !_isHighUp()) return _leave();
  if (auto* game = scene::GamePlayHandler::Instance; game && game->EventMachine)
    game->EventMachine->FireQuickMessage(core::Ln::Get(core::WordIDs::way_out_hold));
}

}  // namespace vehicles
