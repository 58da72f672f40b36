/*
 * Turns the state of a joystick into direction events, and hooks the resets to the application
 * and, if there is a provider, to the pause and play of the game.
 */
#include "game/player/input/joystick_event_proxy.h"

#include <utility>

#include "engine/app/application.h"
#include "engine/engine.h"
#include "engine/ui/joystick.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/time_scale_provider.h"

namespace player {

void JoystickEventProxy::OnCreated() {
  engine::TheApplication().OnFocus.Add(this, &JoystickEventProxy::OnFocusOrPause);
  engine::TheApplication().OnPause.Add(this, &JoystickEventProxy::OnFocusOrPause);
  core::ProviderContainer* container = core::ProviderContainer::Instance;
  if (!container || !container->TimeScaleProvider) return;
  container->TimeScaleProvider->OnPauseEvent.Add(this, &JoystickEventProxy::ResetInput);
  container->TimeScaleProvider->OnPlayEvent.Add(this, &JoystickEventProxy::ResetInput);
}

void JoystickEventProxy::OnUpdate() {
  // The exchange returns the flag of the last frame and stores the present one, which the right
  // side then reads. Held, held, free, free raises the event in the first three frames.
  if (std::exchange(_wasHeld, joystick->IsHeld()) || _wasHeld) onHandleDirection(joystick->Direction());
}

}  // namespace player
