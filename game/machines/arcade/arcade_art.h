#pragma once
// What the cabinet's games are drawn of. Each thing is drawn around its own place.

#include <vector>

#include "game/core/screens/pen.h"

namespace core {
struct Mood;
}

namespace machines {

struct NoodleLook {
  engine::Vec2 grid{16, 12};
  std::vector<engine::Vec2> cells;  // the head first
  engine::Vec2 way{1, 0}, food;
  int meal = -1;  // the cell that a bite has reached
};
void DrawNoodle(const core::Pen& pen, engine::Vec2 size, const NoodleLook& look, float t);

// Bands say how many hits are left; all eyes follow the ball.
void DrawYard(const core::Pen& pen, engine::Vec2 size);
void DrawBrick(const core::Pen& pen, float cell, int strength, engine::Vec2 ball);
void DrawCrumbs(const core::Pen& pen, float cell, int strength, float t);  // of a broken one, t seconds later
void DrawTruck(const core::Pen& pen, float width, engine::Vec2 ball);
void DrawBall(const core::Pen& pen, float radius, engine::Vec2 way);

void DrawSea(const core::Pen& pen, engine::Vec2 size, float t);
// About 130 wide; it has stolen something. `flap` from -1 to 1.
void DrawGull(const core::Pen& pen, float flap, const core::Mood& mood);
// From its lamp downwards; turned over, it hangs from above.
void DrawTower(const core::Pen& pen, float height);

void DrawBeach(const core::Pen& pen, engine::Vec2 size, float way);
void DrawDodo(const core::Pen& pen, float t, bool jumps);  // about 210 high; its place is between its feet
void DrawCrab(const core::Pen& pen, float t);
void DrawCastle(const core::Pen& pen);

}  // namespace machines
