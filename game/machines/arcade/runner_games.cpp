#include "game/machines/arcade/runner_games.h"

#include <algorithm>
#include <cmath>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/screens/pen_face.h"
#include "game/machines/arcade/arcade_art.h"

namespace machines {

using core::Pen;
using engine::Vec2;

static float Random(float low, float high) { return engine::TheRandom().Range(low, high); }

// --- what both share -------------------------------------------------------------------------------------------------

void RunnerGame::StartGame() {
  Obstacles.clear();
  _isDead = _isStarted = false;
  _spawnTimer = _nextSpawn = 0;
  _speed = _runner.BaseSpeed;
  Velocity = Way = Time = 0;
  Place();
  _score = 0;
  OnScoreChanged(0);
}

Vec2 RunnerGame::Focus() const {
  constexpr float kAhead = 60;  // units
  return Vec2(X() + kAhead, Middle()) * Zoom();
}

const RunnerGame::Obstacle* RunnerGame::Next() const {
  auto next = std::ranges::find_if(Obstacles, [&](const Obstacle& each) { return each.x > X() - 100; });
  return next == Obstacles.end() ? nullptr : &*next;
}

void RunnerGame::SetScore(int score) {
  if (std::exchange(_score, score) != score) OnScoreChanged(score);
}

void RunnerGame::Hit() {
  if (std::exchange(_isDead, true)) return;
  OnSound("arcade/bump");
  OnGameOver(_score);
}

void RunnerGame::Tick(float seconds) {
  Time += _isDead ? 0 : seconds;
  for (; seconds > 0 && !_isDead && _isStarted; seconds -= LongestStep) Step(std::min(seconds, LongestStep));
}

void RunnerGame::Step(float seconds) {
  _speed += _runner.AccelerationPerSecond * seconds;
  Way += _speed * seconds;
  Move(seconds);
  if (_isDead) return;
  for (Obstacle& obstacle : Obstacles) {
    obstacle.x -= _speed * seconds;
    OnMoved(obstacle);
    if (Touches(obstacle)) return Hit();
  }
  std::erase_if(Obstacles, [&](const Obstacle& gone) { return gone.x < -Field().x / 2 - Beyond; });
  _spawnTimer += seconds;
  if (_spawnTimer >= _nextSpawn) {
    _spawnTimer -= _nextSpawn;
    _nextSpawn = Random(_runner.SpawnIntervalMin, _runner.SpawnIntervalMax);
    Obstacles.push_back(Spawn());
    Obstacles.back().x = Field().x / 2 + Beyond;
  }
  Run(seconds);
}

// --- Gull Dash -------------------------------------------------------------------------------------------------------

void FlappyGame::Place() { Y = 0; }

void FlappyGame::Act() {
  const float ceiling = (Field().y - Height) / 2;
  if (Y < ceiling - 1) Velocity = _config.JumpForce;
  Begin();
  OnSound("arcade/flap");
}

void FlappyGame::PlayItself() {
  const Obstacle* gate = Next();
  if (!IsStarted() || (Y < (gate ? gate->y - gate->gap / 4 : 0) && Velocity <= 0)) Act();
}

void FlappyGame::Move(float seconds) {
  constexpr float kBelow = 1.2f;  // of its height
  const float ground = -Field().y / 2 - Height, ceiling = (Field().y - Height) / 2;
  Velocity += _config.Gravity * seconds;
  Y += Velocity * seconds;
  if (ground > Y + kBelow * Height) {
    Y = ground;
    Hit();
  } else if (Y > ceiling) {
    Velocity = std::min(Velocity, 0.0f);
    Y = ceiling;
  }
}

RunnerGame::Obstacle FlappyGame::Spawn() {
  Obstacle gate;
  gate.gap = Random(_config.GapMin, _config.GapMax);
  const float reach = Field().y / 2 - _config.GapPadding - gate.gap / 2;
  gate.y = Random(-reach, reach);
  return gate;
}

void FlappyGame::OnMoved(Obstacle& gate) {
  if (gate.passed || gate.x >= X()) return;
  gate.passed = true;
  OnSound("arcade/gate");
  SetScore(Score() + 1);
}

bool FlappyGame::Touches(const Obstacle& gate) const {
  return std::fabs(gate.x - X()) < HalfTower + HalfWidth && std::fabs(Y - gate.y) > (gate.gap - Height) / 2;
}

void FlappyGame::Draw(const Pen& all) const {
  const Pen pen = all.At({}, 0, Vec2(Zoom(), Zoom()));
  const Vec2 size = Field();
  DrawSea(pen, size, Time);
  for (const Obstacle& gate : Obstacles) {
    const float under = gate.y - gate.gap / 2, over = gate.y + gate.gap / 2;
    DrawTower(pen.At({gate.x, under}), under + size.y / 2);
    DrawTower(pen.At({gate.x, over}, 0, {1, -1}), size.y / 2 - over);
  }
  const float tilt = engine::Clamp(Velocity * 0.03f, -40.0f, 30.0f);
  DrawGull(pen.At({X(), Y}, tilt), std::sin(Time * 16), {{1, 0.1f}, 0.9f, -1});
}

// --- Dodo Run --------------------------------------------------------------------------------------------------------

void DinoGame::Place() {
  Y = 0;  // over the ground
  _running = 0;
}

void DinoGame::Act() {
  if (Y < 0.1f) {
    Velocity = _config.JumpForce;
    OnSound("arcade/jump");
  }
  Begin();
}

void DinoGame::PlayItself() {
  constexpr float kNear = 180;  // units
  const Obstacle* obstacle = Next();
  const bool isNear = obstacle && obstacle->kind != Gull && obstacle->x > X() && obstacle->x - X() < kNear;
  if (!IsStarted() || (isNear && Y <= 0)) Act();
}

void DinoGame::Move(float seconds) {
  Velocity += _config.Gravity * std::min(Y, 1.0f) * seconds;
  Y += Velocity * seconds;
  if (Y > 0) return;
  Y = Velocity = 0;
}

void DinoGame::Run(float seconds) {
  constexpr float kStep = 0.21f;  // seconds: as its legs are drawn
  const float before = std::exchange(_running, _running + seconds);
  if (Y <= 0 && std::floor(before / kStep) != std::floor(_running / kStep)) OnSound("arcade/step");
  SetScore(int(_running));
}

RunnerGame::Obstacle DinoGame::Spawn() {
  const float draw = Random(0, 1);
  Obstacle obstacle;
  obstacle.kind = draw < 0.5f ? Crab : draw < 0.85f ? Castle : Gull;
  if (obstacle.kind == Gull) obstacle.y = Random(_config.PteroHeightMin, _config.PteroHeightMax);
  return obstacle;
}

bool DinoGame::Touches(const Obstacle& obstacle) const {
  constexpr Vec2 kBoxes[] = {{44, 72}, {56, 80}, {50, 60}};  // half the width, and the height
  const Vec2 box = kBoxes[obstacle.kind];
  return std::fabs(obstacle.x - X()) < box.x + HalfWidth && Y < obstacle.y + box.y && Y + Height > obstacle.y;
}

void DinoGame::Draw(const Pen& all) const {
  const Pen pen = all.At({}, 0, Vec2(Zoom(), Zoom()));
  DrawBeach(pen, Field(), Way);
  for (const Obstacle& obstacle : Obstacles) {
    const Pen at = pen.At({obstacle.x, GroundLine() + obstacle.y});
    if (obstacle.kind == Crab) DrawCrab(at, Time);
    if (obstacle.kind == Castle) DrawCastle(at.At({}, 0, {0.7f, 0.7f}));
    if (obstacle.kind == Gull)
      DrawGull(at.At({0, 34}, 0, {-0.8f, 0.8f}), std::sin(Time * 14), {{1, -0.6f}, 0.9f, -1});
  }
  const Pen dodo = pen.At({X(), GroundLine()});
  const engine::Color shade(0.4f, 0.2f, 0.2f, 0.25f);
  dodo.Oval({0, 0}, {70, 9}, shade, shade);
  DrawDodo(dodo.At({0, Y}, Y > 0 ? 8.0f : -4), IsStarted() ? Time : 0, Y > 0);
}

}  // namespace machines
