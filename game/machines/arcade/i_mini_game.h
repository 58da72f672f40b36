#pragma once
// One game of the cabinet: its rules and its picture. It works in a field of its own, with its middle at 0 and y upwards,
// and moves only in Tick.

#include "engine/base/event.h"
#include "engine/math/vec.h"

namespace core {
struct Pen;
}

namespace machines {

class IMiniGame : public engine::Tracked {
 public:
  virtual ~IMiniGame() = default;
  engine::Event<int> OnScoreChanged;
  engine::Event<int> OnGameOver;       // the score, once for each start
  engine::Event<const char*> OnSound;  // something in it is heard
  virtual void StartGame() = 0;        // a new one, also the first
  virtual void Tick(float seconds) = 0;
  virtual void Draw(const core::Pen& pen) const = 0;

  // The player's hands.
  virtual void Steer(engine::Vec2 way) { (void)way; }  // -1, 0 or 1: held now, before each Tick
  virtual void Act() {}                                // the large button
  virtual int Lives() const { return 0; }              // that the screen shows
  virtual bool IsWaiting() const { return false; }     // for his first move
  virtual float Zoom() const { return 1; }

  // A card of the cabinet's list looks here, while somebody plays who is not very good at it. Called before each Tick.
  virtual engine::Vec2 Focus() const { return {}; }
  virtual void PlayItself() {}

  void SetField(engine::Vec2 size) { _field = size / Zoom(); }

 protected:
  engine::Vec2 Field() const { return _field; }

 private:
  engine::Vec2 _field{1600, 800};
};

}  // namespace machines
