#pragma once
// Builds screens in a few lines. An element is a recipe: With puts others into it, Build makes the nodes.
// Looks come from content/ui/look.json by name. Elements are as large as their content asks unless they are
// told otherwise.
//
//   make::Screen("Settings")
//       .With(make::Panel("Window").Width(900).Center().With(
//           make::Title("Settings"),
//           make::Row().With(make::Text("Sensitivity").Grow(), make::Slider("Sensitivity", 1, 20).Keep(_sensitivity)),
//           make::Button("Close", "Close", "danger").OnClick(this, &SettingsScreen::Close)))
//       .Build(GetNode());
//
// Names are for FindElement, tests and tutorials; what nobody looks for needs none.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/joystick.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text/label.h"

namespace engine::make {

class Element {
 public:
  using Step = std::function<void(Node&)>;
  explicit Element(std::string name);

  // --- place and size, in units (the screen is 960 to 1080 high) ---
  Element& Size(float width, float height);
  Element& Width(float width);
  Element& Height(float height);
  Element& MinSize(float width, float height);
  Element& Grow(float share = 1);  // takes the room that is left in a row or column
  // These stand free of their parent's row or column:
  Element& At(Place place, float x = 0, float y = 0);  // by the same place of its own; x and y point inwards
  Element& Center(float x = 0, float y = 0);
  Element& Fill(Padding margins = {});                               // all of the parent
  Element& Edge(Place side, float thickness, Padding margins = {});  // a strip along one side

  // --- what lies in it ---
  template <class... Elements>
  Element& With(const Elements&... children) {
    (Add(children), ...);
    return *this;
  }
  Element& Add(const Element& child);
  Element& Add(const std::vector<Element>& children);
  Element& Pad(Padding padding);
  Element& Gap(float spacing);
  Element& Along(LayoutGroup::Align align);  // where its children gather
  Element& Across(LayoutGroup::Align align);

  // --- how it looks ---
  Element& Named(std::string name);
  Element& Tint(Color color);              // of its picture or text
  Element& Tint(const std::string& name);  // one of the look's colours
  Element& FontSize(float size);
  Element& Align(Place place);           // of text in its box
  Element& OneLine(float smallest = 0);  // shrinks down to this size rather than wrap
  Element& Turn(float degrees);
  Element& Hidden();  // switched off until somebody shows it

  // --- what it does ---
  template <class Owner, class Class>
  Element& OnClick(Owner* owner, void (Class::*method)()) {
    return Do([owner = Ref<Owner>(owner), method](Node& node) {
      if (owner) node.Require<engine::Button>().OnClick.Add(owner.Get(), method);
    });
  }
  Element& OnClick(const Tracked* owner, std::function<void()> action);  // null: as long as the button lives
  // Leaves the finished component (or the Node) in a field of the screen.
  template <class T>
  Element& Keep(Ref<T>& field) {
    return Do([&field](Node& node) {
      if constexpr (std::is_same_v<T, Node>) {
        field = &node;
      } else {
        field = &node.Require<T>();
      }
    });
  }
  template <class T, class... Args>
  Element& Component(Args... args) {  // one of your own
    return Do([args...](Node& node) { node.AddComponent<T>(args...); });
  }
  Element& Do(Step step);  // anything else, once all in it stands

  // Nothing in it comes to life before all of it stands.
  Node& Build(Node& parent) const { return Build(&parent); }
  Node& Build(Node* parent = nullptr) const;
  // On a node that is there already, as a template's builder gets one.
  void BuildOn(Node& node) const { MakeIn(node); }

  // For new kinds of elements: its own components, before its children; and another kind of Box.
  Element& First(Step step);
  Element& MakeBox(std::function<Box&(Node&)> make);

 private:
  struct Recipe;
  void MakeIn(Node& node) const;
  std::shared_ptr<Recipe> _recipe;
};

// --- containers ---
Element Screen(std::string name, int order = 0);  // a canvas of its own
// A canvas in the world.
Element Sheet(std::string name, float width, float height, float metresPerUnit = 0.01f);
Element Layer(std::string name = {});  // an empty box that fills its parent
Element Shade(float alpha = 0.6f);     // darkens and blocks all that lies behind
Element Panel(std::string name, const std::string& style = "panel");  // a column on a rounded panel
Element Column(float gap = 16);
Element Row(float gap = 16);
Element Grid(int columns, float cellWidth, float cellHeight, float gap = 16);
// Needs a size, or room to grow.
Element Scroll(std::string name, const Element& content, bool horizontal = false);
Element Space(float size = 0);  // an empty place; without a size it takes what is left
// --- things to see ---
Element Title(std::string text, const std::string& style = "title");
Element Text(std::string text, const std::string& style = "text");
Element Icon(const std::string& sprite, float size = 48);
Element Picture(std::string name, float width, float height);        // an Image without a sprite yet
Element Bar(std::string name, const std::string& color = "accent");  // a Slider that only shows
// --- things to use ---
Element Button(std::string name, std::string text, const std::string& style = "normal",
               const std::string& icon = {});
Element IconButton(std::string name, const std::string& sprite, const std::string& style = "normal");
Element HoldButton(std::string name, const std::string& sprite, float size = 128);
Element Toggle(std::string name, bool on = false);
Element Slider(std::string name, float min = 0, float max = 1, bool wholeNumbers = false);
Element Input(std::string name, std::string placeholder = {});
Element Joystick(std::string name, float size = 260);  // its own size is where the thumb may land

}  // namespace engine::make
