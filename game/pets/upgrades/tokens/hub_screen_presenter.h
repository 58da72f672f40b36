#pragma once
// The first page of the upgrades: the day's tokens, a card for each tree, and the ways to earn more.

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/pets/upgrades/progression_screen_view.h"
#include "game/pets/upgrades/progression_service_data.h"

namespace pets {

class HubScreenPresenter : public engine::Tracked {
 public:
  HubScreenPresenter(ProgressionHubView& view, ProgressionProvider& provider,
                     profile::ProfileLevelingProvider& levels, state::EventMachine& events);
  ~HubScreenPresenter();
  engine::Event<const ProgressionData&> OnProgressionSelectEvent;
  engine::Event<EarningType> OnEarningSelectEvent;  // only of what his level has unlocked
  void Show();
  void Hide();

 private:
  void Create();
  void Release();
  void OnTokensAmountChanged();
  void OnEarningCardSelect(const EarningData& earning, engine::Node& card);

  ProgressionHubView& _view;
  ProgressionProvider& _provider;
  profile::ProfileLevelingProvider& _profileLevelingProvider;
  state::EventMachine& _eventMachine;
  core::Subscriptions _listening;
  bool _isPresented = false;
};

}  // namespace pets
