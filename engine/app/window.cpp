#include "engine/app/window.h"

#include <SDL2/SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <cstdlib>
#include <string>
#include <string_view>

#include "engine/app/application.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/engine.h"

namespace engine {

struct Window::System {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;

  ~System() {
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
  }
};

namespace {

// A display that goes away ends the program from within whatever call has noticed it, and SDL_Quit would then wait for
// it for ever. So the game saves, and ends without a farewell.
int EndWithoutDisplay(void*) {
  log::Warning("[Window] The display is gone.");
  try {
    TheApplication().Quit(1);
  } catch (const InvalidOperation&) {  // the engine is gone too
  }
  log::CloseFile();
  std::_Exit(1);
}

void HeedLostDisplay() {
  using Handler = int (*)(void*);
  void* library = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);  // null: there is no X here
  void* setter = library ? dlsym(library, "XSetIOErrorHandler") : nullptr;
  if (setter) reinterpret_cast<Handler (*)(Handler)>(setter)(EndWithoutDisplay);
}

// The system's graphics stay open until the program ends: opening them again costs a tenth of a second, and drivers that
// are unloaded leave things behind.
void OpenVideo(const char* driver) {
  static std::string opened;
  static bool isOpen = false;
  if (isOpen && opened == driver) return;
  if (isOpen) SDL_QuitSubSystem(SDL_INIT_VIDEO);
  isOpen = false;
  if (*driver) SDL_SetHint(SDL_HINT_VIDEODRIVER, driver);
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    throw IoError(fmt::format("The screen can't be opened: {}", SDL_GetError()));
  }
  [[maybe_unused]] static const int closes = std::atexit(SDL_Quit);
  HeedLostDisplay();
  opened = driver;
  isOpen = true;
}

void ToggleFullScreen(SDL_Window* window) {
  const bool isFull = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
  SDL_SetWindowFullscreen(window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

[[noreturn]] void Fail(const char* what) { throw IoError(fmt::format("{}: {}", what, SDL_GetError())); }

SDL_Window* CreateWindow(const EngineOptions& options, bool es) {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK,
                      es ? SDL_GL_CONTEXT_PROFILE_ES : SDL_GL_CONTEXT_PROFILE_CORE);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, es ? 0 : 3);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  unsigned flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  if (!options.hasWindow) flags |= SDL_WINDOW_HIDDEN;
  return SDL_CreateWindow("Zelvorin", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                          options.height, flags);
}

}  // namespace

Window::Window(const EngineOptions& options) : _size(float(options.width), float(options.height)) {
  if (!options.draws) return;
  OpenVideo(options.hasWindow ? "" : "offscreen");
  // Without a display the system would play where nobody sees it.
  std::string_view driver = SDL_GetCurrentVideoDriver();
  if (options.hasWindow && (driver == "offscreen" || driver == "dummy") && !std::getenv("SDL_VIDEODRIVER")) {
    throw IoError("There is no display for a window. --off-screen plays without one.");
  }
  _system = std::make_unique<System>();
  // Phones speak OpenGL ES; a desktop that doesn't gets the same calls through its core profile.
  for (bool es : {true, false}) {
    _system->window = CreateWindow(options, es);
    if (!_system->window) continue;
    _system->context = SDL_GL_CreateContext(_system->window);
    if (_system->context) break;
    SDL_DestroyWindow(_system->window);
    _system->window = nullptr;
  }
  if (!_system->context) Fail("No OpenGL ES 3.0 or OpenGL 3.3 to draw with");
  static bool keepsDriver = false;
  if (!keepsDriver) keepsDriver = SDL_GL_LoadLibrary(nullptr) == 0;
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(_system->window, &width, &height);
  if (width > 0 && height > 0) _size = {float(width), float(height)};
  _visible = options.hasWindow;
  if (_visible) SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);  // a game without one is fine
  SDL_StopTextInput();
}

Window::~Window() = default;

void Window::AddListener(WindowListener& listener) { _listeners.push_back(&listener); }
void Window::RemoveListener(WindowListener& listener) { std::erase(_listeners, &listener); }

bool Window::MakeContext() {
  if (!_system) return false;
  if (SDL_GL_MakeCurrent(_system->window, _system->context) != 0) Fail("The graphics context can't be used");
  return true;
}

void Window::RenewContext() {
  if (!_system) return;
  SDL_GL_DeleteContext(_system->context);
  _system->context = SDL_GL_CreateContext(_system->window);
  if (!_system->context) Fail("The graphics context was lost, and a new one can't be made");
  MakeContext();
}

void Window::SetVSync(int displayFrames) {
  if (!_system || !_visible || displayFrames == _vSync) return;
  _vSync = displayFrames;
  SDL_GL_SetSwapInterval(displayFrames);
}

void Window::Show() {
  if (_system && _visible) SDL_GL_SwapWindow(_system->window);
}

bool Window::HasTouchScreen() const {
  if (!_system || !_visible) return true;
  for (int i = 0; i < SDL_GetNumTouchDevices(); ++i) {
    if (SDL_GetTouchDeviceType(SDL_GetTouchDevice(i)) == SDL_TOUCH_DEVICE_DIRECT) return true;
  }
  return false;
}

float Window::Dpi() const {
  float dpi = 0;
  if (_system && _visible)
    SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(_system->window), &dpi, nullptr, nullptr);
  return dpi;
}

