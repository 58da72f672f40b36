/*
 * Builds the recipe and baking gauge that the cook sees, and changes them as the work goes on.
 * KitchenRecipe holds a fixed row of ingredient cards; Init fills as many as the order needs, and
 * Complete then moves the highlight from card to card. The gauge is laid out once from the cooking
 * info, reset before a baking and then fed a stage title and a value. Each Init looks up or fills
 * nodes that Make created, so it must come before the other calls.
 */
#include "game/minigames/jobs/kitchen/kitchen_widgets.h"

#include "engine/ui/style.h"
#include "game/core/screens/pieces.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/jobs/kitchen/kitchen_cooking_info.h"
#include "game/minigames/jobs/kitchen/kitchen_settings.h"
#include "game/ui/animation/shows.h"
#include "game/ui/widgets/animated_slider.h"

namespace minigames {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Color;
using engine::Image;
using engine::Node;
using engine::Place;

// --- an ingredient ---

make::Element KitchenIngredientItem::Make() {
  return pieces::Plate("Ingredient", "card")
      .Size(96, 96)
      .With(make::Picture("Icon", 76, 76).Center(),
            pieces::Badge("check", "confirm", 40).Named("Done").At(Place::RightTop, -8, -8))
      .Component<KitchenIngredientItem>();
}

void KitchenIngredientItem::Init(const core::SpriteReference& icon) {
  GetNode().Find("Icon")->Require<Image>().SetSprite(icon);
}

// Derives the whole look from the state each time, so a card reused for another recipe keeps no
// border, fading or tick from its earlier one.
void KitchenIngredientItem::SetState(State state) {
  _state = state;
  Node& node = GetNode();
  Image& card = node.Require<Image>();
  card.border = state == State::Current ? 6 : 0;
  card.borderColor = engine::TheLook().ColorOf("accent");
  node.Find("Icon")->Require<Image>().color.a = state == State::Complete ? 0.45f : 1;
  node.Find("Done")->SetActive(state == State::Complete);
  // The punch is created on the first change and reused; going back to Normal is silent, as that
  // only prepares the card for a new recipe.
  if (!_changed) _changed = ui::shows::Punch(node, 1.2f);
  if (state != State::Normal) _changed->Run();
}

// --- the recipe ---

make::Element KitchenRecipe::Make() {
  // The row gets the largest number of cards at once, so that Init only has to switch cards on or
  // off.
  auto row = make::Row(14);
  for (size_t i = 0; i < KitchenSettings::kLargestRecipe; ++i) row.Add(KitchenIngredientItem::Make());
  return pieces::Plate("Recipe", "message").Pad({16, 16}).With(row).Component<KitchenRecipe>();
}

void KitchenRecipe::Init(const KitchenOrderRecipe& recipe) {
  _shown.clear();
  for (KitchenIngredientItem* item : GetNode().GetBelow<KitchenIngredientItem>(true)) {
    // The index is the number of cards filled so far, and it stops growing once the recipe is used
    // up. With three ingredients, the fourth card and those after it get index 3 and are switched
    // off.
    size_t index = _shown.size();
    item->GetNode().SetActive(index < recipe.ingredients.size());
    if (index >= recipe.ingredients.size()) continue;
    item->Init(recipe.ingredients[index]->icon);
    index == 0 ? item->SetCurrentState() : item->SetNormalState();
    _shown.push_back(item);
  }
}

// With three cards, Complete(0) marks the first as done and makes the second current, while
// Complete(2) has no successor to mark. A negative index becomes a huge size_t and is dropped by
// the range check.
void KitchenRecipe::Complete(int index) {
  size_t done = size_t(index);
  if (done >= _shown.size()) return;
  _shown[done]->SetCompleteState();
  if (done + 1 < _shown.size()) _shown[done + 1]->SetCurrentState();
}

// --- the gauge ---

// The bands stand out above and below the bar, which runs over them.
make::Element KitchenCookingSlider::Make() {
  auto band = [](const char* name, const char* color) {
    return make::Picture(name, 0, 0).Fill().Tint(color).Do([](Node& node) {
      node.Require<Image>().radius = 6;
    });
  };
  // Of the 52 units of height the bar leaves 14 free above and below, so it is 24 high and the
  // bands remain visible around it.
  auto bar = make::Bar("Readiness", "orange").Fill({0, 14, 0, 14}).Component<ui::AnimatedSlider>();
  auto metrics =
      make::Element("Metrics").Size(520, 52).With(band("Good", "accent"), band("Perfect", "confirm"), bar);
  auto title = make::Title("", "heading").Named("Stage").Size(520, 52).Align(Place::Center);
  auto row = make::Row(16).Across(engine::LayoutGroup::Align::Center);
  row.With(make::Icon("kitchen/flame", 64), make::Column(4).With(title, metrics));
  return pieces::Plate("Baking", "message").Pad({20, 12, 28, 16}).With(row).Component<KitchenCookingSlider>();
}

void KitchenCookingSlider::Init(const KitchenCookingInfo& cookingInfo) {
  Node& node = GetNode();
  _stageTitle = node.FindBelow("Stage")->Require<engine::Label>();
  _slider = node.FindBelow("Readiness")->Require<ui::AnimatedSlider>();
  _stageUpdatedTrigger = ui::shows::Punch(_stageTitle->GetNode());
  // The anchors are shares of the gauge's width, so a band whose range maps to 0.5 and 0.7 covers
  // that part of it at any size.
  auto lay = [&](const char* band, KitchenCookingInfo::Range which) {
    const KitchenReadinessRange& range = cookingInfo.GetRanges()[which];
    node.FindBelow(band)->Require<engine::Box>().SetAnchors({cookingInfo.GetProgress(range.min), 0},
                                                            {cookingInfo.GetProgress(range.max), 1});
  };
  lay("Perfect", KitchenCookingInfo::kPerfect);
  lay("Good", KitchenCookingInfo::kGood);
}

void KitchenCookingSlider::ResetSlider() {
  _stageUpdatedTrigger->SetStartState();
  _slider->InitValue(0);
  // Remembering the title here keeps UpdateStage from punching if the first update brings the same
  // text.
  _lastStageTitle = core::Ln::Get(core::WordIDs::kitchen_into_oven);
  _stageTitle->SetText(_lastStageTitle);
}

void KitchenCookingSlider::UpdateSlider(const std::string& title, float value) {
  _slider->SetValue(value);
  UpdateStage(title);
}

void KitchenCookingSlider::UpdateStage(const std::string& title) {
  // The exchange stores the new title and returns the old one, so repeated updates within one
  // stage neither restart the punch nor set the text again.
  if (std::exchange(_lastStageTitle, title) == title) return;
  _stageUpdatedTrigger->Run();
  _stageTitle->SetText(title);
}

}  // namespace minigames
