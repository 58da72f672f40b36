#pragma once

#include <string>

#include "engine/anim/tween.h"
#include "engine/base/event.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/screens/subscriptions.h"

namespace profile {

class VoteEventData;
class VoteProvider;
class VoteScreenView;

class VoteScreenPresenter : public engine::Tracked {
 public:
  static constexpr float InitialAnimationDuration = 2;  // seconds of game time

  explicit VoteScreenPresenter(VoteProvider& provider);
  ~VoteScreenPresenter();
  void Initialize(const VoteEventData& event);

  engine::Event<> OnScreenDisposeEvent;
  engine::Event<const std::string&, int, int> OnVoteEvent,
      OnCloseEvent;  // id, weight and number of his votes

 private:
  void ShowVotes(int votes);
  void UpdateRemainingTime();
  void UpdatePlayerVotes();
  void OnVoteComplete();
  void OnClose();
  void Tell(engine::Event<const std::string&, int, int>& event) const;

  VoteProvider& _provider;
  const VoteEventData* _event = nullptr;
  engine::Ref<VoteScreenView> _view;
  core::IconScope _icons{"Vote"};
  core::Subscriptions _listening;
  engine::Tween _counting;
};

}  // namespace profile
