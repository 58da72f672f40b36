#pragma once
// The wheel of fortune: he spends a spin, and has what it will show before it turns.

#include <string>
#include <vector>

#include "game/machines/arcade/arcade_config.h"
#include "game/machines/arcade/i_mini_game.h"

namespace machines {

class ArcadeProvider;

class WheelGame : public IMiniGame {
 public:
  WheelGame(const WheelConfig& config, ArcadeProvider& provider) : _config(config), _provider(provider) {}

  engine::Event<> OnSpinPlayed, OnNoSpins, OnSectorsChanged;
  // The wheel stands: what he has won, and the name of the prize.
  engine::Event<const SectorContent&, const std::string&> OnRewardReceived;

  void StartGame() override;
  void Tick(float seconds) override;
  void Draw(const core::Pen&) const override {}  // its screen has words on it
  void Act() override { TrySpin(); }
  void TrySpin();
  void Finish();  // he leaves while it turns: he hears at once what he has won

  const std::vector<SectorContent>& Sectors() const { return _sectors; }
  float Angle() const { return _angle; }  // degrees, 0 to 360
  bool IsSpinning() const { return _isSpinning; }

 private:
  void FillSectors();
  int PickTarget() const;
  void SpinToIndex(int index);
  void Resolve();

  const WheelConfig& _config;
  ArcadeProvider& _provider;
  std::vector<SectorContent> _sectors;
  SectorContent _target;
  state::ItemObject* _prize = nullptr;
  float _angle = 0, _start = 0, _end = 0, _elapsed = 0, _duration = 0, _freeLock = 0;
  float _redraw = -1;  // seconds until the sectors change; below 0: they don't
  bool _isSpinning = false;
};

}  // namespace machines
