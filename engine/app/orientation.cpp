/*
 * Asks SDL for a pair of opposite orientations, so half turns stay allowed, tells which one holds
 * now, and turns device vectors into the picture's frame.
 */
#include "engine/app/orientation.h"

#include <SDL2/SDL.h>

namespace engine {

using enum ScreenOrientation;

namespace {

// The answer while video is off or the display reports no orientation.
ScreenOrientation asked = LandscapeLeft;

bool IsLandscape(ScreenOrientation orientation) {
  return orientation == LandscapeLeft || orientation == LandscapeRight;
}

}  // namespace

void SetScreenOrientation(ScreenOrientation orientation) {
  asked = orientation;
  SDL_SetHint(SDL_HINT_ORIENTATIONS,
              IsLandscape(orientation) ? "LandscapeLeft LandscapeRight" : "Portrait PortraitUpsideDown");
  // A window that is open reads the hint again when it becomes resizable.
  if (SDL_Window* window = SDL_WasInit(SDL_INIT_VIDEO) ? SDL_GL_GetCurrentWindow() : nullptr) {
    // SDL passes on only a change of this flag, so it goes off first and then on.
    SDL_SetWindowResizable(window, SDL_FALSE);
    SDL_SetWindowResizable(window, SDL_TRUE);
  }
}

ScreenOrientation GetScreenOrientation() {
  switch (SDL_WasInit(SDL_INIT_VIDEO) ? SDL_GetDisplayOrientation(0) : SDL_ORIENTATION_UNKNOWN) {
    case SDL_ORIENTATION_PORTRAIT:
      return Portrait;
    case SDL_ORIENTATION_PORTRAIT_FLIPPED:
      return PortraitUpsideDown;
    case SDL_ORIENTATION_LANDSCAPE:
      return LandscapeLeft;
    case SDL_ORIENTATION_LANDSCAPE_FLIPPED:
      return LandscapeRight;
    default:
      return asked;
  }
}

Vec3 ToScreenFrame(Vec3 ofDevice, ScreenOrientation orientation) {
  const auto [x, y, z] = ofDevice;
  switch (orientation) {
    case PortraitUpsideDown:
      return {-x, -y, z};
    case LandscapeLeft:
      // The device's top, {0, 1, 0}, becomes {-1, 0, 0}, which is left in the picture.
      return {-y, x, z};
    case LandscapeRight:
      return {y, -x, z};
    default:
      return ofDevice;
  }
}

}  // namespace engine
