#include "game/machines/arcade/snake_game.h"

#include <algorithm>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/machines/arcade/arcade_art.h"

namespace machines {

void SnakeGame::StartGame() {
  _isDead = _isStarted = false;
  _timer = 0;
  _ate = -1;
  _score = 0;
  _moveRate = _config.MoveRate;
  _current = _input = {1, 0};
  _held = {};
  _body.clear();
  for (int i = 0; i < _config.StartLength; ++i) _body.push_back({_config.columns / 2 - i, _config.rows / 2});
  SpawnFood();
  OnScoreChanged(0);
}

void SnakeGame::Steer(engine::Vec2 way) {
  // Of two that are held, the newer one turns it.
  const bool newX = way.x != 0 && way.x != _held.x, newY = way.y != 0 && way.y != _held.y;
  _held = way;
  if (newX || newY) Turn(newX ? Cell{int(way.x), 0} : Cell{0, int(way.y)});
}

void SnakeGame::Turn(Cell next) {
  _isStarted = true;
  const bool isBack = next.x == -_current.x && next.y == -_current.y;
  if (!isBack) _input = next;
}

void SnakeGame::PlayItself() {
  const Cell head = _body[0];
  for (Cell way : {Cell{_food.x > head.x ? 1 : -1, 0}, Cell{0, _food.y > head.y ? 1 : -1}}) {
    if (way.x != 0 ? _food.x != head.x : _food.y != head.y) Turn(way);
  }
}

engine::Vec2 SnakeGame::Focus() const {
  const float cell =
      std::min((Field().x - 100) / float(_config.columns), (Field().y - 90) / float(_config.rows));
  return {(float(_body[0].x) + 0.5f - float(_config.columns) / 2) * cell,
          (float(_body[0].y) + 0.5f - float(_config.rows) / 2) * cell};
}

void SnakeGame::Tick(float seconds) {
  _time += seconds;
  if (_isDead || !_isStarted) return;
  // What is left over counts for the next step: it is as fast at 12 frames a second as at 60.
  for (_timer += seconds; _timer >= _moveRate && !_isDead;) {
    _timer -= _moveRate;
    _current = _input;
    Step();
  }
}

void SnakeGame::Step() {
  const Cell next{_body[0].x + _current.x, _body[0].y + _current.y};
  if (next.x < 0 || next.x >= _config.columns || next.y < 0 || next.y >= _config.rows) return Die();
  const bool eats = next == _food;
  // Its tail makes room in this step, unless it grows.
  if (std::find(_body.begin(), _body.end() - !eats, next) != _body.end() - !eats) return Die();
  _body.insert(_body.begin(), next);
  if (!eats) {
    _body.pop_back();
    return;
  }
  _moveRate = std::max(FastestStep, _moveRate - _config.Acceleration);
  _ate = _time;
  OnSound("arcade/bite");
  OnScoreChanged(++_score);
  SpawnFood();
}

void SnakeGame::SpawnFood() {
  std::vector<Cell> free;
  for (int x = 0; x < _config.columns; ++x) {
    for (int y = 0; y < _config.rows; ++y) {
      if (std::ranges::count(_body, Cell{x, y}) == 0) free.push_back({x, y});
    }
  }
  if (free.empty()) return Die();  // it fills the whole bowl: more nobody can
  _food = free[size_t(engine::TheRandom().Range(0, int(free.size())))];
}

void SnakeGame::Die() {
  _isDead = true;
  OnScoreChanged(_score);
  OnGameOver(_score);
}

void SnakeGame::Draw(const core::Pen& pen) const {
  NoodleLook look;
  look.grid = engine::Vec2(float(_config.columns), float(_config.rows));
  for (const Cell& cell : _body) look.cells.push_back(engine::Vec2(float(cell.x), float(cell.y)));
  if (look.cells.empty()) return;
  look.way = engine::Vec2(float(_current.x), float(_current.y));
  look.food = engine::Vec2(float(_food.x), float(_food.y));
  // What it has eaten wanders down.
  const int meal = _ate < 0 ? -1 : int((_time - _ate) * 12);
  look.meal = meal > 0 && meal < int(_body.size()) ? meal : -1;
  DrawNoodle(pen, Field(), look, _isDead ? 0 : _time);
}

}  // namespace machines
