#include "game/passes/window/pass_buttons.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/signs.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/text/localisation.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/passes/pass_provider.h"
#include "game/state/counters/counter_presenter.h"
#include "game/ui/animation/shows.h"

namespace passes {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Place;

constexpr engine::Vec2 kInwards(-12, 0), kOutwards(-20, -20);  // of the signs: they leave the numbers free

// At 4:3 the game's name stands beside them.
static float Width() { return core::IsNarrowScreen() ? 360 : 440; }

static make::Element Entry(const char* name, const char* icon, const make::Element& words) {
  auto row = make::Row(16).Fill({20, 8}).Across(engine::LayoutGroup::Align::Center);
  return make::Button(name, "", "hud").Size(Width(), 112).With(row.With(make::Icon(icon, 60), words));
}
make::Element PassEntry(const char* name) {
  auto text = [](const char* part, const char* style) { return make::Text("", style).Named(part); };
  auto level =
      make::Row(12).With(text("Level", "message").Grow().OneLine(24), text("Counter", "message").OneLine());
  return Entry(name, "trophy",
               make::Column(4).Grow().With(level, make::Bar("Progress", "confirm").Size(Width() - 116, 10),
                                           text("Time", "hud small").OneLine(20)));
}
make::Element QuestsEntry(const char* name) {
  return Entry(name, "list",
               make::Row(12).Grow().With(pieces::Word(core::WordIDs::app_quests, "message").Grow(),
                                         make::Text("", "message").Named("Counter")));
}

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
  if (!button.FindBelow("Progress")) {  // the street's: the level stands on the cup
    if (engine::Node* icon = button.Find("Icon")) {
      icon->Require<engine::Box>().SetSize({72, 72});
      icon->Require<engine::Box>().SetPosition({0, 8});
    }
    make::Bar("Progress", "confirm").Size(72, 10).At(Place::Bottom, 0, 12).Build(button);
    make::Text("", "heading")
        .Named("Level")
        .FontSize(30)
        .Tint("panel")
        .Size(56, 40)
        .Center(0, 16)
        .Align(Place::Center)
        .Build(button);
  }
  auto find = [&button](const char* name) -> engine::Label* {
    engine::Node* text = button.FindBelow(name);
    return text ? &text->Require<engine::Label>() : nullptr;
  };
  _level = find("Level");
  _counter = find("Counter");
  _time = find("Time");
  _received = ui::shows::Punch(button);
  _progress = button.FindBelow("Progress")->Require<engine::Slider>();
  _listening.Add(button.Require<engine::Button>().OnClick, [&pass] { pass.ShowRewards("entry_button"); });
  _listening.Add(pass.OnXpReceivedUIEvent, this, &PassEntryButtonPresenter::OnXpReceivedUI);
  ListenTo(pass, _listening, this, &PassEntryButtonPresenter::UpdateButton);
  _listening.Add(core::Localisation::Current().OnLanguageChanged, this,
                 &PassEntryButtonPresenter::UpdateButton);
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
  const int level = data.GetCurrentLevelNum(*season);
  _level->SetText(_time ? core::Strings::GetBpLevelFull(level) : core::Strings::GetBpLevelShort(level));
  if (_counter) {
    // At the end of the season the words take the level's place.
    const std::string counter = data.GetNextLevelXpCounter(*season);
    const bool isFinished = data.IsFinished(*season);
    if (isFinished) _level->SetText(counter);
    _counter->SetText(isFinished ? "" : counter);
  }
  if (_time) _time->SetText(core::Strings::GetEndsInTimeRaw(data.GetRemainingTime(*season)));
  const int ready = data.GetActiveRewardsCount();
  const engine::Vec2 inwards = _time ? kOutwards : kInwards;
  pieces::SetCount(*_button, ready, inwards);
  pieces::SetAlert(*_button, ready == 0 && data.HasQuestsAlert(), inwards);
}

// Quests that pay by themselves fill it before his eyes; those that he has yet to claim only make it jump.
void PassEntryButtonPresenter::OnXpReceivedUI() {
  const SbpSeasonData* season = _pass.GetDataProvider().GetActiveSeason();
  if (!_button || !season || _pass.HasScreen()) return;
  if (!core::ConfigProvider::Config->QuestsConfig.autoReward) return _received->Run();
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
    : _pass(pass), _button(&button), _counter(button.FindBelow("Counter")->Require<engine::Label>()) {
  _listening.Add(button.Require<engine::Button>().OnClick, [&pass] { pass.ShowQuests("quests_button"); });
  ListenTo(pass, _listening, this, &QuestEntryButtonPresenter::UpdateButton);
  UpdateButton();
}

void QuestEntryButtonPresenter::UpdateButton() {
  if (!_button) return;
  const PassDataProvider& data = _pass.GetDataProvider();
  const DailyQuestsProvider& quests = _pass.GetQuests();
  _button->SetActive(data.HasActiveSeason());
  _counter->SetText(core::Strings::GetCounter(quests.GetQuestsCompleteCount(), quests.GetQuestsTotalCount()));
  pieces::SetAlert(*_button, data.HasQuestsAlert(), kOutwards);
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
