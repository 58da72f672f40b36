#pragma once

namespace engine {
class Canvas;
}

namespace map {

class MiniMapModule;

// The game goes on behind the full map: while that is open, this screen lies above it, and its keys work.
void KeepAboveMap(engine::Canvas& screen, MiniMapModule& map);

}  // namespace map
