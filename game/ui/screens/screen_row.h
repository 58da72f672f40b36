#pragma once
// One line that builds a screen into the gameplay scene, on a node of this name, and joins it to the others. The
// class has `static T& Build(engine::Node&)`.

#include "game/scene/objects/scene_part.h"
#include "game/scene/screens/game_screen.h"

namespace ui {

template <class T>
class ScreenRow {
 public:
  explicit ScreenRow(const char* name, void (*init)(scene::GamePlayHandler&, T&) = nullptr)
      : _part(name, [](scene::SceneBuild& build) { T::Build(build.Add(_name)); }), _screen(name, init) {
    _name = name;
  }

 private:
  static inline const char* _name = nullptr;
  scene::ScenePart _part;
  scene::GameScreen<T> _screen;
};

}  // namespace ui
