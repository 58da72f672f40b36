/*
 * Opens the system's video, makes a window with an OpenGL context, and turns SDL's events into
 * calls on the listeners. The constructor opens video, then tries one kind of context after the
 * other; with drawing turned off it makes no System, and the methods that need one return early.
 * PumpEvents takes the events one by one, keeps the size current, and passes them through Tell to
 * the listeners, which get positions in pixels counted from the lower left. Video itself outlasts
 * the window and is closed at the program's exit.
 */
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

  // The context goes first, as it was made for the window.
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
  // _Exit runs neither destructors nor atexit handlers, which keeps SDL_Quit out of it, so the log
  // has to be closed by hand.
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
  // Otherwise SDL would also report touches as a mouse.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    throw IoError(fmt::format("The screen can't be opened: {}", SDL_GetError()));
  }
  // A static is set up once, so SDL_Quit is registered a single time however often the driver
  // changes.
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
  // SDL reads these attributes when it makes the window and the context, so they are set before:
  // 3.0 for ES, 3.3 for the core profile.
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

// --- what the system reports, in the listeners' words ---

struct Screen {
  Vec2 size;   // pixels
  Vec2 scale;  // pixels for each of the window's own units
  // SDL counts y downwards. In a window of 800 by 600 units with 1600 by 1200 pixels the scale is
  // 2, and (100, 50) becomes (200, 1100).
  Vec2 At(int x, int y) const { return {float(x) * scale.x, size.y - float(y) * scale.y}; }
};

void TellTouch(WindowListener& l, const SDL_TouchFingerEvent& e, const Screen& screen) {
  const TouchPhase phase = e.type == SDL_FINGERDOWN ? TouchPhase::Began
                           : e.type == SDL_FINGERUP ? TouchPhase::Ended
                                                    : TouchPhase::Moved;
  // Fingers come as fractions of the window: (0.25, 0.75) on 1600 by 1200 pixels is (400, 300).
  l.OnTouch(e.fingerId, phase, {e.x * screen.size.x, (1 - e.y) * screen.size.y});
}

void TellMouseButton(WindowListener& l, const SDL_MouseButtonEvent& e, const Screen& screen) {
  // SDL numbers left 1, middle 2 and right 3, so the last two change places. Further buttons move
  // down by one: 4 becomes 3.
  const int button = e.button == SDL_BUTTON_LEFT     ? 0
                     : e.button == SDL_BUTTON_RIGHT  ? 1
                     : e.button == SDL_BUTTON_MIDDLE ? 2
                                                     : e.button - 1;
  l.OnMouseButton(button, e.type == SDL_MOUSEBUTTONDOWN, screen.At(e.x, e.y));
}

void TellPadAxis(WindowListener& l, const SDL_ControllerAxisEvent& e) {
  if (e.axis >= SDL_CONTROLLER_AXIS_TRIGGERLEFT) {
    // Axes 4 and 5 become buttons 100 and 101, down from about half of the full 32767.
    l.OnPadButton(100 + e.axis - SDL_CONTROLLER_AXIS_TRIGGERLEFT, e.value > 16000);
    return;
  }
  auto* pad = SDL_GameControllerFromInstanceID(e.which);
  // An event carries one axis, but listeners get the whole stick, so both are read afresh. SDL's y
  // grows downwards, hence the minus below.
  auto read = [&](SDL_GameControllerAxis axis) {
    return float(SDL_GameControllerGetAxis(pad, axis)) / 32767;
  };
  if (e.axis >= SDL_CONTROLLER_AXIS_RIGHTX) {
    l.OnPadStick(true, {read(SDL_CONTROLLER_AXIS_RIGHTX), -read(SDL_CONTROLLER_AXIS_RIGHTY)});
  } else {
    l.OnPadStick(false, {read(SDL_CONTROLLER_AXIS_LEFTX), -read(SDL_CONTROLLER_AXIS_LEFTY)});
  }
}

void TellWindow(WindowListener& l, const SDL_WindowEvent& e, const Screen& screen) {
  switch (e.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      // PumpEvents has already put the new pixel size in here; the event's own numbers are in
      // window units.
      return l.OnResized(screen.size);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
    case SDL_WINDOWEVENT_FOCUS_LOST:
      return l.OnFocusChanged(e.event == SDL_WINDOWEVENT_FOCUS_GAINED);
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_RESTORED:
      return l.OnPauseChanged(e.event == SDL_WINDOWEVENT_MINIMIZED);
    default:
      return;
  }
}

