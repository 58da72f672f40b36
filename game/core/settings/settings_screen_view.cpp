// How the settings screen is built.

#include "engine/content/content.h"
#include "engine/ui/make.h"
#include "engine/ui/style.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/settings/settings_screen.h"
#include "game/core/text/word_ids.h"

namespace core {
namespace {

namespace make = engine::make;
using engine::Place;
using pieces::Word;

constexpr float kWidth = 1360, kHeight = 888, kChoiceWidth = 560;

// What is set, with a line about it where there is one, and the widget that sets it.
make::Element Line(const make::Element& words, const make::Element& widget) {
  return make::Panel("Line", "card").Pad({32, 4}).With(make::Row().With(make::Element(words).Grow(), widget));
}
make::Element Words(WordIDs word) {
  return make::Column(0).Across(engine::LayoutGroup::Align::Start).With(Word(word));
}

make::Element Options(const char* name, engine::Ref<OptionsWidget>& widget, const make::Element& value) {
  return pieces::Options(name, value).Width(kChoiceWidth).Keep(widget);
}
make::Element Value(engine::Ref<engine::Label>& label) {
  return make::Text("", "heading").Named("Value").Align(Place::Center).Keep(label);
}
make::Element Switch(const char* name, WordIDs word, engine::Ref<OptionsWidget>& widget,
                     engine::Ref<engine::Label>& output) {
  return Line(Words(word), Options(name, widget, Value(output)));
}

make::Element Tabs(SettingsScreen& screen) {
  return pieces::Tabs("Tabs", {{"GraphicsTab", WordIDs::settings_tab_graphics},
                               {"GameTab", WordIDs::settings_tab_game}})
      .Keep(screen.tabBar)
      .Do([&screen](engine::Node& row) {
        screen.selectedTabAlpha = 1;  // white tells which it is; a faint one looks shut
        for (auto [name, tab] :
             {std::pair("GraphicsTab", &screen.graphicsTab), {"GameTab", &screen.gameTab}}) {
          tab->button = row.Find(name)->Require<engine::Button>();
          tab->group = row.Find(name)->AddComponent<engine::CanvasGroup>();
        }
      });
}

make::Element GraphicsPage(SettingsScreen& screen) {
  auto described = [](WordIDs word, SettingsScreen::Output& output) {
    return Words(word).With(make::Text("", "small").Keep(output.description));
  };
  return make::Column()
      .Named("Graphics")
      .With(
          Line(described(WordIDs::settings_quality, screen.qualityOutput),
               Options("Quality", screen.quality, Value(screen.qualityOutput.title))),
          Line(described(WordIDs::settings_fps, screen.fpsOutput),
               Options("FPS", screen.fps, Value(screen.fpsOutput.title))),
          Switch("Shadows", WordIDs::settings_shadows, screen.shadows, screen.shadowsOutput),
          Switch("Postprocess", WordIDs::settings_postprocess, screen.postprocess, screen.postprocessOutput));
}

make::Element GamePage(SettingsScreen& screen) {
  auto slider =
      make::Row(24)
          .Width(kChoiceWidth)
          .With(make::Slider("Sensitivity").Grow().Keep(screen.sensitivitySlider),
                make::Text("", "heading").Width(64).Align(Place::Center).Keep(screen.sensitivityOutput));
  auto language = make::Row()
                      .Along(engine::LayoutGroup::Align::Center)
                      .With(make::Picture("Flag", 66, 44).Keep(screen.languageFlag),
                            make::Text("", "heading").Named("Value").Keep(screen.languageOutput));
  return make::Column(4).Named("Game").With(
      Line(Words(WordIDs::settings_sensitivity), slider),
      Line(Words(WordIDs::settings_language), Options("Language", screen.language, language)),
      Switch("Bots", WordIDs::settings_bots, screen.bots, screen.botsOutput),
      Switch("Police", WordIDs::settings_police, screen.police, screen.policeOutput),
      Switch("LeftFire", WordIDs::settings_left_fire, screen.leftFire, screen.leftFireOutput));
}

void BuildSettingsScreen(engine::Node& node) {
  auto& screen = node.AddComponent<SettingsScreen>();
  auto header = make::Row().With(Word(WordIDs::settings_title, "title"), make::Space(), Tabs(screen));
  auto footer =
      make::Row().With(pieces::WordButton("Quit", WordIDs::settings_menu, "danger").Keep(screen.quitButton),
                       make::Text("", "small").Keep(screen.version), make::Space(),
                       WithKeyCap(pieces::WordButton("Close", WordIDs::settings_continue, "primary"), "Esc")
                           .OnClick(&screen, &SettingsScreen::Close));
  make::Screen("Settings", CanvasOrder::kSettings)
      .With(make::Shade(), make::Panel("Window", "window")
                               .Size(kWidth, kHeight)
                               .Center()
                               .With(header, GraphicsPage(screen).Keep(screen.graphicsTab.page),
                                     GamePage(screen).Keep(screen.gameTab.page), make::Space(), footer)
                               .Keep(screen.window)
                               .Hidden())
      .Build(node);
}
ENGINE_TEMPLATE("SettingsScreen", BuildSettingsScreen);

}  // namespace
}  // namespace core
