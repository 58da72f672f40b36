#pragma once
// A window that presents one received thing and holds the game until it is taken, with or without a bonus for
// an advert.

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "game/core/assets/icon_scope.h"
#include "game/scene/objects/pausable.h"
#include "game/state/events/loot_data.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace ui {

class AbstractRunnable;

class ReceiveItemScreen : public engine::Component, public scene::IPausable {
 public:
  static constexpr const char* WindowName = "receive_item";

  static ReceiveItemScreen& Build(engine::Node& node);
  void Init(state::EventMachine& eventMachine, core::TimeScaleProvider& timeScale,
            services::AdvertsProvider& adverts);

  // Once its icon is there; a later request wins over one that still waits.
  void ShowLootData(const state::LootData& loot);
  void Show(const std::string& caption, const std::string& text, const engine::Sprite* icon, bool withBonus,
            int multiplier, const std::string& count, bool pause);

  void Pause() override;
  void Resume() override;
  bool IsPaused() const override { return _isPaused; }

 private:
  static engine::Task<> LoadAndShow(engine::Ref<ReceiveItemScreen> self, state::LootData loot);
  void UpdateBonusAvailability(bool available);
  void OnClose();
  void OnCloseWithBonus();
  void ReleaseFadingIcons();

  engine::Ref<engine::Label> _title, _rewardText, _rewardCount;
  engine::Ref<engine::Image> _rewardIcon;
  engine::Ref<engine::Button> _continueButton, _claimButton, _claimBonusButton;
  engine::Ref<AbstractRunnable> _show, _hide;

  state::EventMachine* _eventMachine = nullptr;
  engine::Ref<core::TimeScaleProvider> _timescale;
  engine::Ref<services::AdvertsProvider> _advertsProvider;
  std::string _bonusPlacement;
  std::function<void()> _onComplete, _onCompleteWithBonus;
  core::IconScope _icons{"ReceiveItem"};
  core::IconSource _shownIcon;
  std::vector<core::IconSource> _fadingIcons;
  int _showRequest = 0;
  bool _isPaused = false;
};

}  // namespace ui