void Tell(WindowListener& l, const SDL_Event& e, const Screen& screen) {
  switch (e.type) {
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return TellTouch(l, e.tfinger, screen);
    case SDL_MOUSEMOTION:
      return l.OnMouseMove(screen.At(e.motion.x, e.motion.y),
                           {float(e.motion.xrel) * screen.scale.x, -float(e.motion.yrel) * screen.scale.y});
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      return TellMouseButton(l, e.button, screen);
    case SDL_MOUSEWHEEL:
      return l.OnMouseWheel({e.wheel.preciseX, e.wheel.preciseY});
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      // A scancode stands for the key's place, whatever letter the layout puts there.
      return l.OnKey(e.key.keysym.scancode, e.type == SDL_KEYDOWN, e.key.repeat != 0);
    case SDL_TEXTINPUT:
      return l.OnText(e.text.text);
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      return l.OnPadButton(e.cbutton.button, e.type == SDL_CONTROLLERBUTTONDOWN);
    case SDL_CONTROLLERAXISMOTION:
      return TellPadAxis(l, e.caxis);
    case SDL_WINDOWEVENT:
      return TellWindow(l, e.window, screen);
    case SDL_APP_WILLENTERBACKGROUND:
      return l.OnPauseChanged(true);
    case SDL_APP_DIDENTERFOREGROUND:
      return l.OnPauseChanged(false);
    case SDL_APP_LOWMEMORY:
      return l.OnLowMemory();
    case SDL_QUIT:
      return l.OnQuitAsked();
    default:
      return;
  }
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
    // The window was made for the profile that failed, so the next try needs a new one.
    SDL_DestroyWindow(_system->window);
    _system->window = nullptr;
  }
  if (!_system->context) Fail("No OpenGL ES 3.0 or OpenGL 3.3 to draw with");
  static bool keepsDriver = false;
  // SDL counts the users of the GL library; one more keeps it loaded when the window closes.
  if (!keepsDriver) keepsDriver = SDL_GL_LoadLibrary(nullptr) == 0;
  int width = 0, height = 0;
  // On a dense display there are more pixels than window units, so the size from the options gives
  // way to the drawable's.
  SDL_GL_GetDrawableSize(_system->window, &width, &height);
  if (width > 0 && height > 0) _size = {float(width), float(height)};
  _visible = options.hasWindow;
  if (_visible) SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);  // a game without one is fine
  // On a desktop SDL may begin with text input on; OnText is to wait for StartTextInput.
  SDL_StopTextInput();
}

Window::~Window() = default;

void Window::AddListener(WindowListener& listener) { _listeners.push_back(&listener); }
// The list holds bare pointers, so a listener has to be removed before it is destroyed.
void Window::RemoveListener(WindowListener& listener) { std::erase(_listeners, &listener); }

bool Window::MakeContext() {
  if (!_system) return false;
  if (SDL_GL_MakeCurrent(_system->window, _system->context) != 0) Fail("The graphics context can't be used");
  return true;
}

void Window::RenewContext() {
  if (!_system) return;
  SDL_GL_DeleteContext(_system->context);
  // The window stays, but nothing made in the old context exists in the new one.
  _system->context = SDL_GL_CreateContext(_system->window);
  if (!_system->context) Fail("The graphics context was lost, and a new one can't be made");
  MakeContext();
}

void Window::SetVSync(int displayFrames) {
  // _vSync starts at -1, so a first call with 0 still reaches SDL.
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
  // SDL measures from the top: on a picture 1200 high, a field whose upper edge is at 300 begins
  // at 900.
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
  // max keeps a window of no size from dividing by zero.
  Screen screen{_size, {_size.x / float(std::max(width, 1)), _size.y / float(std::max(height, 1))}};
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    if (event.type == SDL_KEYDOWN && event.key.keysym.scancode == SDL_SCANCODE_F11 && !event.key.repeat) {
      ToggleFullScreen(_system->window);
      continue;
    }
    // SDL reports buttons and axes only of controllers that have been opened.
    if (event.type == SDL_CONTROLLERDEVICEADDED) SDL_GameControllerOpen(event.cdevice.which);
    if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
      SDL_GL_GetDrawableSize(_system->window, &width, &height);
      // Set before the listeners hear of it, so Size() and OnResized agree.
      screen.size = _size = {float(std::max(width, 1)), float(std::max(height, 1))};
    }
    // Goes over a copy, so that a listener may add or remove one while it is being told.
    for (WindowListener* listener : std::vector(_listeners)) {
      Guard("a window event", [&] { Tell(*listener, event, screen); });
    }
  }
}

}  // namespace engine
