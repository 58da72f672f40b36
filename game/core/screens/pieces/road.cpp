/*
 * Builds a scrolling road and keeps only as many cells on it as the view needs. Make lays out the
 * asphalt, an empty layer for the cells and his picture; the cells are built by Show, once it has
 * measured the view. From then on Place, called by OnLateUpdate and ScrollTo, gives a cell that
 * has left the view the index of a level that comes in, and lets the fill function dress it. Start
 * rests on _count and _width, so Show sets these two before it calls SetAt and Refresh.
 */
#include "game/core/screens/pieces/road.h"

#include <algorithm>
#include <cmath>

#include "engine/engine.h"
#include "engine/ui/pictures/painter.h"

namespace core {

namespace make = engine::make;
using engine::Color;
using engine::Image;
using engine::Node;
using engine::Place;
using make::Element;

namespace {

// From edge to edge of the screen, however long the road is. What he has covered is green.
class RoadGraphic : public engine::Graphic {
 public:
  float covered = 0, ground = 0;  // units
  void Draw(engine::Painter& painter, engine::Rect area) override {
    constexpr float kOut = 2000, kKerb = 10;
    const float left = area.x - kOut, width = area.width + 2 * kOut, middle = area.y + area.height / 2;
    painter.Panel({left, area.y - kKerb - ground, width, area.height + 2 * kKerb + ground},
                  Color::Hex(0xE3DACA), 0);
    painter.Panel({left, area.y, width, area.height}, Color::Hex(0x706E74), 0);
    // The strip begins kOut left of the area, so with this width it ends at area.x + covered.
    painter.Panel({left, middle - 14, covered + kOut, 28}, engine::TheLook().ColorOf("confirm"), 0);
    for (float x = 0; x < area.width + kOut; x += 64) {
      if (x > covered) painter.Panel({area.x + x, middle - 4, 32, 8}, Color::Hex(0xF4E9C9, 0.8f), 4);
    }
  }
};

float RoomAbove(const RoadLook& look) { return look.cardAbove > 0 ? look.cardAbove + look.above : 24; }
float RoomBelow(const RoadLook& look) { return look.cardBelow > 0 ? look.cardBelow + look.below : 24; }

Element MakeStop(const RoadLook& look) {
  // With the defaults, above is 208 + 40 = 248 and the stone 72 + 16 = 88. It begins at 248 - 8 =
  // 240 and so juts out 8 units on both sides of the road.
  const float stone = look.width + 16, above = RoomAbove(look);
  auto cell = Element("Stop").Size(look.step, above + look.width + RoomBelow(look));
  auto card = [&](const char* name, float size, float y) {
    if (size > 0) cell.With(pieces::RewardCard(name, size).At(Place::Top, 0, y));
  };
  card("Above", look.cardAbove, look.above / 2);
  card("Below", look.cardBelow, above + look.width + look.below / 2);
  auto disc = make::Picture("Stone", stone, stone).At(Place::Top, 0, above - 8).Do([stone](Node& node) {
    auto& image = node.Require<Image>();
    image.radius = stone / 2;
    image.border = 6;
    image.borderColor = {};
  });
  cell.With(make::Text("", "hud small")
                .Named("Note")
                .Size(look.step, 32)
                .At(Place::Top, 0, above - 48)
                .Align(Place::Center)
                .Hidden());
  return cell
      .With(disc.With(
          make::Text("", "number").FontSize(stone * 0.46f).Fill({6, 0}).Align(Place::Center).OneLine(16)))
      .Do([](Node& node) {
        auto& stop = node.AddComponent<RoadStop>();
        // A card of size 0 was not built, and then the reference stays empty.
        if (Node* above = node.Find("Above")) stop.above = above->Require<RewardCardView>();
        if (Node* below = node.Find("Below")) stop.below = below->Require<RewardCardView>();
      });
}

}  // namespace

void RoadStop::SetStone(const std::string& number, bool isReached) {
  Node& stone = *GetNode().Find("Stone");
  stone.Require<Image>().color = isReached ? Color::Hex(0x3E9130) : engine::TheLook().ColorOf("panel");
  stone.GetFirstBelow<engine::Label>(true)->SetText(number);
}

void RoadStop::SetPressed(Pressed above, Pressed below) {
  auto set = [this](RewardCardView* card, Pressed& pressed, Pressed now) {
    // The fill runs again whenever the cell is reused, so the click is hooked up only when the
    // slot goes from empty to filled; later fills just replace the stored function, and one tap
    // calls it once. pressed refers to the member and index is read at the tap, so it is the level
    // shown then.
    if (card && !pressed && now) card->Button().OnClick.Add(this, [this, &pressed] { pressed(index); });
    pressed = std::move(now);
  };
  set(this->above.Get(), _pressedAbove, std::move(above));
  set(this->below.Get(), _pressedBelow, std::move(below));
}

void RoadStop::SetNote(const std::string& text) {
  Node& note = *GetNode().Find("Note");
  note.SetActive(!text.empty());
  note.Require<engine::Label>().SetText(text);
}

Element RoadView::Make(std::string name, const RoadLook& look, Fill fill) {
  const float above = RoomAbove(look), rider = look.width * 1.7f;
  auto track = Element("Track").Size(look.step, above + look.width + RoomBelow(look));
  track.With(Element("Asphalt").Edge(Place::Top, look.width, {0, above, 0, 0}).Component<RoadGraphic>(),
             make::Layer("Stops"),
             make::Icon(look.who, rider).Named("Who").At(Place::LeftTop, 0, above - rider / 2));
  return make::Scroll(std::move(name), make::Row(0).Across(engine::LayoutGroup::Align::Start).With(track),
                      true)
      .Do([=](Node& node) {
        auto& road = node.AddComponent<RoadView>(look, fill);
        road._scroll = node.Require<engine::ScrollView>();
        road._track = node.FindBelow("Track")->Require<engine::Box>();
        road._who = node.FindBelow("Who")->Require<engine::Box>();
      });
}

// In a view of 1920, 4 levels of 248 begin at (1920 - 992) / 2 = 464; 30 levels are longer than
// the view and begin at 0.
float RoadView::Start() { return std::max(0.0f, (_width - _look.step * float(_count)) / 2); }

void RoadView::SetWho(const core::SpriteReference& who) { _who->GetNode().Require<Image>().SetSprite(who); }

void RoadView::Show(int count, float at) {
  _driving.Stop();
  _count = count;
  _width = _scroll->ViewSize().x;
  const float length = _look.step * float(count);
  _track->SetSize({std::max(_width, length), _track->Size().y});
  const float x = _scroll->content->Position().x;
  // Keeps the place he had scrolled to as far as the new length allows: 30 levels in a view of
  // 1920 go from -5520 to 0. The min keeps the lower bound from passing the upper one, which clamp
  // forbids.
  _scroll->content->SetPosition({std::clamp(x, std::min(0.0f, _width - length), 0.0f), 0});
  // As many as can be seen at once.
  const size_t needed = size_t(std::min(count, int(std::ceil(_width / _look.step)) + 1));
  Node& parent = *_track->GetNode().Find("Stops");
  // A view of 1920 needs ceil(7.74) + 1 = 9 cells; the extra one is for when the view cuts a cell
  // at both ends.
  while (_stops.size() > needed) {
    _stops.back()->GetNode().Destroy();
    _stops.pop_back();
  }
  while (_stops.size() < needed) _stops.emplace_back(MakeStop(_look).Build(parent).Require<RoadStop>());
  SetAt(at);
  // Start and the number of cells may be different now, so no cell can keep its place or its
  // level.
  Refresh();
}

void RoadView::Refresh() {
  for (auto& stop : _stops) stop->index = -1;
  Place();
}

void RoadView::OnLateUpdate() {
  if (_count == 0) return;
  if (std::fabs(_scroll->ViewSize().x - _width) > 1) return Show(_count, _at);
  Place();
}

void RoadView::Place() {
  const int shown = int(_stops.size());
  if (shown == 0) return;
  const int first =
      std::clamp(int((-_scroll->content->Position().x - Start()) / _look.step), 0, _count - shown);
  for (int index = first; index < first + shown; ++index) {
    // With 9 cells, when first goes from 3 to 4, only index 12 is new, and it takes cell 12 % 9 =
    // 3, which has just lost level 3.
    RoadStop& stop = *_stops[size_t(index % shown)];
    if (stop.index == index) continue;
    stop.index = index;
    stop.GetNode().Require<engine::Box>().SetPlace(engine::Place::LeftTop,
                                                   {Start() + _look.step * float(index), 0});
    // The cell still shows its last level, so the function has to set whatever differs between
    // levels.
    _fill(stop);
  }
}

RoadStop* RoadView::Stop(int index) {
  for (auto& stop : _stops) {
    if (stop->index == index) return stop.Get();
  }
  return nullptr;
}

void RoadView::SetAt(float at) {
  _at = at;
  // Stones stand in the middle of their cells: at = 4 ends halfway between the fourth and the
  // fifth stone, 4.5 on the fifth.
  const float covered = Start() + at * _look.step;
  _track->GetNode().Find("Asphalt")->Require<RoadGraphic>().covered = covered;
  _track->GetNode().Find("Asphalt")->Require<RoadGraphic>().ground = _look.ground;
  _who->SetPosition({covered - _who->Size().x / 2, _who->Position().y});
}

void RoadView::DriveTo(float at, float seconds, std::function<void()> onArrived) {
  _driving.Stop();
  // _at is where he is shown now, so a drive that replaces another goes on from there without a
  // jump.
  const float from = _at;
  _driving = engine::TheTweens().Run(this, [=, this](float share) { SetAt(engine::Lerp(from, at, share)); },
                                     {.duration = seconds,
                                      .ease = engine::ease::InOut,
                                      .unscaled = true,
                                      .onComplete = std::move(onArrived)});
}

void RoadView::ScrollTo(float stop) {
  // Rounds to a level and aims at the middle of its cell: in a view of 1920, stop 4 gives 806.4 -
  // 1116 = -309.6, and stop 0 gives 682.4, which is clamped to 0. Start can be left out, as a road
  // that fits the view has only the position 0.
  const float x = _width * 0.42f - (std::floor(stop + 0.5f) + 0.5f) * _look.step;
  _scroll->StopMovement();
  _scroll->content->SetPosition(
      {std::clamp(x, std::min(0.0f, _width - _look.step * float(_count)), 0.0f), 0});
  // Done at once, so that Stop finds the levels now in view right after this call.
  Place();
}

}  // namespace core
