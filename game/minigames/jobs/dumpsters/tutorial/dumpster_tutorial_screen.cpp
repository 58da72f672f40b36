// The panel with which the dumpsters' tutorial opens: the job in three pictures.

#include "engine/content/content.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/jobs/dumpsters/tutorial/dumpster_tutorial_handler.h"
#include "game/story/tutorial/stage/tutorial_screen.h"
#include "game/ui/animation/shows.h"

namespace minigames {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::WordIDs;
using engine::Node;
using engine::Place;
using engine::Ref;

// The caption's 288 is the card's width less the padding on both sides: 336 - 2 * 24.
make::Element Card(const std::string& picture, WordIDs caption) {
  return make::Panel("Card", "well")
      .Width(336)
      .Pad(24)
      .Across(engine::LayoutGroup::Align::Center)
      .With(make::Icon(picture, 176), pieces::Word(caption).Width(288).Align(Place::Center));
}

void BuildScreen(Node& node) {
  // These stay empty until the tree is built: Keep names where each node goes, and the code after
  // BuildOn relies on them.
  Ref<Node> start, window;
  Ref<engine::Button> go;
  // Stretching across the row makes the cards equally tall, even when one caption takes more
  // lines.
  auto cards = make::Row(24).Across(engine::LayoutGroup::Align::Stretch);
  cards.With(Card("dumpsters/garbage", WordIDs::dumpsters_step_grab),
             Card("dumpsters/dumpster", WordIDs::dumpsters_step_throw),
             Card("dumpsters/pay", WordIDs::dumpsters_step_press));
  auto panel = make::Panel("Window", "window").Center().Pad(40).Gap(32).Keep(window);
  panel.With(pieces::Word(WordIDs::dumpsters_title, "title").Align(Place::Center), cards,
             core::WithKey(pieces::WordButton("ContinueDumpsters", WordIDs::settings_continue, "primary"),
                           "AcceptCall")
                 .Keep(go));
  make::Screen("DumpsterTutorial", core::CanvasOrder::kWindows)
      .With(make::Layer("Start").Component<core::FreesCursor>().Hidden().Keep(start).With(make::Shade(0.4f),
                                                                                          panel))
      .BuildOn(node);

  auto& screen = node.AddComponent<story::TutorialScreen>();
  // The whole layer fades in, shade included, while only the window pops.
  screen.showStart = ui::shows::Together(node, {ui::shows::FadeIn(*start), ui::shows::PopIn(*window)});
  screen.hideStart = ui::shows::FadeOut(*start);
  // The layer is built hidden, so it must be switched on as the show starts. The lambda holds its
  // own copy of the Ref, because the local one is gone when the builder returns.
  screen.showStart->Events().onStarted.Add(&screen, [start] { start->SetActive(true); });
  // Switched off only on completion; any earlier and the fade would not be seen.
  screen.hideStart->Events().onComplete.Add(&screen, [start] { start->SetActive(false); });
  // The button only starts the fade, and the handler above then hides the layer. The screen is
  // captured by reference, as it is a component of the node and outlives this function.
  go->OnClick.Add(&screen, [&screen] { screen.hideStart->Run(); });
}

// The name comes from the handler's constant, so the two cannot drift apart.
ENGINE_TEMPLATE(DumpsterTutorialHandler::kScreenTemplate, BuildScreen);

}  // namespace
}  // namespace minigames
