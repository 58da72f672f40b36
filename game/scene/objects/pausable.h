#pragma once

namespace scene {

// Holds a pause of its own: a screen over the game, say. Register it with the TimeScaleHandler, else a pause that
// it holds is taken for a forgotten one and ended.
class IPausable {
 public:
  virtual ~IPausable() = default;
  virtual void Pause() = 0;
  virtual void Resume() = 0;
  virtual bool IsPaused() const = 0;
};

}  // namespace scene
