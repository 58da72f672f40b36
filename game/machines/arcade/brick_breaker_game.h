#pragma once
// Wrecking Yard: a truck keeps a wrecking ball in the air until no brick is left.

#include <string>
#include <vector>

#include "game/machines/arcade/arcade_config.h"
#include "game/machines/arcade/i_mini_game.h"

namespace machines {

class BrickBreakerGame : public IMiniGame {
 public:
  using Level = std::vector<std::vector<int>>;     // the top row first; the hits that each brick takes
  static constexpr float LongestStep = 1.0f / 60;  // seconds
  static constexpr float PaddleWidth = 270, PaddleHeight = 72, Radius = 38;  // units

  explicit BrickBreakerGame(const BrickBreakerConfig& config) : _config(config) {}
  static Level ParseCsv(const std::string& text);

  void StartGame() override;
  void Tick(float seconds) override;
  void Draw(const core::Pen& pen) const override;
  void Steer(engine::Vec2 way) override { _direction = way.x; }
  void Act() override { LaunchBall(); }
  int Lives() const override { return _lives; }
  engine::Vec2 Focus() const override { return _ball; }
  void PlayItself() override;
  void LaunchBall();

  struct Brick {
    engine::Vec2 at;
    int hits = 0, strength = 0;
    bool isTouched = false;  // the ball is in it
  };
  const std::vector<Brick>& Bricks() const { return _bricks; }
  engine::Vec2 Ball() const { return _ball; }
  float Paddle() const { return _paddle; }

 private:
  struct Crumbs {
    engine::Vec2 at;
    int strength;
    float age = 0;
  };
  void LoadLevel(size_t number);
  void Step(float seconds);
  void MoveBall(float seconds);
  bool HitBrick();  // true: the last one is gone
  void HitPaddle();
  void Miss();
  void End();
  void StickToPaddle();
  void SpeedUp();
  float PaddleY() const { return PaddleHeight - Field().y / 2; }

  const BrickBreakerConfig& _config;
  std::vector<Brick> _bricks;
  std::vector<Crumbs> _crumbs;
  size_t _level = 0;
  float _cell = 0, _paddle = 0, _direction = 0, _speed = 0;
  engine::Vec2 _ball, _velocity;
  int _lives = 0, _score = 0;
  bool _isOver = true, _touchesPaddle = false;
};

}  // namespace machines
