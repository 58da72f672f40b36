#pragma once
// Two runners with one button: Gull Dash, where each tap lifts the gull between the lighthouses, and Dodo Run, where it
// only jumps from the ground.

#include <vector>

#include "game/machines/arcade/arcade_config.h"
#include "game/machines/arcade/i_mini_game.h"

namespace machines {

class RunnerGame : public IMiniGame {
 public:
  static constexpr float Beyond = 200;             // units past the edges, where things come and go
  static constexpr float LongestStep = 1.0f / 60;  // seconds; in a slow frame nothing passes through anything

  explicit RunnerGame(const RunnerConfig& config) : _runner(config) {}
  void StartGame() final;
  void Tick(float seconds) final;
  float Zoom() const override { return _runner.zoom; }
  engine::Vec2 Focus() const override;
  bool IsStarted() const { return _isStarted; }
  bool IsWaiting() const override { return !_isStarted; }
  float Altitude() const { return Y; }  // of the character

 protected:
  struct Obstacle {
    int kind = 0;
    float x = 0, y = 0, gap = 0;
    bool passed = false;
  };
  virtual void Place() = 0;  // the character, at its start
  virtual void Move(float seconds) = 0;
  virtual Obstacle Spawn() = 0;
  virtual void OnMoved(Obstacle& obstacle) = 0;
  virtual bool Touches(const Obstacle& obstacle) const = 0;
  virtual void Run(float seconds) { (void)seconds; }

  float X() const { return -Field().x / 4; }  // of the character
  virtual float Middle() const { return Y; }  // of the picture that shows it
  const Obstacle* Next() const;
  void Begin() { _isStarted = true; }
  void Hit();
  void SetScore(int score);
  int Score() const { return _score; }

  std::vector<Obstacle> Obstacles;
  float Y = 0, Velocity = 0;  // of the character; units and seconds
  float Way = 0, Time = 0;    // how far it has come, for the picture

 private:
  void Step(float seconds);
  const RunnerConfig& _runner;
  float _speed = 0, _spawnTimer = 0, _nextSpawn = 0;
  int _score = 0;
  bool _isDead = true, _isStarted = false;
};

class FlappyGame : public RunnerGame {
 public:
  explicit FlappyGame(const FlappyConfig& config) : RunnerGame(config), _config(config) {}
  void Act() override;
  void PlayItself() override;
  void Draw(const core::Pen& pen) const override;

 private:
  static constexpr float Height = 70, HalfWidth = 44, HalfTower = 62;  // units
  void Place() override;
  void Move(float seconds) override;
  Obstacle Spawn() override;
  void OnMoved(Obstacle& gate) override;
  bool Touches(const Obstacle& gate) const override;
  const FlappyConfig& _config;
};

class DinoGame : public RunnerGame {
 public:
  explicit DinoGame(const DinoConfig& config) : RunnerGame(config), _config(config) {}
  void Act() override;
  void PlayItself() override;
  void Draw(const core::Pen& pen) const override;

 private:
  enum Kind { Crab, Castle, Gull };
  static constexpr float Ground = 112, HalfWidth = 36, Height = 118;  // units; its head is not hit
  void Place() override;
  void Move(float seconds) override;
  Obstacle Spawn() override;
  void OnMoved(Obstacle&) override {}
  bool Touches(const Obstacle& obstacle) const override;
  void Run(float seconds) override;
  float Middle() const override { return GroundLine() + Height + Y; }
  float GroundLine() const { return Ground - Field().y / 2; }
  const DinoConfig& _config;
  float _running = 0;  // seconds
};

}  // namespace machines
