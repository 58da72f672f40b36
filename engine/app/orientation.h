#pragma once
// Which way up the picture stands on a device that can be turned. A desktop's window stays as it is.

#include "engine/data/enum.h"
#include "engine/math/vec.h"

namespace engine {

// In LandscapeLeft the device's top points to the left.
ENGINE_ENUM(ScreenOrientation, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight);

// From now on the picture stands so. It still turns over by half a turn with the device, but never by a quarter.
void SetScreenOrientation(ScreenOrientation orientation);
// As it stands now; on a display that does not tell, as it was asked to.
ScreenOrientation GetScreenOrientation();

// A direction of the upright device, as the player sees it: x to the right of the picture, y to its top, z towards him.
Vec3 ToScreenFrame(Vec3 ofDevice, ScreenOrientation orientation);

}  // namespace engine
