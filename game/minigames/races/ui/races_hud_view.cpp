/*
 * Builds the race display once, in Make, and keeps references to the parts that change; the
 * setters then write to these and so need Make to have run. Most setters are fed in each frame, so
 * texts are written only when they differ. The warnings and the turn share one spot below the
 * statistics, and the caller decides which is shown. Numbers and the start title share one label
 * and go through Announce, which plays the sound. Buttons and the leave question report back
 * through the events.
 */
#include "game/minigames/races/ui/races_hud_view.h"

#include <fmt/format.h>

#include "engine/feedback/feedback.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/top_message.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/races/ui/race_reward_views.h"

namespace minigames {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::Ln;
using core::ScreenPlan;
using core::WordIDs;
using engine::Node;
using engine::Place;
using make::Element;

namespace {

constexpr float kBelowMap = 12;
constexpr engine::Vec2 kCountdown{0, 60};  // from the middle
// And above the arrow that points at a missed gate.
constexpr core::ScreenSpot kBelowStatistics{Place::Top, 0, 114};

// The text has a fixed width, so that the row does not shift as the digits change.
Element Statistic(const char* name, const char* icon, float width, engine::Ref<engine::Label>& label) {
  return pieces::Plate("Statistic", "pill")
      .Pad({24, 12})
      .With(make::Row(10).With(make::Icon(icon, 44),
                               make::Text("", "number").Named(name).Width(width).OneLine(24).Keep(label)));
}

// Starts hidden, at the same spot as the other warnings and the turn, so no two of them should be
// shown together.
Element Warning(const char* name, const Element& words) {
  return kBelowStatistics(pieces::Plate(name, "message"))
      .Pad({28, 14})
      .Hidden()
      .Component<core::TopMessage>(core::TopRank::Lasting)
      .With(make::Row(14).With(make::Icon("warning", 52), words));
}

// Called in each frame with mostly the same text, so the label is touched only on a change.
void Write(engine::Label& label, std::string text) {
  if (label.Text() != text) label.SetText(std::move(text));
}

}  // namespace

void PlayRaceSound(Node& host, const std::string& feedback) {
  // The last part of the path names the node: "races/beep" gives "beep". Without a slash, rfind
  // gives npos, which plus 1 is 0, and the whole string is taken.
  const std::string name = feedback.substr(feedback.rfind('/') + 1);
  // One player for each name is made on first use and kept under the host, so two paths with the
  // same last part would share the first one's player.
  if (!host.Find(name)) Node::Create(name, &host).AddComponent<engine::FeedbackPlayer>(feedback);
  host.Find(name)->Require<engine::FeedbackPlayer>().PlayFeedbacks();
}

Element RacesHudView::Make() {
  auto statistics = make::Row(12).With(Statistic("Position", "trophy", 76, _position),
                                       Statistic("ElapsedTime", "clock", 184, _elapsedTime),
                                       Statistic("Checkpoints", "hud/flag", 120, _checkpoints));
  auto turn =
      kBelowStatistics(pieces::Plate("Turn", "message"))
          .Pad({28, 10})
          .Hidden()
          .Component<core::TopMessage>(core::TopRank::Lasting)
          .Keep(_turn)
          .With(make::Row(12).With(make::Icon("next", 88).Tint("accent").Keep(_turnDirection),
                                   make::Text("", "title").Width(164).OneLine(28).Keep(_turnDistance)));
  const engine::Vec2 abovePedals = engine::Vec2(ScreenPlan::kThumbWidth, 320) * core::SizedForThumbs::Scale();
  auto recover = pieces::WordButton("Recover", WordIDs::races_recover, "primary", "reload")
                     .With(pieces::KeyHint("G").At(Place::Top, 0, -20));
  return make::Layer("RaceHud").Hidden().Keep(Root).With(
      RaceAirCheckpointNavigation::Make().Keep(AirNavigation), ScreenPlan::kStars(statistics), turn,
      pieces::Plate("Standings")
          .Pad({18, 10})
          .At(Place::LeftTop, ScreenPlan::kMargin, ScreenPlan::kMargin)
          .With(make::Text("", "message").Keep(_standings))
          .Component<core::KeepsMarkersOff>()
          .Keep(_standingsPlate),
      Warning("MissedCheckpoint", pieces::Word(WordIDs::races_missed_checkpoint, "heading").Tint("accent"))
          .Keep(_missedCheckpoint),
      Warning("WrongWay", pieces::Word(WordIDs::races_wrong_way, "heading").Tint("accent")).Keep(_wrongWay),
      Warning("RouteWarning",
              pieces::Word(WordIDs::races_return_to_route, "heading").Keep(_routeWarningLabel))
          .Keep(_routeWarning),
      make::Text("", "banner")
          .Named("Countdown")
          .FontSize(180)
          .Size(900, 220)
          .Align(Place::Center)
          .Center(kCountdown.x, kCountdown.y)
          .Hidden()
          .Keep(_countdown),
      recover.At(Place::RightBottom, abovePedals.x, abovePedals.y)
          .Hidden()
          .OnClick(this, [this] { OnRecoverEvent(); })
          .Keep(_recover),
      ScreenPlan::kPause(make::IconButton("LeaveRace", "close", "hud"))
          .With(pieces::KeyHint("Esc").At(Place::Top, 0, -28))
          .OnClick(this, [this] { SetLeaveConfirmation(true); }),
      MakeLeaveConfirmation());
}

Element RacesHudView::MakeLeaveConfirmation() {
  auto stay = [this] { SetLeaveConfirmation(false); };
  auto leave = [this] {
    // The question closes first, so listeners hear OnQuestionEvent(false), which the controller
    // ties to the pause, before they hear of the leaving.
    SetLeaveConfirmation(false);
    OnLeaveEvent();
  };
  // The window's own close button comes back through _closeQuestion and does the same as staying.
  // The handlers are copied into the callbacks, as the local ones end with this call.
  return pieces::Window("LeaveConfirmation", WordIDs::races_leave_question, 760, _closeQuestion)
      .Center(0, 100)
      .Hidden()
      .Component<core::FreesCursor>()
      .Keep(_leaveConfirmation)
      .Do([this, stay](engine::Node&) { _closeQuestion->OnClick.Add(this, stay); })
      .With(pieces::Word(WordIDs::races_leave_detail, "muted"),
            make::Row().With(pieces::WordButton("ConfirmLeave", WordIDs::races_leave, "danger")
                                 .Grow()
                                 .Component<core::PressedByKey>(std::string("AcceptCall"))
                                 .With(pieces::KeyHint("Enter").At(Place::RightTop, -12, -16))
                                 .OnClick(this, leave),
                             pieces::WordButton("ContinueRace", WordIDs::settings_continue, "confirm")
                                 .Grow()
                                 .With(pieces::KeyHint("Esc").At(Place::RightTop, -12, -16))
                                 .OnClick(this, stay)));
}

void RacesHudView::SetLeaveConfirmation(bool shown) {
  // The event must tell of real changes only: Bind closes the question for each new race, and with
  // none open that must not reach the pause action.
  if (IsLeaveConfirmationShown() == shown) return;
  _leaveConfirmation->SetActive(shown);
  OnQuestionEvent(shown);
}

void RacesHudView::SetStatistics(int place, int racers, int passed, int total, float elapsedSeconds) {
  Write(*_position, fmt::format("{}/{}", place, racers));
  Write(*_checkpoints, fmt::format("{}/{}", passed, total));
  Write(*_elapsedTime, RaceTimeFormatter::Format(elapsedSeconds));
}

void RacesHudView::SetStandings(std::span<const RaceStanding> standings, engine::Box* miniMap) {
  std::string lines;
  // The rank is the place in the span, so the standings must come in race order.
  for (size_t i = 0; i < standings.size(); ++i) {
    if (i > 0) lines += '\n';
    lines += standings[i].IsPlayer
                 ? fmt::format("<color=#FFC531>{}. {}</color>", i + 1, Ln::Get(WordIDs::title_you))
                 : fmt::format("{}. {}", i + 1, standings[i].Name);
  }
  Write(*_standings, std::move(lines));
  if (!miniMap) return;
  engine::Box& screen = Root->Require<engine::Box>();
  const engine::Rect map = miniMap->ScreenRect(), whole = screen.LocalRect();
  // The lower left corner of the mini map, measured from the upper left of the screen with y going
  // up. With the screen's top at 540 and the map's lower edge at 200, y is 200 - 552 = -352, which
  // is 12 below the map.
  const engine::Vec2 corner =
      screen.FromScreen({map.x, map.y}) - engine::Vec2(whole.x, whole.Top() + kBelowMap);
  // Shifts of half a unit or less are ignored, so that rounding does not move the plate in each
  // frame.
  if (engine::Vec2::Distance(corner, _standingsPlate->Position()) > 0.5f)
    _standingsPlate->SetPosition(corner);
}

void RacesHudView::SetRouteWarning(bool visible, engine::Color color) {
  _routeWarning->SetActive(visible);
  _routeWarningLabel->color = color;
  // The arrow to the gate needs the middle, and messages reach beyond it.
  const float aside = core::IsNarrowScreen() ? 390 : 500;
  // Narrowed as well as moved: at 500 aside and 300 wide it spans 350 to 650 from the middle,
  // clear of the centre. Without the warning both go back to the values from Make.
  auto& countdown = _countdown->GetNode().Require<engine::Box>();
  countdown.SetPosition(kCountdown + engine::Vec2(visible ? aside : 0, 0));
  countdown.SetSize({visible ? 300.0f : 900.0f, countdown.Size().y});
}

void RacesHudView::SetTurn(std::optional<float> angle, float metres) {
  _turn->SetActive(angle.has_value());
  if (!angle) return;
  // A negative angle mirrors the arrow, so one icon serves both sides.
  _turnDirection->GetNode().SetLocalScale({*angle < 0 ? -1.0f : 1.0f, 1, 1});
  Write(*_turnDistance, core::Number(std::ceil(metres), core::Unit::Metres));
}

void RacesHudView::SetCountdown(int value, engine::Color color) {
  // A value of 0 or less hides the label, and the same number beeps again if it comes after that.
  value > 0 ? Announce(std::to_string(value), color, "races/beep") : _countdown->GetNode().SetActive(false);
}

void RacesHudView::ShowStartTitle() { Announce(Ln::Get(WordIDs::races_start_title), {}, "races/go"); }

void RacesHudView::Announce(std::string text, engine::Color color, const char* sound) {
  Node& node = _countdown->GetNode();
  // Set before the early return, so that a new colour takes effect even when the text stays.
  _countdown->color = color;
  // The time to return is sent in each frame, and this keeps a 5 from beeping again until it turns
  // to 4.
  if (node.IsActiveSelf() && _countdown->Text() == text) return;
  _countdown->SetText(std::move(text));
  // Switched off first, so that a number that replaces another is shown anew like the first.
  node.SetActive(false);
  engine::ShowElement(node);
  // The players live under Root and not under the countdown, which SetCountdown switches off.
  PlayRaceSound(*Root, sound);
}

}  // namespace minigames
