// How the effects screen is built, and how it joins the scene.

#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/top_message.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/localised_text.h"
#include "game/core/text/word_ids.h"
#include "game/npc/ai/reactions_settings.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/ui/animation/shows.h"
#include "game/ui/animation/ui_animations.h"
#include "game/ui/effects/banners.h"
#include "game/ui/effects/effects_screen.h"
#include "game/ui/effects/messages.h"
#include "game/ui/hud/game_play_screen.h"
#include "game/ui/screens/screen_row.h"
#include "game/ui/widgets/reward_widgets.h"
#include "game/ui/widgets/ribbon.h"

namespace ui {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::WordIDs;
using engine::Node;
using engine::Place;
using Align = engine::LayoutGroup::Align;

// Only the time a title is held; coming and going are added to it. It is longer than the two
// seconds after which PutOffTitle takes a title for read.
constexpr float kNewsSeconds = 3;

// On a narrow screen there is less room between the map and the buttons at the right; on a long phone the mission stands
// beside the map.
float NewsSize() { return core::IsNarrowScreen() ? 0.56f : core::IsLongPhone() ? 0.64f : 1; }

// A badge at the head of a tilted ribbon with a few big words.
make::Element News(const char* name, const RibbonColors& colors, const make::Element& badge,
                   const make::Element& title) {
  // NewsSize scales the least width, padding and font alike: 720 becomes 403.2 on a narrow screen
  // and 460.8 on a long phone. It is asked while the screen is built, so the sizes stay as they
  // are from then on.
  auto ribbon = make::Row()
                    .Named("Title")
                    .MinSize(720 * NewsSize(), 0)
                    .Pad({72 * NewsSize(), 28 * NewsSize(), 72 * NewsSize(), 24 * NewsSize()})
                    .Along(Align::Center)
                    .Turn(2)
                    .With(Ribbon(colors, 40), title);
  auto line = make::Row(8).Across(Align::Center).With(badge, ribbon);
  // EffectsScreen asks IsFreeFor with this same rank before it begins a title and while one shows.
  // Change it there too.
  return core::BelowLasting::Place(make::Column(-12).Named(name).Across(Align::Center).With(line))
      .Component<core::TopMessage>(core::TopRank::Mission);
}

make::Element Title(WordIDs words) {
  return pieces::Word(words, "banner").FontSize(80 * NewsSize()).OneLine();
}

make::Element Shining(const char* icon, const char* color) {
  // One size for the frame and the badge, so the badge fills it; the rays keep their 720 whatever
  // NewsSize says.
  const float size = 152 * NewsSize();
  return make::Element("Light")
      .Size(size, size)
      .With(Rays(720, {1, 0.93f, 0.6f, 0.9f}), pieces::Badge(icon, color, size).Center());
}

// Builds the runnable that a Show keeps as its animation: in, hold, out. Init hangs the hiding of
// the container on its end.
AbstractRunnable& ComeAndGo(Node& node, float seconds) {
  AbstractRunnable& visit = shows::Sequence(
      node, {shows::PopIn(node, 0.4f, 0.35f), shows::Hold(node, seconds), shows::FadeOut(node, 0.25f)});
  // Found by name, so a ribbon under another name would lose its turning gradient without any
  // error. The discount's diamond is built without one and gets the plain sequence.
  Node* ribbon = node.FindBelow("Ribbon");
  if (!ribbon) return visit;
  // The gradient turns for as long as the title is held, but starts together with the pop-in, so
  // it is through before the sequence has faded out.
  auto& turn = node.AddComponent<UIAniChangeGradientRotation>(
      AnimationParameters{.duration = seconds, .easingName = core::EasingName::EaseLinear});
  turn.element = ribbon->Require<engine::Image>();
  return shows::Together(node, {visit, turn});
}

const ScreenRow<EffectsScreen> row("EffectsScreen", [](scene::GamePlayHandler& game, EffectsScreen& self) {
  // The order is that of the fields in EffectsScreen::Links.
  self.Init({*game.Machine, *game.PlayerMachine, *game.SaveMachine, *game.EventMachine, *game.MissionsHandler,
             *game.PaycheckHandler, *game.ProviderContainer->ProgressionProvider, *game.UIGameHandler,
             *game.MiniGameHandler});
  // Without the game's display the quick messages simply get no box to stand below.
  if (auto* display = game.UIGameHandler->Get<GamePlayScreen>()) {
    self.GetNode().GetFirstBelow<QuickMessages>(true)->below = display->StatusColumn().Require<engine::Box>();
  }
  auto& memes = engine::TheContent().Require<npc::MemeEventChannel>("events/meme_sound");
  // This one isn't in _listening, so disabling the screen doesn't end it.
  memes.OnRaised.Add(&self, &EffectsScreen::OnMemeEffect);
});

}  // namespace

