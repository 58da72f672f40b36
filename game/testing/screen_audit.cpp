/*
 * Looks over the screen as it stands and returns one line for each fault, or an empty list.
 * Controls are checked for whether a finger can reach and press them, labels for whether they fit,
 * are whole and large enough to read. The labels in plain view are also gathered and compared in
 * pairs at the end. What is hidden, scrolled away or behind a shade is sorted out first, so that
 * only what a player could meet is judged as a control or as an overlap.
 */
#include "game/testing/screen_audit.h"

#include <fmt/format.h>

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/finger_rules.h"
#include "engine/ui/make.h"
#include "engine/ui/ui.h"
#include "game/core/screens/screen_plan.h"
#include "game/map/guides/compass_position.h"
#include "game/scene/objects/game_objects.h"

namespace game::test {
namespace {

using engine::Box;
using engine::Node;
using engine::Rect;
using engine::TheUi;
using engine::Vec2;

// Texts as if the screen were that of a phone: 133 x 75 mm, and longer ones 150 x 67. They are measured by the size of
// their font.
constexpr float kPhoneWidth = 133, kLongPhoneWidth = 150, kLeastReach = 7, kLeastText = 1.9f;  // mm
float Pixels(float millimetres) {
  const Vec2 screen = TheUi().ScreenSize();
  // From the shape of the screen: 1920 x 1080 is taken for 133 mm, about 14.4 pixels each, and
  // 2400 x 1080 for 150 mm, 16 pixels each. Shapes between are blended.
  const float length = engine::InverseLerp(16 / 9.0f, 20 / 9.0f, screen.x / screen.y);
  return millimetres * screen.x / engine::Lerp(kPhoneWidth, kLongPhoneWidth, length);
}

bool IsInside(Rect part, Rect whole) {
  constexpr float kSlack = 1;  // pixels
  return part.x >= whole.x - kSlack && part.y >= whole.y - kSlack && part.Right() <= whole.Right() + kSlack &&
         part.Top() <= whole.Top() + kSlack;
}

bool IsSeen(Box& box) {
  const engine::Canvas* canvas = box.GetCanvas();
  if (!box.IsActive() || !canvas || !canvas->IsActive() || canvas->IsInWorld()) return false;
  // Climbs from the box itself to the root. One nearly clear group on the way hides it, and so
  // does a scroll view it is not wholly inside; a row scrolled halfway out is therefore never
  // reported as cut off.
  for (Node* node = &box.GetNode(); node; node = node->Parent()) {
    auto* group = node->GetComponent<engine::CanvasGroup>();
    if (group && group->alpha < 0.05f) return false;
    if (node->GetComponent<engine::ScrollView>() &&
        !IsInside(box.ScreenRect(), node->Require<Box>().ScreenRect()))
      return false;
  }
  return true;
}

bool IsClosedToFingers(const Node* node) {
  for (; node; node = node->Parent()) {
    auto* closed = node->GetComponent<engine::ClosedToFingers>();
    if (closed && closed->IsActive()) return true;
  }
  return false;
}

std::string PathOf(const Node& node) {
  // Nodes without a name are left out below the root: "Hud", a nameless one and "Fire" give
  // "Hud/Fire".
  return node.Parent() ? PathOf(*node.Parent()) + (node.name.empty() ? "" : "/" + node.name) : node.name;
}

// Asks at the middle and on the oval that fits into it, since many controls are round.
Box* FindCover(Box& box, const Node& control) {
  Rect area = box.LocalRect();
  for (int i = 0; i <= 12; ++i) {
    // Point 0 is the middle, the other twelve stand 30 degrees apart. On a box of 100 x 50 they
    // reach 46 to the sides and 23 up and down, just within its edge.
    float angle = float(i) * engine::kPi / 6, out = i ? 0.46f : 0;
    Vec2 point = area.Center() + Vec2(std::cos(angle) * area.width, std::sin(angle) * area.height) * out;
    // Points the control itself refuses can't be covered.
    if (box.touchFilter && !box.touchFilter(point)) continue;
    Box* top = TheUi().BoxAt(box.ToScreen(point));
    // Its own parts and whatever contains it don't count as a cover.
    if (!top || top->GetNode().IsBelow(control) || control.IsBelow(top->GetNode())) continue;
    // A box on a lower canvas is no cover either; it is merely what the touch finds beneath.
    if (top->GetCanvas()->Order() >= box.GetCanvas()->Order()) return top;
  }
  return nullptr;
}

// On one canvas; neither lies in the other.
bool IsDrawnBefore(const Node& one, const Node& other) {
  for (const Node* above = &one; above->Parent(); above = above->Parent()) {
    // Climbs until the parent also holds the other node. The two branches under that parent are
    // then siblings, and the one with the smaller index is drawn first.
    if (!other.IsBelow(*above->Parent())) continue;
    const Node* beside = &other;
    while (beside->Parent() != above->Parent()) beside = beside->Parent();
    return above->SiblingIndex() < beside->SiblingIndex();
  }
  return false;
}

// Something that fills the screen lies on it: a shade, or a page on the page that opened it.
bool IsBehindAShade(Box& box) {
  // Asks one pixel below the top edge, in the middle. A box found there that is as wide as the
  // safe area is taken for a shade or a page.
  Box* corner = TheUi().BoxAt({TheUi().ScreenSize().x / 2, TheUi().ScreenSize().y - 1});
  if (!corner || corner->ScreenRect().width < TheUi().SafeArea().width - 1) return false;
  const Node &own = box.GetNode(), &shade = corner->GetNode();
  if (own.IsBelow(shade) || shade.IsBelow(own)) return false;
  auto *below = own.GetInParents<engine::Canvas>(), *above = shade.GetInParents<engine::Canvas>();
  // On one canvas the order of drawing decides, on two their order numbers. When these are equal,
  // a canvas nested in the other lies on top.
  if (above == below) return IsDrawnBefore(own, shade);
  if (above->Order() != below->Order()) return above->Order() > below->Order();
  return above->GetNode().IsBelow(below->GetNode());
}

// How far a thumb may land from the middle and still press it: to both sides, and up and down.
Vec2 ReachOf(Box& box, const Node& control) {
  const Vec2 middle = box.ToScreen(box.LocalRect().Center());
  auto isPressed = [&](Vec2 spot) { return TheUi().TargetOf({.position = spot}).pressed == &control; };
  // Goes outwards in steps of 0.5 mm while the control is still the one pressed, then in steps of
  // 0.05 mm. If the edge is at 3.22 mm, the first pass ends at 3.0 and the second at 3.2. It stops
  // at about 7 mm, which is enough by itself.
  auto reach = [&](Vec2 way) {
    const float enough = kLeastReach * engine::Millimetre();
    float far = 0;
    for (float step : {0.5f * engine::Millimetre(),
                       0.05f * engine::Millimetre()})  // a long way is soon gone, its end found exactly
      while (far < enough && isPressed(middle + way * (far + step))) far += step;
    return far;
  };
  return {reach({-1, 0}) + reach({1, 0}), reach({0, -1}) + reach({0, 1})};
}

// The caps of keys are read at a desk.
bool IsKeyCap(const Node& node) { return node.name == "Key" || (node.Parent() && IsKeyCap(*node.Parent())); }

// What it is written on.
Box* PlateOf(const Node& label) {
  // The nearest enabled image that isn't almost clear. The search ends with the node that holds
  // the canvas, after its own image has been looked at, and null means there is no plate to leave.
  for (Node* node = label.Parent(); node; node = node->Parent()) {
    auto* plate = node->GetComponent<engine::Image>();
    if (plate && plate->IsEnabled() && plate->color.a > 0.1f) return node->GetComponent<Box>();
    if (node->GetComponent<engine::Canvas>()) break;
  }
  return nullptr;
}

std::string FaultOfText(engine::Label& label, Box& box) {
  constexpr float kSlack = 2;  // units
  const Vec2 room = box.ActualSize();
  const Rect written = label.WrittenArea();
  // The height is given more room than the width: text of size 20 in a box 24 high may take up to
  // 31.
  if (written.width > room.x + kSlack || written.height > room.y + label.ShownSize() * 0.35f)
    return fmt::format("needs {:.0f} x {:.0f} and has {:.0f} x {:.0f}", written.width, written.height, room.x,
                       room.y);
  Box* plate = PlateOf(box.GetNode());
  if (!plate) return {};
  const Rect on = plate->ScreenRect(), own = box.ScreenRect();
  if (own.Center().y < on.y || own.Center().y > on.Top()) return {};  // it hangs at its edge
  // The allowance is in canvas units but the rectangles are in pixels, so it has to be scaled.
  const float slack = kSlack * engine::Canvas::Scale();
  if (own.x < on.x - slack || own.Right() > on.Right() + slack || own.y < on.y - slack ||
      own.Top() > on.Top() + slack)
    return "leaves " + PathOf(plate->GetNode());
  return {};
}

// Returns the first fault only. The later checks rest on the earlier ones: measuring the reach
// says little about a control that is covered or cut off.
std::string FaultOfControl(Box& box, const Node& control) {
  if (IsInside(TheUi().SafeArea(), box.ScreenRect())) return {};  // a tap beside the window closes it
  // The box of a wheel's slice is the whole wheel, turned.
  if (!box.touchFilter && !IsInside(box.ScreenRect(), TheUi().SafeArea())) return "is cut off";
  if (float height = box.ActualSize().y; height < core::ScreenPlan::kTouchSize - 0.5f)
    return fmt::format("is only {:.0f} high", height);
  if (Box* cover = FindCover(box, control)) {
    bool isPhone =
        cover->GetCanvas()->Order() == core::CanvasOrder::kPhone && cover->GetCanvas() != box.GetCanvas();
    // The phone may lie over other canvases. That ends the checks here, since the reach of what
    // lies under it can't be measured.
    return isPhone ? "" : "is covered by " + PathOf(cover->GetNode());
  }
  if (box.touchFilter) return {};
  Vec2 reach = ReachOf(box, control);
  const float millimetre = engine::Millimetre();
  // The two sides are added, so 2 mm to the left and 5 to the right are enough. Each may be
  // measured up to 0.05 mm short, hence the 0.1 allowed.
  if (std::min(reach.x, reach.y) < (kLeastReach - 0.1f) * millimetre)
    return fmt::format("is pressed over {:.1f} x {:.1f} mm only", reach.x / millimetre, reach.y / millimetre);
  const std::string name =
      control.Parent()->name.empty() ? control.name : control.Parent()->name + "/" + control.name;
  // If the name finds another control first, tapping by this name would test that one instead.
  if (TheUi().FindElement(name) != &control) return {};  // one of several
  try {
    TheUi().TapPoint(name);
  } catch (const engine::InvalidOperation& error) {
    return std::string("cannot be tapped by name: ") + error.what();
  }
  return {};
}

// --- texts that lie on each other ---

struct Writing {
  engine::Label* label;
  Rect area;  // pixels, around the letters

