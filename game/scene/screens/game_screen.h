#pragma once
// How a screen that stands in the gameplay scene joins the HUD: one line in its own .cpp file.
//
//   static const scene::GameScreen<WantedScreen> row(
//       "WantedScreen", [](scene::GamePlayHandler& game, WantedScreen& self) { self.Init(*game.Machine); });
//
// The UIGameHandler finds it in the scene and calls, in its own orders, what the class has of AddListeners,
// RemoveListeners, Starting, Dispose and IPausable. content/ui/screen_groups.json says, by the same name, when the
// screen's node is switched on.

#include <functional>
#include <string>
#include <vector>

#include "game/scene/objects/game_objects.h"
#include "game/scene/objects/pausable.h"

namespace scene {

class GamePlayHandler;

struct LiveGameScreen {
  std::string name;
  engine::Ref<engine::Component> screen;
  IPausable* pausable = nullptr;
  std::function<void(GamePlayHandler&)> init;
  std::function<void()> addListeners, removeListeners, starting, dispose;
};

class GameScreens {
 public:
  static void Add(std::function<LiveGameScreen()> find);
  static std::vector<LiveGameScreen> FindAll();  // those that stand in the scene
};

template <class T>
class GameScreen {
 public:
  explicit GameScreen(const char* name, void (*init)(GamePlayHandler&, T&) = nullptr) {
    GameScreens::Add([=] {
      T* screen = GameObjects::GetSceneObject<T>();
      LiveGameScreen live{name, screen};
      if constexpr (std::is_base_of_v<IPausable, T>) live.pausable = screen;
      if (init) live.init = [=](GamePlayHandler& game) { init(game, *screen); };
      if constexpr (requires { screen->AddListeners(); }) live.addListeners = [=] { screen->AddListeners(); };
      if constexpr (requires { screen->RemoveListeners(); })
        live.removeListeners = [=] { screen->RemoveListeners(); };
      if constexpr (requires { screen->Starting(); }) live.starting = [=] { screen->Starting(); };
      if constexpr (requires { screen->Dispose(); }) live.dispose = [=] { screen->Dispose(); };
      return live;
    });
  }
};

}  // namespace scene
