#pragma once

namespace engine::test {

// For programs that take a few pictures of a long run: while the renderer `isCovered`, a test's frames draw nothing
// at all. Without a graphics card even the interface alone costs many times the rest of a frame.
inline bool skipsCoveredFrames = false;

}  // namespace engine::test