  explicit Writing(engine::Label& of) : label(&of) {
    constexpr float kInk = 0.75f;  // of its size, from the foot to the head of a letter
    auto& box = of.GetNode().Require<Box>();
    Rect local = of.WrittenArea();
    // Trims the empty part of a line: with size 20 and a line height of 1.25, a line is 25 high
    // and its letters 15, so 5 goes from the foot and 5 from the head. Otherwise lines set close
    // together would seem to touch.
    const float spare = of.ShownSize() * (of.Style().lineHeight - kInk) / 2;
    local.y += spare, local.height -= 2 * spare;
    // All four corners are taken, because a turned box may have any of them outermost.
    const Vec2 low = box.ToScreen({local.x, local.y}), high = box.ToScreen({local.Right(), local.Top()});
    const Vec2 other = box.ToScreen({local.x, local.Top()}), last = box.ToScreen({local.Right(), local.y});
    const auto [left, right] = std::minmax({low.x, high.x, other.x, last.x});
    const auto [bottom, top] = std::minmax({low.y, high.y, other.y, last.y});
    area = {left, bottom, right - left, top - bottom};
  }
};

bool IsHalfFaded(const Node* node) {
  float alpha = 1;
  for (; node; node = node->Parent()) {
    // The groups multiply: two at 0.7 give 0.49, which counts as faded though IsSeen lets each of
    // them pass.
    if (auto* group = node->GetComponent<engine::CanvasGroup>()) alpha *= group->alpha;
  }
  return alpha < 0.5f;
}

bool IsInStreet(const Writing& text) { return text.label->GetNode().GetInParents<map::CompassPosition>(); }

// Whether the one stands in a window that hides the other. What hangs over a place in the street passes behind messages
// as well, but not behind its like.
bool IsBehindWindowOf(const Writing& hidden, const Writing& shown) {
  // A window must cover a tenth of the screen to excuse an overlap, or any button's plate would
  // do. On 1920 x 1080 that is 207360 pixels, so 600 x 300 is too small. For text in the street
  // behind other text any size will do.
  const float least = IsInStreet(hidden) && !IsInStreet(shown) ? 0 : 0.1f;  // of the screen
  const Vec2 screen = TheUi().ScreenSize();
  const int order = hidden.label->GetBox().GetCanvas()->Order();
  if (shown.label->GetBox().GetCanvas()->Order() < order) return false;
  for (Node* node = shown.label->GetNode().Parent(); node; node = node->Parent()) {
    auto* plate = node->GetComponent<engine::Image>();
    // Only a plate of at least 0.8 opacity hides anything, and one that holds both texts does not
    // hide either from the other.
    if (!plate || !plate->IsEnabled() || plate->color.a < 0.8f || hidden.label->GetNode().IsBelow(*node))
      continue;
    const Rect area = plate->GetBox().ScreenRect();
    if (area.width * area.height >= least * screen.x * screen.y && IsInside(hidden.area, area)) return true;
  }
  return false;
}

void FindTextsOnTexts(const std::vector<Writing>& texts, std::vector<std::string>& faults) {
  const float slack = Pixels(0.3f);
  for (size_t i = 0; i < texts.size(); ++i) {
    // Starts after i, so each pair is looked at once and no text is compared with itself.
    for (size_t j = i + 1; j < texts.size(); ++j) {
      const Writing &one = texts[i], &other = texts[j];
      // The width shared by both, negative when they stand apart. Both it and the height must
      // exceed 0.3 mm of the phone, about 4.3 pixels at 1920 x 1080.
      const float width = std::min(one.area.Right(), other.area.Right()) - std::max(one.area.x, other.area.x);
      const float height = std::min(one.area.Top(), other.area.Top()) - std::max(one.area.y, other.area.y);
      if (width <= slack || height <= slack) continue;
      if (IsBehindWindowOf(one, other) || IsBehindWindowOf(other, one)) continue;
      faults.push_back(fmt::format("{} \"{}\" lies on {} \"{}\"", PathOf(one.label->GetNode()),
                                   one.label->Text(), PathOf(other.label->GetNode()), other.label->Text()));
    }
  }
}

}  // namespace

std::vector<std::string> AuditScreen() {
  using scene::GameObjects;
  std::vector<std::string> faults;
  auto check = [&](Box& box, const Node& control) {
    if (!IsSeen(box) || IsClosedToFingers(&control) || IsBehindAShade(box)) return;
    if (std::string fault = FaultOfControl(box, control); !fault.empty())
      faults.push_back(PathOf(control) + " " + fault);
  };
  for (auto* control : GameObjects::GetSceneObjects<engine::Selectable>()) {
    auto* plate = control->GetNode().GetComponent<engine::Image>();
    // A slider that takes no touches is a gauge, and a gauge needs no room for a thumb.
    bool onlyShows = dynamic_cast<engine::Slider*>(control) &&
                     !control->GetNode().Require<Box>().blocksTouches && !(plate && plate->blocksTouches);
    if (control->IsActive() && control->IsInteractable() && !onlyShows)
      check(control->GetNode().Require<Box>(), control->GetNode());
  }
  for (auto* stick : GameObjects::GetSceneObjects<engine::Joystick>()) check(*stick->base, stick->GetNode());
  std::vector<Writing> texts;
  for (auto* label : GameObjects::GetSceneObjects<engine::Label>()) {
    auto& box = label->GetNode().Require<Box>();
    if (label->Text().empty() || !IsSeen(box)) continue;
    // A text behind a shade or half faded is kept out of the comparison of pairs, but its fit and
    // size are still checked below.
    if (!IsBehindAShade(box) && !IsHalfFaded(&label->GetNode())) texts.emplace_back(*label);
    auto report = [&](const std::string& fault) {
      faults.push_back(fmt::format("{} \"{}\" {}", PathOf(label->GetNode()), label->Text(), fault));
    };
    if (!IsInside(box.ScreenRect(), TheUi().SafeArea())) report("is cut off");
    if (std::string fault = FaultOfText(*label, box); !fault.empty()) report(fault);
    // From units to pixels to millimetres of the phone: size 20 at scale 1 on 1920 x 1080 gives
    // about 1.39 mm, which is below 1.9 and is reported.
    const float size = label->ShownSize() * engine::Canvas::Scale() / Pixels(1);
    if (size < kLeastText && !IsKeyCap(label->GetNode())) report(fmt::format("is only {:.2f} mm high", size));
  }
  // Only after the loop, since a text may lie on one that comes later in the list.
  FindTextsOnTexts(texts, faults);
  return faults;
}

}  // namespace game::test
