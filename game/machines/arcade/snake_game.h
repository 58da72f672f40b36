/*
 * Keeps a body of grid cells, head first, with one cell of food, and starts on Act, which sets the
 * flag that IsWaiting reads. Body, Food and PutFood let a caller look at a round or arrange it
 * without playing there.
 */
#pragma once
// Noodle: it eats peppers, grows and must not bite itself.

#include <vector>

#include "game/machines/arcade/arcade_config.h"
#include "game/machines/arcade/i_mini_game.h"

namespace machines {

class SnakeGame : public IMiniGame {
 public:
  struct Cell {
    int x = 0, y = 0;
    bool operator==(const Cell&) const = default;
  };
  static constexpr float FastestStep = 0.1f;  // seconds

  explicit SnakeGame(const SnakeConfig& config) : _config(config) {}
  void StartGame() override;
  void Tick(float seconds) override;
  void Draw(const core::Pen& pen) const override;
  bool IsWaiting() const override { return !_isStarted; }
  void Steer(engine::Vec2 way) override;
  void Act() override { _isStarted = true; }
  engine::Vec2 Focus() const override;
  void PlayItself() override;

  const std::vector<Cell>& Body() const { return _body; }  // the head first
  Cell Food() const { return _food; }
  // Takes the cell as it comes: nothing here checks that it lies on the field or off the body.
  void PutFood(Cell cell) { _food = cell; }

 private:
  void Step();
  void Turn(Cell next);
  void SpawnFood();
  void Die();

  // Held by reference, so the config must outlive the game.
  const SnakeConfig& _config;
  std::vector<Cell> _body;
  Cell _food, _current{1, 0}, _input{1, 0};
  engine::Vec2 _held;  // what he steers
  float _timer = 0, _moveRate = 0, _time = 0, _ate = -1;
  int _score = 0;
  bool _isDead = true, _isStarted = false;
};

}  // namespace machines
