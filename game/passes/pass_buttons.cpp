#include "game/passes/pass_buttons.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/make.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/screens/pieces/signs.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/passes/pass_provider.h"
#include "game/state/counters/counter_presenter.h"

namespace passes {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Place;

constexpr engine::Vec2 kInwards(0, 4);  // of the signs, as in the whole row

// Whatever changes what a pass has to tell.
template <class Presenter>
static void ListenTo(PassProvider& pass, core::Subscriptions& listening, Presenter* self,
                     void (Presenter::*update)()) {
  auto always = [self, update](auto&&...) { (self->*update)(); };
  PassDataProvider& data = pass.GetDataProvider();
  listening.Add(pass.OnInitializedEvent, always);
  listening.Add(data.OnSeasonUnlockedEvent, always);
  listening.Add(data.OnXpChangedEvent, always);
  listening.Add(data.OnRewardReceivedEvent, always);
  listening.Add(data.OnCountersChangedEvent, always);
  listening.Add(data.OnTimeChangedEvent, always);
  DailyQuestsProvider& quests = pass.GetQuests();
  listening.Add(quests.OnAfterQuestsUpdateEvent, always);
  listening.Add(quests.OnItemCompleteEvent, always);
  listening.Add(quests.OnItemRewardReceivedEvent, always);
}

// F4 opens the quests wherever the trophy is shown.
class QuestsKey : public engine::Component {
 public:
  explicit QuestsKey(PassProvider& pass) : _pass(pass) {}
  void OnUpdate() override {
    if (engine::TheInput().WentDown("Quests") && core::IsUncovered(GetNode())) _pass.ShowQuests("key");
  }

 private:
  PassProvider& _pass;
};

// --- the trophy --------------------------------------------------------------------------------------------------

PassEntryButtonPresenter::PassEntryButtonPresenter(PassProvider& pass, engine::Node& button)
    : _pass(pass), _button(&button) {
  if (!button.Find("Progress"))
    make::Bar("Progress", "confirm").Size(72, 10).At(Place::Bottom, 0, 8).Build(button);
  _progress = button.Find("Progress")->Require<engine::Slider>();
  _listening.Add(button.Require<engine::Button>().OnClick, [&pass] { pass.ShowRewards("entry_button"); });
  _listening.Add(pass.OnXpReceivedUIEvent, this, &PassEntryButtonPresenter::OnXpReceivedUI);
  ListenTo(pass, _listening, this, &PassEntryButtonPresenter::UpdateButton);
  button.AddComponent<QuestsKey>(pass);
  UpdateButton();
}

void PassEntryButtonPresenter::UpdateButton() {
  if (!_button) return;
  const PassDataProvider& data = _pass.GetDataProvider();
  const SbpSeasonData* season = data.GetActiveSeason();
  _button->SetActive(season);
  if (!season) return;
  if (_filling.IsOver()) _progress->SetValue(data.GetCurrentLevelProgress(*season));
  const int ready = data.GetActiveRewardsCount();
  pieces::SetCount(*_button, ready, kInwards);
  pieces::SetAlert(*_button, ready == 0 && data.HasQuestsAlert(), kInwards);
}

// Quests that pay by themselves fill it before his eyes.
void PassEntryButtonPresenter::OnXpReceivedUI() {
  const SbpSeasonData* season = _pass.GetDataProvider().GetActiveSeason();
  if (!_button || !season || _pass.HasScreen() || !core::ConfigProvider::Config->QuestsConfig.autoReward)
    return;
  _filling = engine::TheTweens().Float(
      _button.Get(), _progress->Value(), _pass.GetDataProvider().GetCurrentLevelProgress(*season),
      [bar = _progress](float value) { bar->SetValue(value); },
      {.duration = 0.3f, .ease = engine::ease::OutBack, .onComplete = [this] { UpdateButton(); }});
}

void PassEntryButtonPresenter::Dispose() {
  _filling.Stop();
  _listening.Clear();
}

// --- the quests --------------------------------------------------------------------------------------------------

QuestEntryButtonPresenter::QuestEntryButtonPresenter(PassProvider& pass, engine::Node& button)
    : _pass(pass), _button(&button) {
  _listening.Add(button.Require<engine::Button>().OnClick, [&pass] { pass.ShowQuests("quests_button"); });
  ListenTo(pass, _listening, this, &QuestEntryButtonPresenter::UpdateButton);
  UpdateButton();
}

void QuestEntryButtonPresenter::UpdateButton() {
  if (!_button) return;
  _button->SetActive(_pass.GetDataProvider().HasActiveSeason());
  pieces::SetCount(*_button,
                   _pass.GetQuests().GetQuestsTotalCount() - _pass.GetQuests().GetQuestsCompleteCount(),
                   kInwards);
}

// --- others' badges ----------------------------------------------------------------------------------------------

PassCounterPresenter::PassCounterPresenter(PassProvider& pass, std::unique_ptr<state::CounterPresenter> badge)
    : _pass(pass), _badge(std::move(badge)) {
  ListenTo(pass, _listening, this, &PassCounterPresenter::UpdateCounter);
  UpdateCounter();
}
PassCounterPresenter::~PassCounterPresenter() = default;

void PassCounterPresenter::UpdateCounter() {
  const PassDataProvider& data = _pass.GetDataProvider();
  if (_badge) _badge->SetCount(int(data.HasRewardsAlert()) + int(data.HasQuestsAlert()));
}
void PassCounterPresenter::Dispose() {
  _listening.Clear();
  if (_badge) _badge->Dispose();
}

}  // namespace passes
