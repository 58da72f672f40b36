#pragma once
// The rents on the display: how much time is left, more of it for an advert, and what is offered against the police.

#include <memory>
#include <vector>

#include "engine/ui/make.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/screens/subscriptions.h"
#include "game/shop/rent/rent_service_data.h"

namespace engine {
class FeedbackPlayer;
}
namespace player {
class PlayerHandler;
}
namespace ui {
class AbstractRunnable;
class AnimatedSlider;
}  // namespace ui

namespace shop {

class RentBase;
class RentProvider;
class RentSpawnProvider;

// How many, and a bar of the most urgent one.
class RentWidget : public engine::Component {
 public:
  static engine::make::Element Make();
  engine::Ref<ui::AnimatedSlider> slider;
  engine::Ref<engine::Label> title;
  engine::Ref<ui::AbstractRunnable> showWidget, hideWidget, triggerWidget, alertStateWidget;

  void Init(RentProvider& rent) { _rentProvider = &rent; }
  void AddListeners();
  void RemoveListeners();
  void OnDisabled() override;

 private:
  void OnCount(int count);
  void OnRemainingTime(float share);
  void SetVisible(bool visible);
  void SetAlerted(bool alerted);

  RentProvider* _rentProvider = nullptr;
  bool _visible = false, _alerted = false;
};

// The one that ends soon: pressed, it goes on, for an advert.
class RentExtendWidget : public engine::Component {
 public:
  static engine::make::Element Make();
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Button> extendButton;
  engine::Ref<engine::FeedbackPlayer> warning;
  engine::Ref<ui::AbstractRunnable> showRunnable, triggerRunnable, hideRunnable, iconSizeRunnable;

  void Init(RentProvider& rent) { _rentProvider = &rent; }
  void AddListeners();
  void RemoveListeners();
  void SetItem(RentBase* rent);
  void OnDisabled() override;
  void OnDestroyed() override { _icons.Dispose(); }

 private:
  void OnAlertItem(RentBase* rent);
  void SetVisibleFor(RentBase* rent);
  void OnShown();
  void OnExtend();

  RentProvider* _rentProvider = nullptr;
  engine::Ref<RentBase> _item;
  core::IconSource _shownIcon;
  core::IconScope _icons;
  bool _visible = false;
};

// One thing that the police have made necessary. The list has one for each that he has let pass.
class RentSpawnItemView : public engine::Component {
 public:
  static engine::make::Element Make(const char* name);
  engine::Ref<engine::Image> iconImage;
  engine::Ref<engine::Button> takeButton;
  engine::Ref<engine::Label> text;  // seconds left, or what it heals
};

// The offer of the moment.
class RentSpawnWidget : public engine::Component {
 public:
  static engine::make::Element Make();
  engine::Ref<RentSpawnItemView> view;
  engine::Ref<engine::Label> titleText;
  engine::Ref<engine::FeedbackPlayer> call;
  engine::Ref<ui::AbstractRunnable> showRunnable, hideRunnable;

  void Init(RentSpawnProvider& provider) { _provider = &provider; }
  void AddListeners();
  void RemoveListeners();
  void OnDestroyed() override { _icons.Dispose(); }

 private:
  void OnStart(const RentSpawnCollectionItem* item);
  void OnTimer(float left);
  void OnStop();
  void OnHidden();
  void OnTake();

  RentSpawnProvider* _provider = nullptr;
  std::optional<RentSpawnCollectionItem> _item;
  core::IconScope _icons{"RentSpawnOffer"};
  bool _visible = false;
};

struct RentGameplayScreenView {
  static RentGameplayScreenView Build(engine::Node& display);
  engine::Ref<RentWidget> rentCounter;
  engine::Ref<RentExtendWidget> rentExtender;
  engine::Ref<RentSpawnWidget> rentSpawner;
  engine::Ref<engine::Node> rentSpawnerList;
};

// Offers that wait until the police have lost him, and a heal while he is badly hurt.
class RentSpawnListPresenter : public engine::Tracked {
 public:
  static constexpr const char* HealthUpTextFormat = "+{0} HP";
  RentSpawnListPresenter(RentSpawnProvider& provider, engine::Node& list, const RentServiceData& data,
                         player::PlayerHandler& playerHandler);
  void CheckHealth();  // also when he comes badly hurt
  void Dispose();

 private:
  struct Entry {
    RentSpawnCollectionItem data;
    engine::Ref<RentSpawnItemView> view;
    core::IconSource icon;
    bool isTop = false;
  };
  void ShowTop();
  void Add(const RentSpawnCollectionItem& item);
  void Remove(state::ItemObject* item);
  void Take(state::ItemObject* item);
  void Clear();
  void OnDeath();
  bool IsHealth(const state::ItemObject* item) const { return item == _data.healthUpData.HealthItem; }

  RentSpawnProvider& _provider;
  engine::Ref<engine::Node> _list;
  const RentServiceData& _data;
  engine::Ref<player::PlayerHandler> _playerHandler;
  std::vector<Entry> _items;
  core::IconScope _icons{"RentSpawnList"};
  core::Subscriptions _listening;
};

class RentGameplayScreenPresenter {
 public:
  RentGameplayScreenPresenter(RentProvider& rent, RentSpawnProvider& offers, RentGameplayScreenView view,
                              player::PlayerHandler& playerHandler);
  void AddListeners();
  void RemoveListeners();
  void Dispose() { _spawnListPresenter.Dispose(); }

 private:
  RentGameplayScreenView _view;
  RentSpawnListPresenter _spawnListPresenter;
};

}  // namespace shop
