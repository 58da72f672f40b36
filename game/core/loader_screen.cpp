/*
 * Builds two covers for the whole screen: the LoaderScreen template, with a layout for the menu
 * and one for the game above a shared bar, and a start screen with a bar and a percent label. The
 * Keep calls fill the references of the component while it is built. SetProgress and ShowLoader
 * work through these references, so they need a node made from the template.
 */
#include "game/core/loader_screen.h"

#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/label.h"
#include "engine/ui/make.h"
#include "game/core/ln.h"
#include "game/core/title_picture.h"
#include "game/core/word_ids.h"

namespace core {
namespace {

namespace make = engine::make;
using engine::Color;
using engine::Place;

constexpr int kOrder = 1000;  // above all other screens
constexpr WordIDs kHints[] = {WordIDs::loading_hint_1, WordIDs::loading_hint_2, WordIDs::loading_hint_3,
                              WordIDs::loading_hint_4, WordIDs::loading_hint_5};

make::Element Backdrop() {
  // The picture also takes the touches, so that they do not reach what lies below the cover.
  return make::Layer("Picture").Do(
      [](engine::Node& node) { node.AddComponent<TitlePicture>().blocksTouches = true; });
}
make::Element Name() { return make::Title("Zelvorin", "banner").FontSize(150).At(Place::Top, 0, 150); }

void BuildLoaderScreen(engine::Node& node) {
  auto& loader = node.AddComponent<LoaderScreen>();
  make::Screen("Canvas", kOrder)
      .With(Backdrop(), make::Layer("StartupLoader").With(Name()).Keep(loader.startupLoader),
            make::Layer("ComplexLoader")
                .With(Name(), make::Panel("Hint", "hud")
                                  .At(Place::Bottom, 0, 232)
                                  .With(make::Text("").Keep(loader.hintText)))
                .Keep(loader.complexLoader),
            make::Bar("Progress").Size(900, 24).At(Place::Bottom, 0, 72).Keep(loader.progressSlider))
      .Build(node);
  // Both layouts start hidden until ShowLoader picks one. This has to come after Build, which
  // fills the two references.
  loader.startupLoader->SetActive(false);
  loader.complexLoader->SetActive(false);
}
ENGINE_TEMPLATE("LoaderScreen", BuildLoaderScreen);

}  // namespace

void MakeStartScreen(engine::Node& root, engine::Ref<engine::Slider>& progress,
                     engine::Ref<engine::Label>& percents) {
  // The references belong to the caller, who moves the bar and changes the label from then on.
  make::Screen("Canvas", kOrder)
      .With(Backdrop(), Name(), make::Bar("Progress").Size(900, 24).At(Place::Bottom, 0, 72).Keep(progress),
            make::Text("0%", "hud small").At(Place::Bottom, 0, 108).Keep(percents))
      .Build(root);
}

void LoaderScreen::SetProgress(float value) { progressSlider->SetNormalized(value); }

void LoaderScreen::ShowLoader(bool gameplay) {
  startupLoader->SetActive(!gameplay);
  complexLoader->SetActive(gameplay);
  // With five hints the index runs from 0 to 4. The menu layout has no hint, so the text is left
  // alone there.
  if (gameplay) hintText->SetText(Ln::Get(kHints[engine::TheRandom().Range(0, int(std::size(kHints)))]));
}

}  // namespace core
