// The display of a gang fight: its title, then the gang's whole health, the level and the boss's face.

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/config/service_container_data.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/count_bar.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/top_message.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/jobs/screens/job_screen.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/rampage/gangs/rampage_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/screens/game_screen.h"
#include "game/ui/widgets/ribbon.h"

namespace minigames {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using Align = engine::LayoutGroup::Align;
using core::ScreenPlan;
using engine::Place;
using engine::Routine;
using engine::Wait;

class RampageScreen final : public engine::Component, public scene::IPausable {
 public:
  static constexpr float ProgressFillingTime = 1, kTitleTime = 2.5f, kEscapeTime = 2;  // seconds

  void Init(scene::GamePlayHandler& game) {
    _game = &game;
    _handler = game.Find<RampageHandler>();
    _state = &game.MiniGameMachine->RampageState;
    _bosses = game.ProviderContainer->Data->RampageSettings->RewardsScreenSettings->BossMapperData;
  }

  void AddListeners() {
    if (!_handler) return;
    _listening.Add(_state->OnEnterStateEvent, this, &RampageScreen::OnEnterState);
    _listening.Add(_state->OnStartedEvent, this, &RampageScreen::ShowProgress);
    _listening.Add(_state->OnStartedEvent, [this](int) { _music->PlayFeedbacks(); });
    _listening.Add(_handler->OnBossCame, [this] {
      if (!_job && Boss()) Run(NameBoss());
    });
    _listening.Add(_state->OnUnitDamagedEvent, this, &RampageScreen::ShowProgress);
    _listening.Add(_state->OnBossDiedEvent, [this](int) {
      if (_canvas) Run(Drain());
    });
    _listening.Add(_state->OnBattleEscapedEvent, [this] { Run(Escape()); });
    _listening.Add(_state->OnExitStateEvent, this, &RampageScreen::OnExitState);
  }
  void RemoveListeners() {
    _listening.Clear();
    Stop();
  }

  // "Paused" while it shows: never register it with the TimeScaleHandler.
  void Pause() override { ShowWhileActive(false); }
  void Resume() override { ShowWhileActive(true); }
  bool IsPaused() const override { return _canvas && _canvas->IsActiveSelf(); }

 private:
  void Build() {
    // Between the map and his weapons; on a long phone beside the mission.
    const float room = core::IsNarrowScreen() ? 584 : 720;
    auto title =
        make::Element("GangNews")
            .Size(room, 128)
            .Component<core::TopMessage>(core::TopRank::Order)
            .With(ui::Ribbon(ui::RibbonColors::kDanger, 32), make::Icon("skull", 88).At(Place::Left, 44, 0),
                  make::Title(core::Ln::Get(core::WordIDs::rampage_title), "shout")
                      .Fill({150, 0, 48, 0})
                      .Align(Place::Center)
                      .OneLine(32)
                      .Keep(_titleText));
    auto gang = pieces::Plate("Gang", "panel").Pad({20, 14});
    gang.With(make::Row(16)
                  .Across(Align::Center)
                  .With(make::Picture("Boss", 88, 88).Keep(_portrait),
                        make::Column(6).With(make::Text("", "hud small").Named("Level").Keep(_level),
                                             pieces::CountBar("Health", "skull", "danger", 460).Keep(_bar))));
    make::Screen("Display", core::CanvasOrder::kMenus)
        .Keep(_canvas)
        .With(core::BelowLasting::Place(title.Hidden().Keep(_title.node)),
              ScreenPlan::kStars(gang.Keep(_gang)).Component<core::BelowLasting>(false, ScreenPlan::kStars.y))
        .Build(GetNode());
    _titleSound = GetNode().AddComponent<engine::FeedbackPlayer>("rampage/title");
    _winSound = GetNode().AddComponent<engine::FeedbackPlayer>("rampage/win");
    _escapeSound = GetNode().AddComponent<engine::FeedbackPlayer>("rampage/escape");
    _bossSound = GetNode().AddComponent<engine::FeedbackPlayer>("rampage/boss");
    _music = GetNode().AddComponent<engine::FeedbackPlayer>("rampage/music");
  }

