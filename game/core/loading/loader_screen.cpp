/*
 * Builds the cover that hides a scene load and fills it with chosen content. The template makes
 * two layouts, the startup one and the complex one with two collages, a hero and a hint, and keeps
 * references to them in LoaderScreen. ShowLoader switches a layout on; for the game it also draws
 * a hint, a hero and a collage from the LoaderScreenData asset and starts the drift, which
 * HideLoader stops. The asset's Check reports empty lists and pictures that do not exist.
 */
#include "game/core/loading/loader_screen.h"

#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/render/renderer.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/make.h"
#include "engine/ui/text/label.h"
#include "game/core/base/sorting.h"
#include "game/core/loading/collage_view.h"
#include "game/core/loading/title_picture.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"

ENGINE_ASSET(core::LoaderScreenData);

namespace core {
namespace {

namespace make = engine::make;
using engine::Color;
using engine::Place;

constexpr const char* kData = "loading/screen";
constexpr float kFrame = 10;  // units around each picture
constexpr engine::Vec2 kHeroSize{375, 575};

make::Element Backdrop() {
  return make::Layer("Picture").Do(
      [](engine::Node& node) { node.AddComponent<TitlePicture>().blocksTouches = true; });
}
make::Element Name() { return make::Title("Zelvorin", "banner").FontSize(150).At(Place::Top, 0, 130); }

struct Card {
  float x, y, width;  // from the middle of the screen
};
// A framed picture in a place of its own, in which it drifts.
make::Element MakeCard(CollageView& collage, Card card) {
  // Sixteen to nine: a width of 360 gives a height of 202.5, and 520 gives 292.5.
  float height = card.width * 9 / 16;
  // The frame is a child of the picture and so drifts along with it, while the card around them
  // keeps its place. Its fill is fully transparent; only the border of 10 units shows.
  auto frame = make::Layer("Frame").Do([](engine::Node& node) {
    auto& image = node.AddComponent<engine::Image>();
    image.color = Color(0, 0, 0, 0);
    image.radius = image.border = kFrame;
  });
  auto picture = make::Picture("Picture", card.width, height).Center().With(frame);
  // Adds the image to the collage as the card is built, so the slots are in the order of the
  // cards.
  picture.Do([&collage](engine::Node& node) { collage.images.push_back(&node.Require<engine::Image>()); });
  return make::Layer("Card").Size(card.width, height).At(Place::Center, card.x, card.y).With(picture);
}
make::Element MakeCollage(LoaderScreen& loader, std::initializer_list<Card> cards) {
  // An initializer_list does not own its elements, so the lambda gets a copy in a vector.
  std::vector<Card> all(cards);
  return make::Layer("Collage").Do([&loader, all](engine::Node& node) {
    auto& collage = node.AddComponent<CollageView>();
    loader.collages.push_back(&collage);
    // The cards are built right here, while the collage they refer to is at hand.
    for (const Card& card : all) MakeCard(collage, card).Build(node);
    // Both collages start hidden; ShowComplexLoader switches one of them on.
    node.SetActive(false);
  });
}

void BuildLoaderScreen(engine::Node& node) {
  auto& loader = node.AddComponent<LoaderScreen>();
  make::Screen("Canvas", CanvasOrder::kLoader)
      .With(
          Backdrop(), make::Layer("StartupLoader").With(Name()).Keep(loader.startupLoader),
          make::Layer("ComplexLoader")
              .With(make::Shade(0.35f), MakeCollage(loader, {{-380, 70, 360}, {0, 70, 360}, {380, 70, 360}}),
                    MakeCollage(loader, {{-270, 50, 520}, {270, 50, 520}}), Name(),
                    make::Picture("Hero", kHeroSize.x, kHeroSize.y)
                        .At(Place::Bottom, -740, 0)
                        .Keep(loader.heroImage),
                    make::Panel("Hint", "hud")
                        .At(Place::Bottom, 0, 190)
                        .With(make::Text("").Keep(loader.hintText)))
              .Keep(loader.complexLoader),
          make::Bar("Progress").Size(900, 24).At(Place::Bottom, 0, 72).Keep(loader.progressSlider))
      .Build(node);
  // Has to follow Build, which sets these references through Keep.
  loader.startupLoader->SetActive(false);
  loader.complexLoader->SetActive(false);
}
ENGINE_TEMPLATE("LoaderScreen", BuildLoaderScreen);

}  // namespace

void MakeStartScreen(engine::Node& root, engine::Ref<engine::Slider>& progress,
                     engine::Ref<engine::Label>& percents) {
  make::Screen("Canvas", CanvasOrder::kLoader)
      .With(Backdrop(), Name(), make::Bar("Progress").Size(900, 24).At(Place::Bottom, 0, 72).Keep(progress),
            make::Text("0%", "hud small").At(Place::Bottom, 0, 108).Keep(percents))
      .Build(root);
}

void LoaderScreen::SetProgress(float value) { progressSlider->SetNormalized(value); }

void LoaderScreen::ShowLoader(bool gameplay) {
  // Tells the renderer which canvas order counts as the cover; it is the same order as that of the
  // screen built above.
  engine::TheRenderer().coverOrder = CanvasOrder::kLoader;
  startupLoader->SetActive(!gameplay);
  // The menu leaves complexLoader as it is, which is hidden since the build.
  if (gameplay) ShowComplexLoader();
}

void LoaderScreen::ShowComplexLoader() {
  complexLoader->SetActive(true);
  auto* data = engine::TheContent().Find<LoaderScreenData>(kData);
  // Without the asset the layout still shows, with an empty hint and no collage. _collage then
  // stays empty, and HideLoader has nothing to stop.
  if (!data) return;
  // Needs a list with at least one element, hence the checks for empty lists before it is called
  // on the data. It returns a copy of the element.
  auto any = [](const auto& list) { return list[size_t(engine::TheRandom().Range(0, int(list.size())))]; };
  if (!data->hints.empty()) hintText->SetText(Ln::Get(any(data->hints)));
  // An empty name hides the hero.
  ShowLoaderPicture(*heroImage, data->heroes.empty() ? "" : any(data->heroes));
  // The shuffle works on a copy, so the order in the shared asset stays as it was.
  std::vector<std::string> screens = data->screens;
  Sorting::Shuffle(screens);
  // Either the three cards of 360 or the two of 520 units, as the template adds both collages.
  _collage = any(collages);
  // Takes the first pictures of the shuffled list. With two screens and three cards the third card
  // stays hidden.
  _collage->Init(screens);
  _collage->GetNode().SetActive(true);
  _collage->PlayAnimation();
}

void LoaderScreen::HideLoader() {
  if (_collage) _collage->StopAnimation();
}

void LoaderScreenData::Fields(engine::Archive& a) { a("hints", hints)("screens", screens)("heroes", heroes); }
// Reports all problems in one pass. An empty list is reported once and then adds nothing to the
// loop over the pictures.
void LoaderScreenData::Check(const std::function<void(std::string)>& report) const {
  if (hints.empty()) report("hints are missing");
  if (screens.empty()) report("screens are missing");
  if (heroes.empty()) report("heroes are missing");
  for (const auto* pictures : {&screens, &heroes}) {
    for (const std::string& picture : *pictures) {
      if (!engine::TheContent().HasContent(picture)) report("there is no picture " + picture);
    }
  }
}

}  // namespace core
