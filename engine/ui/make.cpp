/*
 * Describes pieces of interface as recipes and builds nodes from them on demand. The chained calls
 * of an Element only record steps; Build makes the node, and MakeIn then runs the box maker, the
 * places, the first steps, the children and the last steps, in that order. The functions further
 * down put the ready-made widgets together from these calls. Their components go in with Do when
 * they need to find children by name, as these exist only by then.
 */
#include "engine/ui/make.h"

#include "engine/ui/style.h"

namespace engine::make {

// What an Element has recorded so far. Nothing in it touches a node until MakeIn runs, and each
// list runs in the order in which it was filled, so a later call wins over an earlier one of the
// same kind.
struct Element::Recipe {
  std::string name;
  std::function<Box&(Node&)> makeBox = [](Node& node) -> Box& { return node.AddComponent<Box>(); };
  std::vector<std::function<void(Box&)>> places;
  std::vector<Step> first, last;
  std::vector<Element> children;
};

Element::Element(std::string name) : _recipe(std::make_shared<Recipe>()) {
  _recipe->name = std::move(name);
  // The first of the places, so that a later Width or Height can turn the fitting off for its
  // side.
  _recipe->places.push_back([](Box& box) { box.fitsWidth = box.fitsHeight = true; });
}

Node& Element::Build(Node* parent) const {
  return Node::Build(_recipe->name, parent, [this](Node& node) { MakeIn(node); });
}

// The order matters: places need the box, children may need what the first steps added to the
// node, and the last steps may look for children.
void Element::MakeIn(Node& node) const {
  Box& box = _recipe->makeBox(node);
  for (auto& place : _recipe->places) place(box);
  for (auto& step : _recipe->first) step(node);
  for (const Element& child : _recipe->children) child.Build(node);
  for (auto& step : _recipe->last) step(node);
}

// For components and settings that must be there before the children are built.
Element& Element::First(Step step) { return _recipe->first.push_back(std::move(step)), *this; }
Element& Element::MakeBox(std::function<Box&(Node&)> make) {
  return _recipe->makeBox = std::move(make), *this;
}
// For what needs the finished children, or should override what the first steps set.
Element& Element::Do(Step step) { return _recipe->last.push_back(std::move(step)), *this; }
Element& Element::Add(const Element& child) { return _recipe->children.push_back(child), *this; }
Element& Element::Add(const std::vector<Element>& children) {
  for (const Element& child : children) Add(child);
  return *this;
}
Element& Element::Named(std::string name) { return _recipe->name = std::move(name), *this; }

// --- place and size ----------------------------------------------------------------------------------------

Element& Element::Width(float width) {
  // The other side is read when the step runs, not when it is recorded, so Width and Height can be
  // called in either order and keep each other's value.
  _recipe->places.push_back([=](Box& box) { box.fitsWidth = false, box.SetSize({width, box.Size().y}); });
  return *this;
}
Element& Element::Height(float height) {
  _recipe->places.push_back([=](Box& box) { box.fitsHeight = false, box.SetSize({box.Size().x, height}); });
  return *this;
}
Element& Element::Size(float width, float height) { return Width(width).Height(height); }
Element& Element::MinSize(float width, float height) {
  _recipe->places.push_back([=](Box& box) { box.minSize = {width, height}; });
  return *this;
}
Element& Element::Grow(float share) {
  // Shares count against those of the neighbours in a row or column: 2 beside 1 takes two thirds
  // of what is left.
  _recipe->places.push_back([=](Box& box) { box.grow = share; });
  return *this;
}
// Distances count inwards from the right and top edges too: at a place of (1, 1), x = 20 and y =
// 10 become the position (-20, -10). The box leaves its parent's LayoutGroup, which would
// otherwise place it.
Element& Element::At(Place place, float x, float y) {
  Vec2 side = PlaceOf(place);
  Vec2 position(side.x == 1 ? -x : x, side.y == 1 ? -y : y);
  _recipe->places.push_back([=](Box& box) { box.ignoresGroup = true, box.SetPlace(place, position); });
  return *this;
}
Element& Element::Center(float x, float y) { return At(Place::Center, x, y); }
Element& Element::Fill(Padding m) {
  _recipe->places.push_back(
      [=](Box& box) { box.ignoresGroup = true, box.Fill(m.left, m.top, m.right, m.bottom); });
  return *this;
}
// A strip of the given thickness along one side, or through the middle for Center. It spans the
// parent in one direction, where the size is what is added to the parent's: margins of 10 on the
// left and 30 on the right give -40.
Element& Element::Edge(Place side, float thickness, Padding m) {
  _recipe->places.push_back([=](Box& box) {
    box.ignoresGroup = true;
    box.Fill(m.left, m.top, m.right, m.bottom);
    Vec2 at = PlaceOf(side);
    bool upright = side == Place::Left || side == Place::Right;  // Center: a strip from left to right
    Vec2 low = upright ? Vec2(at.x, 0) : Vec2(0, at.y), high = upright ? Vec2(at.x, 1) : Vec2(1, at.y);
    box.SetPivot(upright ? Vec2(at.x, 0.5f) : Vec2(0.5f, at.y));
    box.SetAnchors(low, high);
    Vec2 inner = upright ? Vec2(thickness, -m.top - m.bottom) : Vec2(-m.left - m.right, thickness);
    box.SetSize(inner);
    // Unequal margins move the middle of the strip: 10 on the left and 30 on the right shift it by
    // (10 - 30) / 2 = -10. Across the strip, the margin pushes it inwards from its edge.
    box.SetPosition(upright ? Vec2(at.x == 0 ? m.left : -m.right, (m.bottom - m.top) / 2)
                            : Vec2((m.left - m.right) / 2, at.y == 0   ? m.bottom
                                                           : at.y == 1 ? -m.top
                                                                       : 0));
  });
  return *this;
}

namespace {
// Does nothing on a node without a LayoutGroup, so Pad, Gap, Along and Across have no effect on a
// plain Element.
void ChangeGroup(Node& node, const std::function<void(LayoutGroup&)>& change) {
  if (auto* group = node.GetComponent<LayoutGroup>()) change(*group);
}
}  // namespace

Element& Element::Pad(Padding padding) {
  // A first step, so it must be recorded after the one that adds the group. Chained on Column,
  // Row, Grid or Panel it is, since these record theirs before they return.
  return First([=](Node& node) { ChangeGroup(node, [&](LayoutGroup& group) { group.padding = padding; }); });
}
Element& Element::Gap(float spacing) {
  return First([=](Node& node) { ChangeGroup(node, [&](LayoutGroup& group) { group.spacing = spacing; }); });
}
Element& Element::Along(LayoutGroup::Align align) {
  return First([=](Node& node) { ChangeGroup(node, [&](LayoutGroup& group) { group.along = align; }); });
}
Element& Element::Across(LayoutGroup::Align align) {
  return First([=](Node& node) { ChangeGroup(node, [&](LayoutGroup& group) { group.across = align; }); });
}

// --- looks -------------------------------------------------------------------------------------------------

Element& Element::Tint(Color color) {
  // Runs last and so replaces the colour that a Panel or a Part gave its image.
  return Do([=](Node& node) {
    if (auto* graphic = node.GetComponent<Graphic>()) graphic->color = color;
  });
}
// The name is looked up now, not at Build, so the recipe keeps this colour even if the look
// changes later.
Element& Element::Tint(const std::string& name) { return Tint(TheLook().ColorOf(name)); }
Element& Element::FontSize(float size) {
  return Do([=](Node& node) {
    // The label may belong to a child, as in a Button, so this has to wait until the children are
    // built.
    if (auto* label = node.GetFirstBelow<Label>(true)) label->SetFontSize(size);
  });
}
Element& Element::Align(Place place) {
  return Do([=](Node& node) {
    if (auto* label = node.GetFirstBelow<Label>(true)) label->SetAlignment(PlaceOf(place));
  });
}
Element& Element::OneLine(float smallest) {
  return Do([=](Node& node) {
    if (auto* label = node.GetFirstBelow<Label>(true)) label->SetWraps(false), label->SetSmallest(smallest);
  });
}
Element& Element::Turn(float degrees) {
  return Do([=](Node& node) { node.SetLocalRotation(Quat::AngleAxis(degrees, Vec3::Forward())); });
}
Element& Element::Hidden() {
  // Steps recorded after this one still run, on a node that is inactive by then.
  return Do([](Node& node) { node.SetActive(false); });
}
Element& Element::OnClick(const Tracked* owner, std::function<void()> action) {
  // The recipe may outlive the owner, so it keeps a Ref. Without an owner the action is added by
  // itself; if one was given but the Ref no longer yields it, nothing is added.
  return Do([owner = Ref<const Tracked>(owner), action](Node& node) {
    // engine:: is needed because Button alone means the function of this namespace. On an element
    // from Button, the step that adds the component was recorded earlier and has run by now.
    auto& onClick = node.Require<engine::Button>().OnClick;
    if (owner.IsEmpty()) {
      onClick.Add(action);
    } else if (owner) {
      onClick.Add(owner.Get(), action);
    }
  });
}

// --- containers --------------------------------------------------------------------------------------------

namespace {

Element Group(std::string name, LayoutGroup::Kind kind, float gap) {
  // Recorded before the caller can chain anything, so that Pad, Along and the others find the
  // group.
  return Element(std::move(name)).First([=](Node& node) { node.AddComponent<LayoutGroup>(kind, gap); });
}

Image& AddPanel(Node& node, const PanelStyle& style) {
  Image& image = node.AddComponent<Image>();
  image.color = style.color;
  image.radius = style.radius;
  image.border = style.border;
  image.borderColor = style.borderColor;
  image.shadow = style.shadow;
  image.shadowColor = style.shadowColor;
  // After the colour, because the gloss is worked out from the colour the image has at that
  // moment.
  image.SetGloss(style.gloss);
  return image;
}

Label& AddLabel(Node& node, const std::string& text, const TextStyle& style) {
  Label& label = node.AddComponent<Label>();
  label.SetStyle(style);
  label.SetText(text);
  return label;
}

// A plain shape inside a widget; touches belong to the widget.
Element Part(std::string name, Color color, float radius) {
  return Element(std::move(name)).First([=](Node& node) {
    Image& image = node.AddComponent<Image>();
    image.color = color;
    image.radius = radius;
    // Image turns this on in its constructor.
    image.blocksTouches = false;
  });
}

}  // namespace

Element Screen(std::string name, int order) {
  Element screen(std::move(name));
  // The Canvas takes the place of the plain Box, so the places and the rest of the recipe work on
  // the canvas itself.
  screen.MakeBox([order](Node& node) -> Box& {
    auto& canvas = node.AddComponent<Canvas>(order);
    canvas.safeArea = true;
    return canvas;
  });
  return screen.Fill();
}

Element Sheet(std::string name, float width, float height, float metresPerUnit) {
  Element sheet(std::move(name));
  sheet.MakeBox([=](Node& node) -> Box& {
    // Width and height stay in interface units and the scale shrinks them: 400 units at 0.005 come
    // out 2 long in the parent's space.
    node.SetLocalScale(Vec3(1, 1, 1) * metresPerUnit);
    return node.AddComponent<Canvas>(0, true);
  });
  return sheet.Size(width, height);
}

Element Layer(std::string name) { return Element(std::move(name)).Fill(); }
// The margin of -400 moves each side of the shade 400 units outwards, beyond its parent.
Element Shade(float alpha) {
  // Also over the strips that the safe area leaves free.
  return Element("Shade").Fill(-400).First(
      [=](Node& node) { node.AddComponent<Image>().color = TheLook().ColorOf("shade").WithAlpha(alpha); });
}
Element Panel(std::string name, const std::string& style) {
  // The style is looked up at each Build, unlike in Button, which reads it when the recipe is
  // written.
  return Element(std::move(name)).First([=](Node& node) {
    AddPanel(node, TheLook().Panel(style));
    node.AddComponent<LayoutGroup>(LayoutGroup::Kind::Column, 24.0f).padding = 32;
  });
}
Element Column(float gap) { return Group("Column", LayoutGroup::Kind::Column, gap); }
Element Row(float gap) {
  // The group's own default would stretch fitting children to the full height of the row.
  return Group("Row", LayoutGroup::Kind::Row, gap).Across(LayoutGroup::Align::Center);
}
Element Grid(int columns, float cellWidth, float cellHeight, float gap) {
  // Follows the step from Group, so the LayoutGroup is already there. With 0 columns, it fits as
  // many as the width allows.
  return Group("Grid", LayoutGroup::Kind::Grid, gap).First([=](Node& node) {
    auto& group = node.Require<LayoutGroup>();
    group.columns = columns;
    group.cell = {cellWidth, cellHeight};
  });
}

Element Scroll(std::string name, const Element& content, bool horizontal) {
  return Element(std::move(name))
      .First([](Node& node) {
        // There is no Image here to catch touches, so the box itself has to, also between the
        // things in the content.
        node.Require<Box>().blocksTouches = true;
        node.AddComponent<Mask>();
      })
      .With(content)
      .Do([horizontal](Node& node) {
        // The content is the first child, so it must be the first one added. It was built with
        // places of its own, and the lines below override them; this can't happen before the last
        // steps.
        Box& inner = node.Child(0).Require<Box>();
        inner.SetPivot(horizontal ? Vec2(0, 0.5f) : Vec2(0.5f, 1));
        // The content spans the view across the scrolling direction and hangs on the edge where
        // scrolling begins: the top, or the left if horizontal. Along that direction it fits its
        // own content and can grow past the view.
        inner.SetAnchors(horizontal ? Vec2(0, 0) : Vec2(0, 1), horizontal ? Vec2(0, 1) : Vec2(1, 1));
        inner.fitsWidth = horizontal;
        inner.fitsHeight = !horizontal;
        // Across, the anchors already give the full size, so 0 means exactly as wide or as high as
        // the view.
        inner.SetSize({0, 0});
        inner.SetPosition({0, 0});
        auto& scroll = node.AddComponent<ScrollView>();
        scroll.content = &inner;
        scroll.horizontal = horizontal;
        scroll.vertical = !horizontal;
      });
}
Element Space(float size) {
  // A positive size is a fixed square gap. Otherwise the space starts at nothing and grows, which
  // pushes its neighbours in a row or column apart.
  return size > 0 ? Element("Space").Size(size, size) : Element("Space").Size(0, 0).Grow();
}

// --- things to see -----------------------------------------------------------------------------------------

Element Title(std::string text, const std::string& style) {
  return Element("Title").First([=](Node& node) { AddLabel(node, text, TheLook().Text(style)); });
}
Element Text(std::string text, const std::string& style) {
  return Element("Text").First([=](Node& node) { AddLabel(node, text, TheLook().Text(style)); });
}
Element Icon(const std::string& sprite, float size) {
  return Element("Icon").Size(size, size).First([=](Node& node) {
    Image& image = node.AddComponent<Image>();
    image.SetSprite(sprite);
    image.blocksTouches = false;
  });
}
Element Picture(std::string name, float width, float height) {
  return Element(std::move(name)).Size(width, height).First([](Node& node) {
    node.AddComponent<Image>().blocksTouches = false;
  });
}

namespace {
// Filling from the left, the image shows as much of itself as its fill says, while its box keeps
// the full size of the track.
Element FillPart(const std::string& color, float radius) {
  return Part("Fill", TheLook().ColorOf(color), radius).Fill().First([](Node& node) {
    node.Require<Image>().filling = Image::Filling::Right;
  });
}
}  // namespace

Element Bar(std::string name, const std::string& color) {
  return Element(std::move(name))
      .Size(240, 20)
      .First([](Node& node) {
        Image& image = node.AddComponent<Image>();
        image.color = TheLook().ColorOf("track");
        image.radius = 100;
        image.blocksTouches = false;
      })
      .With(FillPart(color, 100))
      .Do([](Node& node) {
        // A Slider without a handle, on a box whose images let touches through. The part is found
        // by its name, and the result isn't checked, so FillPart has to keep the name "Fill".
        node.AddComponent<engine::Slider>().fill = node.Find("Fill")->GetComponent<Image>();
      });
}

// --- things to use -----------------------------------------------------------------------------------------

namespace {

// Joins a widget to its parts, which are found by name among the children; a missing label or icon
// is skipped. It has to run as a last step, and SetStyle comes when the parts are already set.
void Dress(Node& node, Selectable& widget, const ButtonStyle& style) {
  widget.image = node.GetComponent<Image>();
  if (Node* label = node.Find("Label")) widget.label = label->GetComponent<Label>();
  if (Node* icon = node.Find("Icon")) widget.icon = icon->GetComponent<Image>();
  widget.SetStyle(style);
}

// This image keeps blocksTouches on, so the whole back takes touches while icons on it let them
// through.
void AddBack(Node& node, float radius) { node.AddComponent<Image>().radius = radius; }

}  // namespace

Element Button(std::string name, std::string text, const std::string& style, const std::string& icon) {
  const ButtonStyle& look = TheLook().Button(style);
  Element button = Group(std::move(name), LayoutGroup::Kind::Row, 16);
  // The height is fixed and the width fits the content, from 1.6 times the height upwards: a style
  // 100 high asks for at least 160 and gets an icon of 45.
  button.Height(look.height).MinSize(look.height * 1.6f, 0).Pad({36, 0}).Along(LayoutGroup::Align::Center);
  // look is a reference, but the capture copies the style, so the recipe doesn't depend on the
  // look staying as it is.
  button.Across(LayoutGroup::Align::Center).First([look](Node& node) { AddBack(node, look.radius); });
  if (!icon.empty()) button.Add(Icon(icon, look.height * 0.45f));
  // Dress looks for this name; without it the button wouldn't know its label.
  button.Add(Text(std::move(text), look.textStyle).Named("Label").Align(Place::Center).OneLine(14));
  return button.Do([look](Node& node) { Dress(node, node.AddComponent<engine::Button>(), look); });
}

Element IconButton(std::string name, const std::string& sprite, const std::string& style) {
  const ButtonStyle& look = TheLook().Button(style);
  return Element(std::move(name))
      .Size(look.height, look.height)
      .First([look](Node& node) { AddBack(node, look.radius); })
      .With(Icon(sprite, look.height * 0.56f).Center())
      .Do([look](Node& node) { Dress(node, node.AddComponent<engine::Button>(), look); });
}

Element HoldButton(std::string name, const std::string& sprite, float size) {
  const ButtonStyle& look = TheLook().Button("hud");
  return Element(std::move(name))
      .Size(size, size)
      .First([=](Node& node) { AddBack(node, size / 2); })
      .With(Icon(sprite, size * 0.56f).Center())
      .Do([look](Node& node) { Dress(node, node.AddComponent<engine::HoldButton>(), look); });
}

// The box is 96 high and the pill 60, so touches a little above or below the pill count too.
// Inside the margin of 6, the pill leaves 100 by 48 units, in which the knob of 48 has 52 to move.
Element Toggle(std::string name, bool on) {
  return Element(std::move(name))
      .Size(112, 96)
      .First([](Node& node) { node.Require<Box>().blocksTouches = true; })
      .With(Part("Pill", {}, 30)
                .Size(112, 60)
                .Center()
                .With(Element("Inner").Fill(6).With(Part("Knob", {}, 24).Size(48, 48).At(Place::Left))))
      .Do([on](Node& node) {
        auto& toggle = node.AddComponent<engine::Toggle>();
        toggle.image = node.Find("Pill")->GetComponent<Image>();
        // The knob sits two levels below the pill's parent, hence FindBelow rather than Find.
        toggle.knob = node.FindBelow("Knob")->GetComponent<Box>();
        toggle.offColor = TheLook().ColorOf("off");
        toggle.onColor = TheLook().ColorOf("on");
        toggle.SetOn(on, false);
      });
}

Element Slider(std::string name, float min, float max, bool wholeNumbers) {
  Element track = Part("Track", TheLook().ColorOf("track"), 8).With(FillPart("accent", 8));
  // The track is 16 high and 48 narrower than the widget. Its margin of 24 is half a handle, so a
  // handle centred on either end of the track still lies within the widget.
  track.Edge(Place::Center, 16, {24, 0}).With(Part("Handle", {}, 24).Size(48, 48).At(Place::Left));
  return Element(std::move(name))
      .Height(96)
      .MinSize(320, 0)
      .First([](Node& node) { node.Require<Box>().blocksTouches = true; })
      .With(track)
      .Do([=](Node& node) {
        auto& slider = node.AddComponent<engine::Slider>();
        slider.fill = node.FindBelow("Fill")->GetComponent<Image>();
        slider.handle = node.FindBelow("Handle")->GetComponent<Box>();
        // At placed the handle by the left side; from here on its position means its middle.
        slider.handle->SetPivot({0.5f, 0.5f});
        slider.SetRange(min, max, wholeNumbers);
      });
}

Element Input(std::string name, std::string placeholder) {
  const ButtonStyle& look = TheLook().Button("field");
  return Element(std::move(name))
      .Height(look.height)
      .MinSize(320, 0)
      .First([look](Node& node) { AddBack(node, look.radius); })
      .With(Text("", look.textStyle).Named("Label").Fill({28, 0}).Align(Place::Left).OneLine())
      .Do([look, placeholder](Node& node) {
        auto& input = node.AddComponent<TextInput>();
        input.placeholder = placeholder;
        Dress(node, input, look);
      });
}

// The outer box is the area in which the ring may follow the thumb, so the ring has to be its
// direct child. For a size of 200 the area is 320, which leaves the ring 60 on each side.
Element Joystick(std::string name, float size) {
  Color ring = TheLook().ColorOf("hud");
  return Element(std::move(name))
      .Size(size * 1.6f, size * 1.6f)
      .First([](Node& node) { node.Require<Box>().blocksTouches = true; })
      .With(Part("Ring", ring, size / 2)
                .Size(size, size)
                .Center()
                .First([](Node& node) {
                  node.Require<Image>().border = 4;
                  node.Require<Image>().borderColor = Color(1, 1, 1, 0.35f);
                })
                .With(Part("Knob", Color(1, 1, 1, 0.85f), size * 0.21f)
                          .Size(size * 0.42f, size * 0.42f)
                          .Center()))
      .Do([size](Node& node) {
        auto& stick = node.AddComponent<engine::Joystick>();
        stick.base = node.Find("Ring")->GetComponent<Box>();
        stick.knob = node.FindBelow("Knob")->GetComponent<Box>();
        // With a size of 200 the knob goes 72 units and is 84 wide, so at full reach it sticks out
        // of the ring by 72 + 42 - 100 = 14.
        stick.radius = size * 0.36f;
      });
}

}  // namespace engine::make