void Window::CaptureMouse(bool capture) {
  if (_system && _visible) SDL_SetRelativeMouseMode(capture ? SDL_TRUE : SDL_FALSE);
}

void Window::StartTextInput(Rect field) {
  if (!_system) return;
  SDL_Rect area{int(field.x), int(_size.y - field.Top()), int(field.width), int(field.height)};
  SDL_SetTextInputRect(&area);
  SDL_StartTextInput();
}

void Window::StopTextInput() {
  if (_system) SDL_StopTextInput();
}

void Window::PumpEvents() {
  if (!_system) return;
  int width = 1, height = 1;
  SDL_GetWindowSize(_system->window, &width, &height);
  Vec2 scale(_size.x / float(std::max(width, 1)), _size.y / float(std::max(height, 1)));
  auto pixel = [&](int x, int y) { return Vec2(float(x) * scale.x, _size.y - float(y) * scale.y); };
  auto tell = [&](auto&& what) {
    for (WindowListener* listener : std::vector(_listeners)) {
      Guard("a window event", [&] { what(*listener); });
    }
  };
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    switch (event.type) {
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP: {
        TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                           : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                        : TouchPhase::Moved;
        Vec2 position(event.tfinger.x * _size.x, (1 - event.tfinger.y) * _size.y);
        tell([&](auto& l) { l.OnTouch(event.tfinger.fingerId, phase, position); });
        break;
      }
      case SDL_MOUSEMOTION:
        tell([&](auto& l) {
          l.OnMouseMove(pixel(event.motion.x, event.motion.y),
                        {float(event.motion.xrel) * scale.x, -float(event.motion.yrel) * scale.y});
        });
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP: {
        int button = event.button.button == SDL_BUTTON_LEFT     ? 0
                     : event.button.button == SDL_BUTTON_RIGHT  ? 1
                     : event.button.button == SDL_BUTTON_MIDDLE ? 2
                                                                : event.button.button - 1;
        tell([&](auto& l) {
          l.OnMouseButton(button, event.type == SDL_MOUSEBUTTONDOWN, pixel(event.button.x, event.button.y));
        });
        break;
      }
      case SDL_MOUSEWHEEL:
        tell([&](auto& l) { l.OnMouseWheel({event.wheel.preciseX, event.wheel.preciseY}); });
        break;
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        if (event.type == SDL_KEYDOWN && event.key.keysym.scancode == SDL_SCANCODE_F11 && !event.key.repeat) {
          ToggleFullScreen(_system->window);
          break;
        }
        tell([&](auto& l) {
          l.OnKey(event.key.keysym.scancode, event.type == SDL_KEYDOWN, event.key.repeat != 0);
        });
        break;
      case SDL_TEXTINPUT:
        tell([&](auto& l) { l.OnText(event.text.text); });
        break;
      case SDL_CONTROLLERDEVICEADDED:
        SDL_GameControllerOpen(event.cdevice.which);
        break;
      case SDL_CONTROLLERBUTTONDOWN:
      case SDL_CONTROLLERBUTTONUP:
        tell([&](auto& l) { l.OnPadButton(event.cbutton.button, event.type == SDL_CONTROLLERBUTTONDOWN); });
        break;
      case SDL_CONTROLLERAXISMOTION: {
        int axis = event.caxis.axis;
        if (axis >= SDL_CONTROLLER_AXIS_TRIGGERLEFT) {
          tell([&](auto& l) {
            l.OnPadButton(100 + axis - SDL_CONTROLLER_AXIS_TRIGGERLEFT, event.caxis.value > 16000);
          });
          break;
        }
        auto* pad = SDL_GameControllerFromInstanceID(event.caxis.which);
        auto read = [&](int which) {
          return float(SDL_GameControllerGetAxis(pad, SDL_GameControllerAxis(which))) / 32767;
        };
        bool right = axis >= SDL_CONTROLLER_AXIS_RIGHTX;
        tell([&](auto& l) { l.OnPadStick(right, {read(right ? 2 : 0), -read(right ? 3 : 1)}); });
        break;
      }
      case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
          int w = 0, h = 0;
          SDL_GL_GetDrawableSize(_system->window, &w, &h);
          _size = {float(std::max(w, 1)), float(std::max(h, 1))};
          tell([&](auto& l) { l.OnResized(_size); });
        } else if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED ||
                   event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
          tell([&](auto& l) { l.OnFocusChanged(event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED); });
        } else if (event.window.event == SDL_WINDOWEVENT_MINIMIZED ||
                   event.window.event == SDL_WINDOWEVENT_RESTORED) {
          tell([&](auto& l) { l.OnPauseChanged(event.window.event == SDL_WINDOWEVENT_MINIMIZED); });
        }
        break;
      case SDL_APP_WILLENTERBACKGROUND:
        tell([](auto& l) { l.OnPauseChanged(true); });
        break;
      case SDL_APP_DIDENTERFOREGROUND:
        tell([](auto& l) { l.OnPauseChanged(false); });
        break;
      case SDL_APP_LOWMEMORY:
        tell([](auto& l) { l.OnLowMemory(); });
        break;
      case SDL_QUIT:
        tell([](auto& l) { l.OnQuitAsked(); });
        break;
      default:
        break;
    }
  }
}

}  // namespace engine
