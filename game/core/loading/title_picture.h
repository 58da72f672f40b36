#pragma once
// The picture behind the start, the menu and the loader: the town by the sea in the evening, drawn from plain
// shapes, so that it stands in the first frame.

#include <vector>

#include "engine/ui/graphic.h"

namespace engine {
struct UiPoint;
}

namespace core {

class TitlePicture : public engine::Graphic {
 protected:
  void Draw(engine::Painter& painter, engine::Rect area) override;

 private:
  struct Brush;
};

}  // namespace core
