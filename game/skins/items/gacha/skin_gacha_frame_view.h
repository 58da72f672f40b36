#pragma once
// The skin machine over the street: a strip of pictures runs past, slows down and stops at what he has won. Its time
// stands still while it is suspended, and runs on in a pause of the game.

#include <functional>
#include <vector>

#include "engine/ui/make.h"
#include "game/core/base/forward.h"
#include "game/skins/items/gacha/skin_gacha_provider.h"

namespace core {
class PriceButtonView;
class RewardCardView;
}  // namespace core

namespace skins {

class SkinGachaFrameView : public engine::Component {
 public:
  static constexpr float kCell = 136, kCellStep = 146;  // units
  static constexpr int kCellsSeen = 4, kLoops = 3;  // that run past before the result: lengths of the strip
  static constexpr float kSpinDuration = 3, kFlashDuration = 0.4f, kMaxSpinStep = 0.05f;  // seconds

  static engine::make::Element Make();

  engine::Event<> OnEquipClickedEvent, OnRentClickedEvent, OnNextClickedEvent, OnCloseClickedEvent;

  void Init(ItemSkinIcons& icons) { _icons = &icons; }
  void Show();
  void Hide();
  void Suspend();
  void Resume();
  bool IsShown() const { return _isShown; }
  bool IsSuspended() const { return _isShown && !GetNode().IsActive(); }

  void Play(const SkinGachaSpin& spin, std::function<void()> onStopped);
  void ShowResult(bool canEquip, bool canRent, int coinsLeft);
  void SetRentReady(bool ready);
  bool IsRentShown() const;

  void OnUpdate() override;

 private:
  void Place(float position);
  void Finish();
  void Flash(float step);
  void SetButtons(bool result, bool canEquip, bool canRent, int coinsLeft);
  void ToggleChances();
  core::RewardCardView& Cell(size_t index);

  ItemSkinIcons* _icons = nullptr;
  engine::Ref<engine::Node> _belt;
  engine::Ref<engine::Image> _flash;
  engine::Ref<engine::Label> _note;  // a promise while it spins, then what it is
  engine::Ref<engine::Button> _equip, _next, _close;
  engine::Ref<core::PriceButtonView> _rent;
  engine::Ref<engine::Node> _chances;
  std::vector<engine::Ref<core::RewardCardView>> _cells;

  SkinGachaSpin _spin;
  std::function<void()> _onStopped;
  float _elapsed = 0, _from = 0, _to = 0;   // seconds; units
  int _pool = 0, _target = 0, _passed = 0;  // cells
  int _flashesLeft = 0;
  float _flashed = 0;  // seconds
  bool _isShown = false, _isSpinning = false;
};

}  // namespace skins
