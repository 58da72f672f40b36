#pragma once
// The road of levels: a stone for each, a reward above and one below it, and his car where he is. It scrolls; its cells
// are filled anew as they come into view, so a hundred levels cost no more than ten.
//
//   pieces::Road("Levels", {.cardDown = 0}, [this](core::RoadStop& stop) {
//     stop.SetStone(std::to_string(stop.index + 1), reached);
//     stop.above->Set({.amount = "300", .state = RewardState::Ready});
//     _icons.Bind(stop.above->icon, IconOf(stop.index));
//   }).At(Place::Bottom).Keep(_road)
//   _road->Show(30, 4.12f);     // thirty levels; he is a little past the fourth
//   _road->ScrollTo(4);

#include <string>
#include <vector>

#include "engine/anim/tween.h"
#include "engine/ui/make.h"
#include "game/core/base/forward.h"
#include "game/core/screens/pieces/reward_card.h"

namespace core {

struct RoadLook {
  float step = 248;                        // units from level to level
  float cardAbove = 208, cardBelow = 168;  // 0: none there
  float above = 40, below = 40;            // room beside the cards
  float width = 72, ground = 0;            // of the road, and of the pavement below it
  std::string who = "items/pico";          // drives or walks to where he is
};

class RoadStop : public engine::Component {
 public:
  int index = -1;
  engine::Ref<RewardCardView> above, below;
  void SetStone(const std::string& number, bool isReached);
  void SetNote(const std::string& text);  // small, between the stone and its reward; empty: none
  // A tap on a card; as the cell is used again and again, it gets the index.
  using Pressed = std::function<void(int)>;
  void SetPressed(Pressed above, Pressed below = nullptr);

 private:
  Pressed _pressedAbove, _pressedBelow;
};

class RoadView : public engine::Component {
 public:
  using Fill = std::function<void(RoadStop&)>;
  static engine::make::Element Make(std::string name, const RoadLook& look, Fill fill);
  RoadView(RoadLook look, Fill fill) : _look(std::move(look)), _fill(std::move(fill)) {}

  void SetFill(Fill fill) { _fill = std::move(fill); }
  void SetWho(const core::SpriteReference& who);
  // `at`: how many levels he has come. Fills all cells anew.
  void Show(int count, float at);
  void Refresh();  // the cells in view
  void DriveTo(float at, float seconds = 0.8f, std::function<void()> onArrived = nullptr);
  void ScrollTo(float stop);  // a little left of the middle
  RoadStop* Stop(int index);  // null when it is out of view
  void OnLateUpdate() override;

 private:
  float Start();  // a short road lies in the middle
  void SetAt(float at);
  void Place();

  RoadLook _look;
  Fill _fill;
  int _count = 0;
  float _at = 0, _width = 0;
  engine::Ref<engine::ScrollView> _scroll;
  engine::Ref<engine::Box> _track, _who;
  std::vector<engine::Ref<RoadStop>> _stops;
  engine::Tween _driving;
};

namespace pieces {
inline engine::make::Element Road(std::string name, const RoadLook& look, RoadView::Fill fill) {
  return RoadView::Make(std::move(name), look, std::move(fill));
}
}  // namespace pieces

}  // namespace core
