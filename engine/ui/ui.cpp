#include "engine/ui/ui.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/finger_rules.h"
#include "engine/ui/joystick.h"
#include "engine/ui/pictures/painter.h"
#include "engine/ui/pictures/picture_sheet.h"

namespace engine {
namespace {

// Units that a finger may slip before it is a drag: 1.3 mm on a phone, as a thumb rolls when it presses.
constexpr float kDragStart = 20;
// Units beside a button that still mean it: a thumb needs 9 mm of a phone.
constexpr float kThumbSlip = 28;
constexpr double kPatience = 0.1;  // seconds that a finger rests before it presses what yields to slides
constexpr float kRolling = 8.5f;   // mm a second: a thumb that rests is never quite still
constexpr float kSwipe = 5;        // mm: a finger on a window that slides so far presses nothing

// Each handler of the node is told, and kept apart from the others' mistakes.
template <class Call>
void Tell(Node* node, Call call) {
  Ref<Node> alive(node);  // a click may lead to another scene
  for (size_t i = 0; alive && i < node->Components().size(); ++i) {
    Component* component = node->Components()[i].get();
    auto* handler = dynamic_cast<PointerHandler*>(component);
    if (handler && component->IsActive()) Guard(node->name, [&] { call(*handler); });
  }
}

// The nearest node from here upwards with a handler that passes. What lies on a canvas of its own, as buttons over a
// map do, leaves the things below it alone.
template <class Test>
Node* HandlerAbove(Node* node, Test passes) {
  for (; node; node = node->Parent()) {
    for (auto& component : node->Components()) {
      auto* handler = dynamic_cast<const PointerHandler*>(component.get());
      if (handler && component->IsActive() && passes(*handler)) return node;
    }
    if (node->GetComponent<Canvas>()) break;
  }
  return nullptr;
}

Node* PressedAbove(Node* node) {
  return HandlerAbove(node, [](const PointerHandler&) { return true; });
}
Node* DraggedAbove(Node* node) {
  return HandlerAbove(node, [](const PointerHandler& handler) { return handler.DragWays() != Vec2(); });
}
// Whom a finger that has slipped so far drags: a list that only goes up and down leaves a press alone that slips
// sideways.
Node* DraggedAbove(Node* node, Vec2 slip, float least) {
  return HandlerAbove(node, [&](const PointerHandler& handler) {
    return handler.DragWays() != Vec2() && (slip * handler.DragWays()).Length() >= least;
  });
}

// What is only dragged: lists, maps.
bool IsSurface(const Node& node) {
  return !node.GetComponent<Selectable>() && !node.GetComponent<Joystick>();
}

Joystick* StickAt(Box* box) {
  Node* handler = box ? PressedAbove(&box->GetNode()) : nullptr;
  return handler ? handler->GetComponent<Joystick>() : nullptr;
}

bool IsClosedToFingers(const Box& box) {
  for (const Node* node = &box.GetNode(); node; node = node->Parent()) {
    const auto* closed = node->GetComponent<ClosedToFingers>();
    if (closed && closed->IsActive()) return true;
  }
  return false;
}

// Buttons shrink under a finger, which would leave them at their edge without moving.
bool IsBeside(Node& node, Vec2 pixels, float reach) {
  Box* box = node.GetComponent<Box>();
  if (!box) return false;
  Rect area = box->ScreenRect();
  Vec2 nearest(Clamp(pixels.x, area.x, area.Right()), Clamp(pixels.y, area.y, area.Top()));
  return Vec2::Distance(nearest, pixels) <= reach;
}

}  // namespace

Ui::Ui(Renderer& renderer, Input& input)
    : _renderer(renderer), _input(input), _sheet(std::make_unique<PictureSheet>()) {}
Ui::~Ui() = default;

Vec2 Ui::ScreenSize() const { return _renderer.Size(); }
Rect Ui::SafeArea() const {
  Vec2 screen = ScreenSize();
  return {_insets.x, 0, screen.x - _insets.x - _insets.y, screen.y};
}

// --- canvases ----------------------------------------------------------------------------------------------

void Ui::Add(Canvas& canvas) {
  canvas._shown = ++_lastShown;
  _canvases.push_back(&canvas);
  _orderStale = true;
  _strays.OnShown(canvas);
}
void Ui::Remove(Canvas& canvas) {
  std::erase(_canvases, &canvas);
  _strays.OnGone(canvas);
}

const std::vector<Canvas*>& Ui::Canvases() {
  // Those of the world lie below the screen's, the farthest first.
  const Camera* camera = Camera::Main();
  auto distance = [&](const Canvas& canvas) {
    return canvas.IsInWorld() && camera
               ? Vec3::Distance(canvas.GetNode().Position(), camera->GetNode().Position())
               : 0;
  };
  bool hasWorld =
      std::any_of(_canvases.begin(), _canvases.end(), [](Canvas* canvas) { return canvas->IsInWorld(); });
  if (!_orderStale && !hasWorld) return _canvases;
  _orderStale = false;
  std::stable_sort(_canvases.begin(), _canvases.end(), [&](const Canvas* a, const Canvas* b) {
    if (a->IsInWorld() != b->IsInWorld()) return a->IsInWorld();
    if (a->IsInWorld()) return distance(*a) > distance(*b);
    return a->Order() != b->Order() ? a->Order() < b->Order() : a->_shown < b->_shown;
  });
  return _canvases;
}

void Ui::ForceLayout() {
  for (size_t i = 0; i < _canvases.size(); ++i) _canvases[i]->ForceLayout();
}

void Ui::Layout(bool draws) {
  ForceLayout();
  if (!draws || !_renderer.IsDrawing()) return;
  _sheet->BeginFrame();
  Painter painter(_renderer.Canvas(), *_sheet);
  for (Canvas* canvas : Canvases()) {
    if (_renderer.isCovered && canvas->Order() < _renderer.coverOrder) continue;
    Guard(canvas->GetNode().name, [&] { canvas->Paint(painter); });
  }
}

// --- looking for things ------------------------------------------------------------------------------------

Box* Ui::BoxAt(Vec2 pixels) {
  ForceLayout();
  auto& canvases = Canvases();
  for (size_t i = canvases.size(); i-- > 0;) {
    if (Box* box = canvases[i]->Touched(pixels)) return box;
  }
  return nullptr;
}

bool Ui::IsOver(int finger) {
  const Touch* touch = _input.FindTouch(finger);
  return touch && !touch->isLook && (TargetOf(*touch).box || _strays.Has(*touch));
}

Ui::Target Ui::TargetOf(const Touch& touch) {
  Box* box = touch.isMouse ? BoxAt(touch.position) : BoxForThumb(touch.position);
  return {box, box ? PressedAbove(&box->GetNode()) : nullptr};
}

// What lies under the thumb; where that takes no presses, the nearest button in its reach. From a window or a list it
// reaches no button that lies behind or beside it.
Box* Ui::BoxForThumb(Vec2 pixels) {
  Box* box = BoxAt(pixels);
  if (box && IsClosedToFingers(*box)) return nullptr;
  Node* under = box ? PressedAbove(&box->GetNode()) : nullptr;
  // A stick gets back what slides off a button that lies on it.
  const bool isOnStick = StickAt(box);
  if (under && !IsSurface(*under) && !isOnStick) return box;
  constexpr int kWays = 8, kSteps = 3;
  for (int i = 0; i < kWays * kSteps; ++i) {
    const float reach = Canvas::Scale() * kThumbSlip * float(i / kWays + 1) / kSteps;
    const float angle = float(i % kWays) * 2 * kPi / kWays;
    Box* beside = BoxAt(pixels + Vec2(std::cos(angle), std::sin(angle)) * reach);
    Node* handler = beside ? PressedAbove(&beside->GetNode()) : nullptr;
    if (!handler || !handler->GetComponent<Selectable>() || IsClosedToFingers(*beside)) continue;
    if (!box || isOnStick || beside->GetCanvas()->Order() > box->GetCanvas()->Order()) return beside;
    if (under ? handler->IsBelow(*under) : beside->GetCanvas() == box->GetCanvas()) return beside;
  }
  return box;
}

Node* Ui::PressedBy(Vec2 thumb) {
  const Touch touch{.position = thumb, .start = thumb};
  return _strays.Has(touch) ? nullptr : TargetOf(touch).pressed;
}

bool Ui::IsPressed(const Node& node) const {
  return std::ranges::any_of(_presses, [&](const Press& press) {
    return press.pressed.Get() == &node && press.over && !press.dragged;
  });
}

Node* Ui::FindElement(std::string_view name) const {
  size_t slash = name.find('/');
  std::string_view first = name.substr(0, slash);
  Node* found = nullptr;
  // The topmost canvas first: what a player sees is what is meant.
  for (size_t i = _canvases.size(); i-- > 0 && !found;) {
    _canvases[i]->GetNode().Visit([&](const Node& node) {
      if (found || !node.IsActive()) return false;
      if (node.name != first) return true;
      Node* here = const_cast<Node*>(&node);
      for (size_t at = slash; here && at != std::string_view::npos;) {
        size_t next = name.find('/', at + 1);
        here = here->FindBelow(name.substr(at + 1, next == std::string_view::npos ? next : next - at - 1));
        at = next;
      }
      if (here && here->IsActive()) found = here;
      return !found;
    });
  }
  return found;
}

Vec2 Ui::TapPoint(std::string_view name) {
  Node* node = FindElement(name);
  Box* box = node ? node->GetComponent<Box>() : nullptr;
  std::string quoted = "\"" + std::string(name) + "\"";
  if (!box) throw InvalidOperation("There is no element " + quoted + " on the screen.");
  Rect area = box->LocalRect();
  Vec2 point = box->ToScreen(area.Center()), screen = ScreenSize();
  if (!Rect{0, 0, screen.x, screen.y}.Contains(point))
    throw InvalidOperation("The element " + quoted + " is off the screen.");
  Box* top = BoxAt(point);
  bool reaches = top && (top->GetNode().IsBelow(*node) || node->IsBelow(top->GetNode()));
  if (!reaches) {
    throw InvalidOperation("The element " + quoted +
                           (top ? " is covered by \"" + top->GetNode().name + "\"." : " takes no touches."));
  }
  return point;
}

// --- fingers -----------------------------------------------------------------------------------------------

void Ui::HandleInput() {
  Hover();  // before the fingers: one that presses the very button is not to be let go by the mouse that leaves it
  for (const Touch& touch : _input.Touches()) {
    if (touch.isLook) continue;
    auto press =
        std::find_if(_presses.begin(), _presses.end(), [&](Press& p) { return p.pointer.id == touch.id; });
    if (press == _presses.end()) {
      const bool isStray = _strays.Has(touch);
      if (isStray) _strays.OnStray(touch);
      if (touch.IsOver()) continue;
      if (!isStray && !IsTooLate(touch)) {
        Begin(touch);
      } else if (!touch.isMouse && HasSlid(touch)) {
        LookRound(touch);
      }
      continue;
    }
    Press now = *press;
    if (touch.delta != Vec2()) Move(now, touch);
    const bool hasRested = TheClock().RealTime() - now.began >= kPatience;
    if (now.isWaiting && (hasRested || touch.phase == TouchPhase::Ended)) PressDown(now);
    if (touch.IsOver()) {
      _presses.erase(press);
      End(now, touch);
    } else {
      *press = now;
    }
  }
}

// It came down on something else: a button that is clicked was not meant.
bool Ui::IsTooLate(const Touch& touch) {
  if (touch.isMouse || touch.phase == TouchPhase::Began) return false;
  const Node* pressed = TargetOf(touch).pressed;
  return pressed && pressed->GetComponent<Button>();
}

// He has not tapped on, but swipes from there.
void Ui::LookRound(const Touch& stray) {
  const auto [box, under] = TargetOf({.position = stray.start});
  if (box && (!under || !under->GetComponent<Selectable>() || BoxBelow(*under, stray.start))) return;
  Press press;
  press.pointer = {stray.id, stray.position, {}, stray.position, false};
  press.slidInFrame = TheClock().FrameCount();
  _presses.push_back(press);
}

void Ui::Begin(const Touch& touch) {
  Press press;
  press.pointer = {touch.id, touch.position, {}, touch.position, touch.isMouse};
  if (const auto [box, pressed] = TargetOf(touch); box) {
    press.hit = &box->GetNode();
    press.pressed = press.over = pressed;
  } else if (touch.phase != TouchPhase::Began) {
    press.slidInFrame = TheClock().FrameCount();  // it was astray, and is the game's now
  }
  _selected = press.pressed;
  press.began = TheClock().RealTime();
  if (!touch.isMouse && press.pressed && press.pressed->GetComponent<Selectable>()) {
    Box* under = BoxAt(touch.position);
    const bool isBeside = !under || StickAt(under);  // the game or the stick may be meant
    press.isWaiting = isBeside || press.pressed->GetComponent<YieldsToSlides>();
  }
  _presses.push_back(press);
  if (!press.isWaiting) PressDown(press);
}

void Ui::PressDown(Press& press) {
  press.isWaiting = false;
  Tell(press.pressed.Get(), [&](PointerHandler& handler) { handler.OnPointerDown(press.pointer); });
}

bool Ui::HasSlidOff(int finger) const {
  return std::ranges::any_of(_presses, [&](const Press& press) {
    return press.pointer.id == finger && press.slidInFrame == TheClock().FrameCount();
  });
}

// What a finger would meet there without the button.
Box* Ui::BoxBelow(Node& button, Vec2 pixels) {
  Box& box = button.Require<Box>();
  auto filter = std::exchange(box.touchFilter, [](Vec2) { return false; });
  Box* below = BoxAt(pixels);
  box.touchFilter = std::move(filter);
  return below && IsClosedToFingers(*below) ? nullptr : below;
}

void Ui::LetGo(Press& press) {
  const Ref<Node> button = std::exchange(press.pressed, {});
  press.over.Clear();
  if (!std::exchange(press.isWaiting, false))
    Tell(button.Get(), [&](PointerHandler& handler) { handler.OnPointerUp(press.pointer); });
}

void Ui::SlideOff(Press& press) {
  const Ref<Node> button = press.pressed;
  const bool isClicked = button->GetComponent<Button>();
  if (!isClicked && !press.isWaiting && !button->GetComponent<YieldsToSlides>()) return;
  Box* below = BoxBelow(*button, press.pointer.start);
  Joystick* stick = StickAt(below);
  if (below && !stick && !NeedsRest(*button)) {  // it lies on a window, or in the reach of a thumb beside it
    const float way = Vec2::Distance(press.pointer.position, press.pointer.start);
    if (isClicked && way >= kSwipe * Millimetre()) LetGo(press);
    return;
  }
  const bool isTaken = stick && stick->IsHeld();  // by another thumb: this one looks round, or presses
  if (isTaken && !isClicked) {
    if (press.isWaiting) PressDown(press);
    return;
  }
  // Whoever holds it already may look round with the same thumb.
  if (isClicked || press.isWaiting) {
    press.hit.Clear();
    LetGo(press);
  } else if (stick) {
    return;
  }
  if (!stick || isTaken) {
    press.slidInFrame = TheClock().FrameCount();
    return;
  }
  Node* under = &stick->GetNode();
  press.hit = press.pressed = press.over = press.dragged = under;
  Pointer start = press.pointer;
  start.position = start.start;
  Tell(under, [&](PointerHandler& handler) { handler.OnPointerDown(start); });
  Tell(under, [&](PointerHandler& handler) { handler.OnDrag(press.pointer); });
}

void Ui::Move(Press& press, const Touch& touch) {
  press.pointer.position = touch.position;
  press.pointer.delta = touch.delta;
  if (press.dragged) {
    Tell(press.dragged.Get(), [&](PointerHandler& handler) { handler.OnDrag(press.pointer); });
  } else if (press.hit && !press.isWaiting) {
    // Sticks and sliders follow at once: nothing else could be meant.
    Node* dragged = DraggedAbove(press.hit.Get());
    bool atOnce = dragged && press.pressed == dragged;
    if (!atOnce)
      dragged = DraggedAbove(press.hit.Get(), press.pointer.position - press.pointer.start,
                             Canvas::Scale() * kDragStart);
    if (dragged) {
      press.dragged = dragged;
      if (press.pressed && !atOnce) {
        Ref<Node> let = press.pressed;
        press.pressed.Clear();
        Tell(let.Get(), [&](PointerHandler& handler) { handler.OnPointerUp(press.pointer); });
      }
      Tell(dragged, [&](PointerHandler& handler) { handler.OnDragBegin(press.pointer); });
      Tell(dragged, [&](PointerHandler& handler) { handler.OnDrag(press.pointer); });
    }
  }
  const bool rests = touch.delta.Length() <= Millimetre() * kRolling * TheClock().UnscaledDeltaTime();
  if (press.isWaiting && !rests) press.began = TheClock().RealTime();
  const bool slides =
      press.pressed && !touch.isMouse && !press.dragged && HasSlid(touch, NeedsRest(*press.pressed));
  if (slides && press.slidInFrame < 0) SlideOff(press);
  if (!press.pressed) return;
  const float reach = Canvas::Scale() * (kDragStart / 2 + (touch.isMouse ? 0 : kThumbSlip));
  Box* box = BoxAt(touch.position);
  bool isOver = (box && PressedAbove(&box->GetNode()) == press.pressed.Get()) ||
                IsBeside(*press.pressed, touch.position, reach);
  if (isOver == bool(press.over)) return;
  press.over = isOver ? press.pressed : Ref<Node>();
  Tell(press.pressed.Get(), [&](PointerHandler& handler) {
    isOver ? handler.OnPointerEnter(press.pointer) : handler.OnPointerExit(press.pointer);
  });
}

void Ui::End(Press& press, const Touch& touch) {
  press.pointer.position = touch.position;
  bool clicks = touch.phase == TouchPhase::Ended && press.pressed && press.over && !press.dragged;
  Ref<Node> pressed = press.pressed;
  Tell(press.dragged.Get(), [&](PointerHandler& handler) { handler.OnDragEnd(press.pointer); });
  Tell(pressed.Get(), [&](PointerHandler& handler) { handler.OnPointerUp(press.pointer); });
  // What has gone under his finger has answered as soon as that came down.
  const bool hasGone = pressed && !pressed->IsActive() && touch.phase == TouchPhase::Ended && !press.dragged;
  if (clicks || hasGone) _strays.OnTapped(touch, *pressed);
  if (!clicks) return;
  Tell(pressed.Get(), [&](PointerHandler& handler) { handler.OnPointerClick(press.pointer); });
}

// The mouse without a button. It is over nothing once he has touched the screen, or looks around with it.
void Ui::Hover() {
  const bool rests = _input.HasMouse() && !_input.IsMouseCaptured() && !_input.IsDown(Key::MouseLeft);
  Pointer pointer;
  pointer.position = _input.MousePosition();
  pointer.isMouse = true;
  Box* box = rests ? BoxAt(pointer.position) : nullptr;
  Node* over = box ? PressedAbove(&box->GetNode()) : nullptr;
  if (_input.Wheel() != 0 && box) {
    Tell(DraggedAbove(&box->GetNode()), [&](PointerHandler& handler) { handler.OnWheel(_input.Wheel()); });
  }
  if (_hovered == over && bool(_hovered) == bool(over)) return;
  Ref<Node> before = _hovered;
  _hovered = over;
  Tell(before.Get(), [&](PointerHandler& handler) { handler.OnPointerExit(pointer); });
  Tell(over, [&](PointerHandler& handler) { handler.OnPointerEnter(pointer); });
}

}  // namespace engine
