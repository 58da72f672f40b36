// How the settings screen is built.

#include "engine/content/content.h"
#include "engine/ui/make.h"
#include "engine/ui/style.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/settings/settings_screen.h"
#include "game/core/text/localised_text.h"
#include "game/core/text/word_ids.h"

namespace core {
namespace {

namespace make = engine::make;
using engine::Place;
using pieces::Word;

constexpr float kWidth = 1360, kHeight = 848, kChoiceWidth = 560;

// What is set, with a line about it where there is one, and the widget that sets it.
make::Element Line(const make::Element& words, const make::Element& widget) {
  return make::Panel("Line", "card").Pad({32, 8}).With(make::Row().With(make::Element(words).Grow(), widget));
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

make::Element Tab(const char* name, WordIDs word, SettingsTab& tab) {
  auto button = make::Button(name, "")
                    .Component<LocalisedText>(word)
                    .Do([](engine::Node& node) { node.AddComponent<engine::CanvasGroup>(); })
                    .Keep(tab.button)
                    .Keep(tab.group);
  auto mark = make::Layer("Mark").Keep(tab.mark).Do([](engine::Node& node) {
    auto& ring = node.AddComponent<engine::Image>();
    ring.color = engine::Color::Hex(0xFFC531, 0.18f);
    ring.borderColor = engine::Color::Hex(0xFFC531);
    ring.border = 5;
    ring.radius = 16;
    ring.blocksTouches = false;
  });
  return make::Column(0).With(button, mark);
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
  return make::Column().Named("Game").With(
      Line(Words(WordIDs::settings_sensitivity), slider),
      Line(Words(WordIDs::settings_language), Options("Language", screen.language, language)),
      Switch("Bots", WordIDs::settings_bots, screen.bots, screen.botsOutput),
      Switch("Police", WordIDs::settings_police, screen.police, screen.policeOutput));
}

void BuildSettingsScreen(engine::Node& node) {
  auto& screen = node.AddComponent<SettingsScreen>();
  auto header = make::Row().With(Word(WordIDs::settings_title, "title"), make::Space(),
                                 Tab("GraphicsTab", WordIDs::settings_tab_graphics, screen.graphicsTab),
                                 Tab("GameTab", WordIDs::settings_tab_game, screen.gameTab));
  auto footer = make::Row().With(make::Text("", "small").Keep(screen.version), make::Space(),
                                 make::Button("Quit", "", "danger")
                                     .Component<LocalisedText>(WordIDs::settings_menu)
                                     .Keep(screen.quitButton),
                                 make::Button("Close", "", "primary")
                                     .Component<LocalisedText>(WordIDs::settings_continue)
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
