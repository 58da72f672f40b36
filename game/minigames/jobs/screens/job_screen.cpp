/*
 * Builds the display common to the jobs and drives it from the events of the job's state.
 * BuildDisplay creates the hidden nodes and fills the references that Init and the later calls
 * use, so it must come first. Entering the job fills in the texts, resets the popups through the
 * virtual PrepareElements and shows the logo for a while; leaving hides the canvas. Derived
 * displays fill and show the order card, and a failed order hides it here.
 */
#include "game/minigames/jobs/screens/job_screen.h"

#include <cmath>

#include "engine/feedback/feedback.h"
#include "engine/scene/scene.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/top_message.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/map/above_map.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/rewards/mastering_handler.h"
#include "game/minigames/rewards/mini_game_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/events/event_machine.h"
#include "game/ui/widgets/leveling_widget.h"
#include "game/ui/widgets/reward_widgets.h"
#include "game/ui/widgets/ribbon.h"

namespace minigames {

namespace make = engine::make;
using engine::Node;
using engine::Place;

// The first display to ask creates the "Jobs" node, and later ones find it and are placed below
// it.
Node& AddJobScreenNode(scene::SceneBuild& build, const char* name) {
  Node* jobs = build.scene.Find("Jobs");
  return Node::Create(name, jobs ? jobs : &build.Add("Jobs"));
}

void JobScreen::BuildDisplay(LevelType levelType, const ui::RibbonColors& colors,
                             const std::vector<make::Element>& others) {
  auto level = core::pieces::Plate("Level", "message")
                   .Pad({16, 6, 16, 10})
                   .At(Place::RightBottom, 24, 12)
                   .With(ui::LevelingWidget::Make(levelType, 384).Keep(_levelingWidget));
  auto title =
      make::Title("", "hud").Size(416, 56).At(Place::RightTop, 24, 8).Align(Place::Center).OneLine(22);
  auto logo = make::Element("Logo")
                  .Size(600, 136)
                  .Hidden()
                  .Component<core::TopMessage>(core::TopRank::Order)
                  .Keep(_logotype.node);
  logo.With(ui::Ribbon(colors, 28),
            make::Picture("Mascot", 144, 144).At(Place::LeftBottom, 12, 6).Keep(_mascot), title.Keep(_title),
            level);
  auto card = make::Column()
                  .Named("OrderCard")
                  .Hidden()
                  .Component<core::TopMessage>(core::TopRank::Order)
                  .Keep(_card.node)
                  .With(ui::StartOrderInfoWidget::Make().Keep(_startOrderInfoWidget));

  make::Screen("Display", core::CanvasOrder::kMenus)
      .Hidden()
      .Keep(_canvas)
      .With(core::ScreenPlan::kStars(logo).Component<core::BelowLasting>(false, core::ScreenPlan::kStars.y),
            core::BelowLasting::Place(card))
      .Add(others)
      .Build(GetNode());
  // The sounds are components of this screen's own node, not of the canvas that is switched on and
  // off.
  _startSound = AddSound("jobs/start");
  _failSound = AddSound("jobs/failure");
}

engine::FeedbackPlayer& JobScreen::AddSound(const char* key) {
  return GetNode().AddComponent<engine::FeedbackPlayer>(key);
}

void JobScreen::Init(scene::GamePlayHandler& game, core::MiniGameType type) {
  _eventMachine = game.EventMachine;
  _state = game.MiniGameMachine->GetState(type);
  _data = game.MiniGameHandler->GetMiniGameData(type);
  _levelingWidget->Init(*game.MasteringHandler);
  map::KeepAboveMap(_canvas->Require<engine::Canvas>(), *game.MiniMapModule);
}

void JobScreen::Pause() {
  // Both Pause and Resume act only for the active job; otherwise Resume would bring up the display
  // of a job that the player is not doing.
  if (_state && _state->IsActive()) _canvas->SetActive(false);
}

void JobScreen::Resume() {
  if (_state && _state->IsActive()) _canvas->SetActive(true);
}

bool JobScreen::IsPaused() const { return _canvas->IsActiveSelf(); }

// Hides without animation, as the display is about to appear and must not show remains of the last
// job. An override has to call this version too, or the logo and card keep their old state.
void JobScreen::PrepareElements() {
  _logotype.HideAtOnce();
  _card.HideAtOnce();
}

void JobScreen::OnEnterJob() {
  _title->SetText(core::Ln::Get(_data->title));
  _mascot->SetSprite(_data->mascotImage);
  _levelingWidget->InitValues();
  _levelingWidget->AddListeners();
  // Has to come before ShowFor, since it would hide the logo again and stop its timer.
  PrepareElements();
  _canvas->SetActive(true);
  _logotype.ShowFor(kLogoTime);
  _startSound->PlayFeedbacks();
}

// Popups are left as they are, because the next OnEnterJob resets them before the canvas shows.
void JobScreen::OnExitJob() {
  _levelingWidget->RemoveListeners();
  _canvas->SetActive(false);
}

void JobScreen::OnOrderFailed(OrderCancelReason reason) {
  _card.Hide();
  // Only running out of time gets a message; other reasons just hide the card and play the sound.
  if (reason == OrderCancelReason::TimeOver) _eventMachine->FireFailNotify(core::WordIDs::order_time_over);
  _failSound->PlayFeedbacks();
}

template <class AnyOrder>
void JobScreen::Report(const AnyOrder& order) {
  _eventMachine->FireOrderComplete(OrderCompleteData::CreateFromOrder(order));
}
// The template's body is in this source file while Follow calls it from the header, so each order
// type needs its line here. A job with a new order type would otherwise fail to link.
template void JobScreen::Report(const Order&);
template void JobScreen::Report(const AmbulanceOrder&);
template void JobScreen::Report(const HunterOrder&);
template void JobScreen::Report(const KitchenOrder&);

// The icon belongs to the job and comes from its data, while the money and token come from the
// order's terms. It only fills the card; showing it is up to the caller.
void JobScreen::FillCard(const std::string& title, const std::string& description, const OrderTerms& order) {
  _startOrderInfoWidget->SetIcon(engine::FindSprite("items/" + _data->icon.part));
  _startOrderInfoWidget->SetTitle(title);
  _startOrderInfoWidget->SetDescription(description);
  _startOrderInfoWidget->SetRewardMoney(order.Price);
  _startOrderInfoWidget->SetRewardToken(order.Token);
}

std::string JobScreen::Describe(const Order& drive) {
  const core::PlaceSettings& place = *drive.Destination.Place;
  // Rounds to the nearest whole unit instead of cutting off, so 249.6 is formatted as 250. In the
  // default rounding mode a half goes to the even neighbour, so 250.5 also gives 250.
  return place.GetTitle() + ", " + place.GetRegion() + ", " +
         core::Strings::FormatDistance(int(std::nearbyint(drive.Distance)));
}

}  // namespace minigames
