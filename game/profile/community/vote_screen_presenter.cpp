#include "game/profile/community/vote_screen_presenter.h"

#include <algorithm>

#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "game/core/assets/instantiate.h"
#include "game/core/screens/pieces/price_button_view.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/strings.h"
#include "game/core/time/session_timer_provider.h"
#include "game/profile/community/vote_screen_view.h"
#include "game/profile/community/vote_service_data.h"
#include "game/profile/vote_provider.h"

namespace profile {

using core::Ln;
using core::Strings;

VoteScreenPresenter::VoteScreenPresenter(VoteProvider& provider)
    : _provider(provider),
      _view(core::Instantiate<VoteScreenView>(engine::TheContent().Require<engine::Template>("VoteScreen"))) {
  _listening.Add(_view->voteButton->OnBuyEvent, [this] {
    // An advert may end after this window.
    _provider.Vote(_event->id, [self = engine::Ref(this)] {
      if (self) self->OnVoteComplete();
    });
  });
  _listening.Add(_view->closeButton->OnClick, this, &VoteScreenPresenter::OnClose);
  _listening.Add(_view->OnDisableEvent, [this] { OnScreenDisposeEvent(); });
  _listening.Add(_provider.Timer().OnSessionMinuteChangedEvent, [this](int) {
    ShowVotes(_provider.GetCurrentVotes(_event->id));
    UpdateRemainingTime();
  });
}

VoteScreenPresenter::~VoteScreenPresenter() {
  _listening.Clear();
  _counting.Stop();
  if (_view) _view->GetNode().Destroy();
}

void VoteScreenPresenter::Initialize(const VoteEventData& event) {
  _event = &event;
  _view->background->color = event.background;
  _icons.Bind(_view->icon, event.icon);
  _view->title->SetText(Ln::Get(event.title));
  _view->description->SetText(Ln::Get(event.description));
  _view->type->SetText(Ln::Get(event.type));
  _view->requiredVotes->SetText(Strings::GetRequiredVotes(event.totalValue));
  UpdateRemainingTime();
  ShowVotes(0);
  _counting = engine::TheTweens().Float(this, 0, float(_provider.GetCurrentVotes(event.id)),
                                        [this](float votes) { ShowVotes(int(votes + 0.5f)); },
                                        {.duration = InitialAnimationDuration, .ease = engine::ease::Out});
  UpdatePlayerVotes();
  if (event.splashClip.IsValid())
    engine::TheAudio().Play(engine::TheContent().Find<engine::AudioClip>(event.splashClip.key));
}

void VoteScreenPresenter::ShowVotes(int votes) {
  const float share = std::clamp(float(votes) / float(_event->totalValue), 0.0f, 1.0f);
  _view->currentVotes->SetText(core::Number(votes));
  _view->progress->SetValue(share);
  _view->filledPercents->SetText(Strings::GetFilledToPercents(share * 100));
}

void VoteScreenPresenter::UpdateRemainingTime() {
  const core::TimeSpan left = _provider.GetRemainingTime(_event->id);
  _view->remainingTime->SetText(Strings::GetRemainingTimeTillEnd(left));
  _view->voteButton->button->SetInteractable(left.ticks > 0);
}

void VoteScreenPresenter::UpdatePlayerVotes() {
  const int votes = _provider.GetPlayerVotes(_event->id);
  const std::string text =
      Strings::GetVoteButtonText(votes < 1 ? _event->simpleVoteValue : _event->rewardVoteValue);
  votes > 0 ? _view->voteButton->SetForAdvert(text) : _view->voteButton->SetText(text);
  _view->votedTimes->SetText(Strings::GetPlayerVotedTimes(votes));
}

void VoteScreenPresenter::OnVoteComplete() {
  _view->ConfirmFeedback();
  _counting.Stop();
  UpdatePlayerVotes();
  ShowVotes(_provider.GetCurrentVotes(_event->id));
  Tell(OnVoteEvent);
}

void VoteScreenPresenter::OnClose() {
  Tell(OnCloseEvent);
  _view->GetNode().SetActive(false);  // which ends this presenter
}

void VoteScreenPresenter::Tell(engine::Event<const std::string&, int, int>& event) const {
  event(_event->id, _provider.GetPlayerVotes(_event->id), _provider.GetPlayerClicks(_event->id));
}

}  // namespace profile
