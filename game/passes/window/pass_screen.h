#pragma once
// The window of a pass: the road of its rewards, the quests of the day, and how far he is. PassProvider opens it.

#include <vector>

#include "engine/anim/tween.h"
#include "engine/scene/component.h"
#include "game/core/screens/subscriptions.h"
#include "game/passes/pass_provider.h"

namespace core {
class CountBarView;
class PriceButtonView;
class TabBar;
}  // namespace core
namespace engine {
class Button;
class CanvasGroup;
class Label;
}  // namespace engine

namespace passes {

class PassLevelsShop;
class PassRewardsTab;

class PassScreen : public engine::Component {
 public:
  static constexpr int ClaimAllMinRewardsCount = 2;

  static PassScreen& Open(PassProvider& pass, const SbpSeasonData& season, const PassScreenEvent& event);
  PassScreen(PassProvider& pass, const SbpSeasonData& season, const PassScreenEvent& event)
      : _pass(pass), _data(pass.GetDataProvider()), _season(season), _event(event) {}

  const PassScreenEvent& GetScreenEvent() const { return _event; }
  void Close() { GetNode().Destroy(); }

  void OnCreated() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  void Build();
  void Listen();
  void ShowOver();
  void OnTabSelected(int tab);

  void UpdateTabsAlerts();
  void UpdateProgress();
  void UpdateClaimAll();
  void OnXpChanged(const PassXpEvent& change);
  void OnXpReceivedUI();
  void OnRewardClicked(int level);

  void OnRewardReceived(int level, const SbpLevelData& data, const shop::GiftPickupItem& reward);
  void ClaimAll();
  bool ClaimNext(bool isFirst);
  void ShowNewLevel(const PassXpEvent& change);

  void ShowLevelsShop(bool show);
  void ShowRules();

  PassProvider& _pass;
  PassDataProvider& _data;
  const SbpSeasonData& _season;
  PassScreenEvent _event;
  bool _isClaimingAll = false;
  bool _isLedToRewards = false;  // not by his own press

  std::vector<engine::Ref<engine::Node>> _running;  // what makes sense only while the pass runs
  engine::Ref<engine::Node> _over;
  engine::Ref<core::TabBar> _tabs;
  engine::Ref<core::CountBarView> _points;
  engine::Ref<core::PriceButtonView> _claimAll;
  engine::Ref<engine::Button> _close, _buyLevels, _rules;
  engine::Ref<engine::Label> _level, _nextLevel, _message;
  engine::Ref<engine::CanvasGroup> _messagePlate;
  engine::Ref<PassRewardsTab> _rewards;
  engine::Ref<PassLevelsShop> _levelsShop;  // while it is open
  float _shownProgress = 0;                 // in the bar
  engine::Tween _filling, _fading;
  core::Subscriptions _listening;
};

}  // namespace passes