EffectsScreen& EffectsScreen::Build(Node& node) {
  // The component comes first, because the Keep calls below write into its members.
  auto& self = node.AddComponent<EffectsScreen>();
  // Makes a Show of an element: hidden, with its container, animation and sound kept in the given
  // member. The inner function takes seconds and feedback by value, as it may run after this one
  // has returned; the show is a member of the screen and outlives both.
  auto as = [](Show& show, make::Element element, float seconds, std::string feedback) {
    return element.Hidden().Keep(show.container).Do([&show, seconds, feedback](Node& container) {
      show.animation = ComeAndGo(container, seconds);
      // A show without a name for its sound has no player, which is why Play tests for it. The
      // four below all name one.
      if (!feedback.empty()) show.feedbacks = container.AddComponent<engine::FeedbackPlayer>(feedback);
    });
  };
  // One plate for three cases, of which the titles show one at a time: the reward, the word in
  // place of an empty reward, or the time left in a race. Clock and time share a row, so that
  // hiding the parent of _raceTime hides both.
  auto reward = pieces::Plate("Reward", "pill")
                    .Pad({40, 12})
                    .With(SimpleRewardsWidget::Make(48).Keep(self._missionRewardsWidget),
                          pieces::Word(WordIDs::respect_plus, "hud")
                              .Tint("accent")
                              .Keep(self._missionClosingRewardContainer),
                          make::Row(12).With(make::Icon("clock", 48).Tint("accent"),
                                             make::Text("", "hud").Named("RaceTime").Keep(self._raceTime)));
  // The word is only a first value: OnRaceWon and OnMissionClosing set it before each show.
  auto won = News("MissionWon", RibbonColors::kGold, Shining("trophy", "accent"),
                  Title(WordIDs::banner_mission_won).Keep(self._wonTitle))
                 .With(make::Space(48), reward);
  // The text sits directly in the plate, because OnMissionFailed hides the parent of
  // _missionFailReason when there is no reason.
  auto lost = News("MissionFailed", RibbonColors::kDanger, pieces::Badge("close", "danger", 136 * NewsSize()),
                   Title(WordIDs::banner_mission_failed))
                  .With(make::Space(48), pieces::Plate("Reason", "pill")
                                             .Pad({40, 12})
                                             .With(make::Text("", "hud").Keep(self._missionFailReason)));
  auto home =
      News("Property", RibbonColors::kSuccess, Shining("house", "accent"), Title(WordIDs::banner_property));
  // Not made by News, so it has no rank among the top messages; it takes no turn with the titles
  // and may show beside them.
  auto diamond = make::Element("Discount")
                     .Size(240, 240)
                     .Center(0, 120)
                     .With(Rays(640, {0.6f, 0.95f, 1, 0.9f}), make::Icon("gem", 240).Center());
  // Banners pass behind the phone. A notice may be the answer to one of its apps or to the map, and lies over both.
  auto notices =
      make::Screen("Answers", core::CanvasOrder::kWindows + 2).With(Notices::Make().Keep(self._notices));
  // Building fills the references that Init, OnEnabled and the handlers use without a test, so
  // nothing of the screen may run before this is done.
  make::Screen("Effects", core::CanvasOrder::kPhone - 1)
      .Component<CanvasCounter>()
      .Keep(self._canvas)
      .Component<engine::FeedbackPlayer>(std::string("ui/star"))
      .Keep(self._starCollectedFeedbacks)
      .With(WantedAlarm::Make().Keep(self._alarm), MemePicture::Make().Keep(self._meme),
            QuickMessages::Make().Keep(self._quickMessages), SavedMarker::Make().Keep(self._saved),
            VanishedBanner::Make().Keep(self._vanished),
            as(self._propertyPurchased, home, kNewsSeconds, "ui/mission_won"),
            as(self._missionReward, won, kNewsSeconds, "ui/mission_won"),
            as(self._missionFailed, lost, kNewsSeconds, "ui/mission_failed"),
            as(self._discount, diamond, 1, "ui/success"), FailureBanner::Make().Keep(self._failure), notices)
      .Build(node);
  // Possible only now, when both parts exist.
  self._quickMessages->overrules = self._failure;
  // The canvas begins with no effect counted in, and so stays off until the first one.
  self._canvas->Reset();
  return self;
}

}  // namespace ui
