#pragma once
// Builds screens in a few lines. An element is a recipe: With puts others into it, Build makes the nodes. Looks come
// from content/ui/ by name. Elements are as large as their content asks unless they get a size, a place or Grow.
//
//   make::Panel("Settings").Width(900).Center().With(
//       make::Title("Settings"),
//       make::Row(16).With(make::Text("Sensitivity").Grow(), make::Slider("Sensitivity", 1, 20).Keep(_sensitivity)),
//       make::Button("Close", "Close", "danger").OnClick(this, &SettingsScreen::Close))
//       .Build(screen);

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
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll.h"

namespace engine::make {

class Element {
 public:
  using Step = std::function<void(Node&)>;
  explicit Element(std::string name);

  // --- place and size ---
  Element& Size(float width, float height);
  Element& Width(float width);
  Element& Height(float height);
  Element& MinSize(float width, float height);
  Element& At(Place place, float x = 0, float y = 0);  // by the same place of its own; x and y point inwards
  Element& Center() { return At(Place::Center); }
  Element& Fill(Padding margins = {});                 // all of the parent
  Element& FillWidth(Place place, float height, float margin = 0, float offset = 0);  // a bar along an edge
  Element& Grow(float share = 1);                      // takes the room that is left in a row or column
  Element& Free();                                     // keeps its own place in a row or column
  Element& Turned(float degrees);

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
  Element& Along(LayoutGroup::Align align);
  Element& Across(LayoutGroup::Align align);

  // --- how it looks ---
  Element& Named(std::string name);
  Element& Tint(engine::Color color);   // of its picture or text
  Element& Tint(const std::string& name);
  Element& FontSize(float size);
  Element& Align(Place place);          // of text in its box
  Element& Hidden();                    // switched off until somebody shows it
  Element& LetsThrough();               // keeps no touches

  // --- what it does ---
  template <class Owner, class Class>
  Element& OnClick(Owner* owner, void (Class::*method)()) {
    return Do([owner = Ref<Owner>(owner), method](Node& node) {
      if (owner) node.Require<engine::Button>().OnClick.Add(owner.Get(), method);
    });
  }
  Element& OnClick(const Tracked* owner, std::function<void()> action);
  // Leaves the finished component (or the Node, or the Box) in a field of the screen.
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
  // A component of its own.
  template <class T, class... Args>
  Element& Component(Args... args) {
    return Do([args...](Node& node) { node.AddComponent<T>(args...); });
  }
  Element& Do(Step step);  // anything else, once its children stand

  // Nothing in it comes to life before all of it stands.
  Node& Build(Node& parent) const { return Build(&parent); }
  Node& Build(Node* parent = nullptr) const;

 private:
  friend struct Maker;
  struct Recipe;
  std::shared_ptr<Recipe> _recipe;
};

// --- containers ---
Element Screen(std::string name, int order = 0);  // a canvas of its own, inside the safe area
Element Sheet(std::string name, float width, float height, float metresPerUnit = 0.01f);  // a canvas in the world
Element Layer(std::string name);                  // an empty box that fills its parent
Element Panel(std::string name, const std::string& style = "panel");  // a column on a rounded panel
Element Column(float gap = 16);
Element Row(float gap = 16);
Element Grid(int columns, float cellWidth, float cellHeight, float gap = 16);
Element Scroll(std::string name, const Element& content);             // shows a part of a longer column
Element Space(float size = 0);                    // an empty place; without a size it takes what is left
// --- things to see ---
Element Title(std::string text);
Element Text(std::string text, const std::string& style = "text");
Element Icon(const std::string& sprite, float size = 48);
Element Picture(std::string name);                // an Image without a sprite yet
Element Bar(std::string name, const std::string& color = "accent");   // a Slider without a handle
// --- things to use ---
Element Button(std::string name, std::string text, const std::string& style = "normal");
Element IconButton(std::string name, const std::string& sprite, const std::string& style = "normal");
Element HoldButton(std::string name, const std::string& sprite, float size = 128);
Element Toggle(std::string name, bool on = false);
Element Slider(std::string name, float min = 0, float max = 1, bool wholeNumbers = false);
Element Input(std::string name, std::string placeholder = {});
Element Joystick(std::string name, float size = 280);

}  // namespace engine::make
