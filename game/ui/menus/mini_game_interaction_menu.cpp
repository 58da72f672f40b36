#include "game/ui/menus/mini_game_interaction_menu.h"

#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/scroll_rect_extensions.h"
#include "game/core/text/numbers.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/mini_game_service_data.h"

namespace ui {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Node;
using engine::Place;
using Align = engine::LayoutGroup::Align;

constexpr float kWidth = 960;
// One step of the ladder, from the top: a card, the level's number on the bar, the experience that it takes.
constexpr float kStepWidth = 144, kCardHeight = 136, kNumberSize = 52, kScoreHeight = 32, kGap = 8;
constexpr float kLadderHeight = kCardHeight + kNumberSize + kScoreHeight + 2 * kGap, kBarHeight = 16;

make::Element Number(int level, bool reached) {
  return pieces::Plate("Number", reached ? "name tag" : "card")
      .Size(kNumberSize, kNumberSize)
      .With(make::Text(std::to_string(level), "card title")
                .Fill()
                .Align(Place::Center)
                .Tint(reached ? "panel" : "muted"));
}

}  // namespace

MiniGameInteractionMenu& MiniGameInteractionMenu::Build(Node& node) {
  auto& self = node.AddComponent<MiniGameInteractionMenu>();
  auto bar = make::Bar("Progress")
                 .Edge(Place::Bottom, kBarHeight,
                       {kStepWidth / 2, kScoreHeight + kGap + (kNumberSize - kBarHeight) / 2})
                 .Keep(self._progressSlider);
  auto ladder = make::Row(0).With(bar, make::Row(0).Named("Levels").Keep(self._levelsContainer));
  auto header = make::Row(16).With(
      make::Picture("Picture", 96, 96).Keep(self._icon),
      make::Column(0).Grow().With(
          make::Title("", "heading").OneLine(20).Keep(self._title),
          make::Row(8).With(make::Icon("star", 28).Tint("accent"),
                            make::Text("", "tag").Named("Xp").Keep(self._currentXpValueText))),
      core::WithKeyCap(pieces::WordButton("Start", core::WordIDs::menu_start, "primary", "play")
                           .OnClick(&self, &MiniGameInteractionMenu::OnStart),
                       "E"));
  auto mascot = pieces::Plate("Mascot", "showcase")
                    .Size(200, kLadderHeight)
                    .With(make::Picture("Picture", 200, 200).At(Place::Bottom).Keep(self._mascotImage));
  self.BuildPanel(make::Panel("Window", "window")
                      .Width(kWidth)
                      .Pad(24)
                      .Gap(16)
                      .With(header, make::Row().With(mascot, make::Scroll("Ladder", ladder, true)
                                                                 .Height(kLadderHeight)
                                                                 .Grow()
                                                                 .Keep(self._pageScrollRect))),
                  {"Start"});
  return self;
}

bool MiniGameInteractionMenu::TrySetInteraction(world::IMenuInteractable& interactable) {
  _interaction = interactable.GetInteractionComponent<world::IMiniGameInteraction>();
  if (!_interaction || !_interaction->IsOffered()) return false;
  _icons.Dispose();
  _title->SetText(_interaction->GetTitle());
  _icons.Bind(_icon, _interaction->GetIcon());
  _icons.Bind(_mascotImage, _interaction->GetMascotImage());
  _progressSlider->SetValue(_interaction->GetCurrentLevelProgress());
  _currentXpValueText->SetText(core::Number(_interaction->GetCurrentLevelSumXp()));
  BuildLadder();
  Open();
  return true;
}

// On a narrow screen the pictures make way for ladder and title.
void MiniGameInteractionMenu::FitInto(float room) {
  const float width = room - kBesideMission;
  PanelMenu::FitInto(width);
  const bool isNarrow = width < kWidth;
  _mascotImage->GetNode().Parent()->SetActive(!isNarrow);
  _icon->GetNode().SetActive(!isNarrow);
  _title->SetWraps(isNarrow);
  _title->SetFontSize(isNarrow ? 22 : engine::TheLook().Text("heading").size);
}

void MiniGameInteractionMenu::BuildLadder() {
  for (auto& old : _levelsContainer->Children()) old->Destroy();
  const auto& levels = _interaction->GetMiniGameConfig().levels;
  int current = _interaction->GetCurrentLevel().Level, score = 0;
  for (int level = 1; level <= int(levels.size()); ++level) {
    const minigames::LevelDescription& description = levels[size_t(level - 1)];
    bool isFirst = level == 1;  // it takes nothing and gives nothing
    Node& step =
        make::Column(kGap)
            .Named("Level" + std::to_string(level))
            .Width(kStepWidth)
            .Across(Align::Center)
            .With(isFirst ? make::Space(kCardHeight) : RewardCard(level, description.multiplier),
                  Number(level, level <= current),
                  make::Text(isFirst ? "" : core::Number(score), "small").Named("Score").Height(kScoreHeight))
            .Build(*_levelsContainer);
    if (isFirst || level <= current) _scrollTarget = step.Require<engine::Box>();
    score += description.xp;
  }
}

make::Element MiniGameInteractionMenu::RewardCard(int level, float multiplier) {
  const minigames::MiniGameServiceData& data = _interaction->GetData();
  bool locked = _interaction->GetCurrentLevel().Level < level;
  core::IconSource reward = _interaction->GetReward(level);
  auto picture = reward.IsEmpty() ? make::Icon("money", 80)
                                  : make::Picture("Reward", 96, 80).Do([this, reward](Node& node) {
                                      _icons.Bind(node.Require<engine::Image>(), reward);
                                    });
  std::string pay = core::Strings::GetPercents(int(std::nearbyint(multiplier * 100)));
  auto card =
      pieces::Plate("Card", "card").Size(kStepWidth - 16, kCardHeight).Pad(8).Gap(0).Across(Align::Center);
  card.Tint(locked ? data.levelRewardLockedColor : data.levelRewardUnlockedColor)
      .With(picture, make::Text(pay, "card title").Named("Multiplier"));
  if (locked) card.With(make::Icon("lock", 28).Named("Lock").At(Place::RightTop, 6, 6));
  return card;
}

void MiniGameInteractionMenu::OnLateUpdate() {
  engine::Ref<engine::Box> target = std::exchange(_scrollTarget, {});
  if (!target) return;
  engine::ScrollView& scroll = *_pageScrollRect;
  float x = core::ScrollRectExtensions::GetSnapHorizontalPosition(scroll, *target).x + kStepWidth / 2;
  float limit = std::max(scroll.ContentSize().x - scroll.ViewSize().x, 0.0f);
  scroll.content->SetPosition({engine::Clamp(x, -limit, 0.0f), scroll.content->Position().y});
}

void MiniGameInteractionMenu::OnStart() {
  if (_interaction) _interaction->Interact();
  Close();
}

}  // namespace ui