  void ShowWhileActive(bool shown) {
    if (_canvas && _state->IsActive()) _canvas->SetActive(shown);
  }

  void OnEnterState() {
    if (!_canvas) Build();
    _health = _total = float(_handler->EnterData().TotalUnitsHealths);
    ShowHealth();
    _level->SetText(core::Ln::Get(core::WordIDs::level_num, _handler->LevelHandler().CurrentLevelNumber));
    if (Boss()) _icons.Bind(_portrait, Boss()->icon);
    _canvas->SetActive(true);
    Run(Open());
  }

  // On the scene's root: it goes on when a pause switches this display off.
  void Run(Routine routine) {
    Stop();
    _job = _game->StartCoroutine(std::move(routine));
  }
  void Stop() { _game->StopCoroutine(std::exchange(_job, {})); }

  Routine Open() {
    _titleText->SetText(core::Ln::Get(core::WordIDs::rampage_title));
    _title.HideAtOnce();
    _title.Show();
    _titleSound->PlayFeedbacks();
    co_yield Wait::Seconds(kTitleTime);
    _title.Hide();
    _job = {};
    _handler->StartState();
  }

  const RampageBossItem* Boss() const {
    return _bosses->Find(_handler->LevelHandler().CurrentLevel.boss.unit);
  }

  Routine NameBoss() {
    _titleText->SetText(core::Ln::Get(Boss()->wordID));
    _title.Show();
    _bossSound->PlayFeedbacks();
    co_yield Wait::Seconds(kTitleTime);
    _title.Hide();
    _job = {};
  }

  void ShowProgress(int progress) {
    _health = _total - float(progress);
    ShowHealth();
  }
  void ShowHealth() {
    const int health = int(std::ceil(std::max(_health, 0.0f)));
    _bar->Set(_total > 0 ? _health / _total : 0, core::Strings::GetCounter(health, int(std::ceil(_total))));
  }

  Routine Drain() {
    _title.Hide();
    _music->StopFeedbacks();
    _winSound->PlayFeedbacks();
    const float from = _health, begin = engine::TheClock().Time();
    for (float share = 0; share < 1; share = (engine::TheClock().Time() - begin) / ProgressFillingTime) {
      _health = from * (1 - share);
      ShowHealth();
      co_yield Wait::Frame();
    }
    _health = 0;
    ShowHealth();
    _job = {};
    _game->MiniGameMachine->RampageProgressFilled();
  }

  Routine Escape() {
    _titleText->SetText(core::Ln::Get(core::WordIDs::rampage_escaped));
    _title.Show();
    _escapeSound->PlayFeedbacks();
    co_yield Wait::Seconds(kEscapeTime);
    _job = {};
    _game->MiniGameMachine->RampageExit();
  }

  void OnExitState() {
    Stop();
    if (!_canvas) return;
    _music->StopFeedbacks();
    _title.HideAtOnce();
    _canvas->SetActive(false);
  }

  scene::GamePlayHandler* _game = nullptr;
  RampageHandler* _handler = nullptr;
  RampageState* _state = nullptr;
  const RampageBossMapperData* _bosses = nullptr;
  float _health = 0, _total = 0;
  engine::RoutineHandle _job;
  core::Subscriptions _listening;
  core::IconScope _icons{"Rampage"};

  engine::Ref<engine::Node> _canvas, _gang;
  Popup _title;
  engine::Ref<engine::Label> _titleText, _level;
  engine::Ref<engine::Image> _portrait;
  engine::Ref<core::CountBarView> _bar;
  engine::Ref<engine::FeedbackPlayer> _titleSound, _winSound, _escapeSound, _bossSound, _music;
};

const scene::ScenePart part("RampageScreen", [](scene::SceneBuild& build) {
  AddJobScreenNode(build, "RampageScreen").AddComponent<RampageScreen>();
});
const scene::GameScreen<RampageScreen> row("RampageScreen",
                                           [](auto& game, RampageScreen& self) { self.Init(game); });

}  // namespace
}  // namespace minigames
