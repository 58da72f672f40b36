/*
 * Settles the result of a spin first and turns the wheel afterwards. TrySpin picks a sector and
 * has the provider play the spin, SpinToIndex sets the angles, Tick eases the wheel towards them
 * and Resolve announces what was settled. Finish skips the rest of the turn.
 */
#include "game/machines/arcade/wheel_game.h"

#include <algorithm>
#include <cmath>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/text/word_ids.h"
#include "game/machines/arcade/arcade_provider.h"
#include "game/state/inventory/items.h"

namespace machines {

constexpr float kFreeLock = 3, kRedrawDelay = 0.5f, kShortestSpin = 0.6f;  // seconds

static float Normalized(float degrees) {
  const float rest = std::fmod(degrees, 360.0f);
  return rest < 0 ? rest + 360 : rest;
}

void WheelGame::StartGame() {
  _provider.CheckFreeSpinTime();
  _angle = 0;
  FillSectors();
}

void WheelGame::Finish() {
  if (_isSpinning) Resolve();
}

void WheelGame::FillSectors() {
  _redraw = -1;
  _sectors = _config.Layout;
  if (!_provider.HasPrizesLeft(_config)) {
    for (SectorContent& sector : _sectors) {
      if (sector.SectionType == WheelSectionType::Content) sector = _config.SubstituteSector;
    }
  }
  OnSectorsChanged();
}

void WheelGame::Tick(float seconds) {
  // The lock keeps this from running again for 3 seconds, even if the remaining time still reads
  // below 1.
  if (_provider.GetRemainingTimeToFreeSpin() < 1 && _freeLock <= 0) {
    _freeLock = kFreeLock;
    _provider.ResetDailySpin();
    OnSound("arcade/win tokens");
  }
  _freeLock = std::max(0.0f, _freeLock - seconds);
  if (_redraw >= 0 && (_redraw -= seconds) < 0) FillSectors();
  if (!_isSpinning) return;
  _elapsed += seconds;
  const float left = 1 - std::min(_elapsed / _duration, 1.0f);
  const float step = 360 / float(_sectors.size());
  // Slows towards the end: at half the time left is 0.5, so three quarters of the way is done.
  const float angle = _start + (_end - _start) * (1 - left * left);
  // The old angle is kept within one turn, so the new one's whole turns are added before the
  // sectors are compared.
  if (std::floor(angle / step) != std::floor((_angle + std::floor(angle / 360) * 360) / step))
    OnSound("arcade/wheel tick");
  _angle = Normalized(angle);
  if (left <= 0) Resolve();
}

void WheelGame::TrySpin() {
  if (_isSpinning) return;
  if (_provider.GetSpinsAmount() < 1) return OnNoSpins();
  if (_redraw >= 0) FillSectors();  // the last prize has just gone: its sector must not come up again
  const int index = PickTarget();
  _target = _sectors[size_t(index)];
  // His from now on, whatever becomes of the cabinet while it turns.
  _prize = _provider.PlaySpin(_config, _target);
  SpinToIndex(index);
  OnSpinPlayed();
}

int WheelGame::PickTarget() const {
  const int forced = _provider.GetForcedSpinIndex();
  if (forced < int(_config.ForcedSpins.size())) return _config.ForcedSpins[size_t(forced)];
  int total = 0;
  for (const SectorContent& sector : _sectors) total += sector.Weight;
  // With weights 1 and 3, a rest of 0 gives sector 0, and a rest of 2 drops to 1 and gives sector
  // 1. If all weights are 0, the last sector is taken.
  int rest = total > 0 ? engine::TheRandom().Range(0, total) : 0;
  for (size_t i = 0; i < _sectors.size(); ++i) {
    if (rest < _sectors[i].Weight) return int(i);
    rest -= _sectors[i].Weight;
  }
  return int(_sectors.size()) - 1;
}

void WheelGame::SpinToIndex(int index) {
  const float step = 360 / float(_sectors.size());
  // The middle of the sector: with 8 sectors, index 2 gives -112.5, which becomes 247.5.
  const float settled = Normalized(-step * (float(index) + 0.5f));
  _start = _angle;
  _end = _angle + float(std::max(1, _config.ExtraRevolutions)) * 360 + Normalized(settled - _angle);
  _elapsed = 0;
  _duration = std::max(_config.SpinDuration, kShortestSpin);
  _isSpinning = true;
}

void WheelGame::Resolve() {
  _isSpinning = false;
  _provider.TellPrize(_config, _target, _prize);
  OnSound(_prize                                              ? "arcade/win prize"
          : _target.SectionType == WheelSectionType::Memcoins ? "arcade/win tokens"
                                                              : "arcade/win money");
  OnRewardReceived(_target, _prize ? engine::NameOf(_prize->itemNameID) : "");
  // The sectors change a little later, so that the prize can still be seen where the wheel
  // stopped.
  if (_target.SectionType == WheelSectionType::Content && !_provider.HasPrizesLeft(_config))
    _redraw = kRedrawDelay;
}

}  // namespace machines
