#pragma once
// Short texts that are borrowed from a pool, fly or fade, and go back.

#include "engine/content/content.h"
#include "engine/ui/make.h"

namespace ui {

// Stands on the root of its template, with a label somewhere below.
class PopupText : public engine::Component {
 public:
  // Makes the element the content of a template's node.
  template <class Kind = PopupText>
  static void BuildInto(engine::Node& node, const engine::make::Element& element) {
    element.BuildOn(node);
    node.AddComponent<engine::CanvasGroup>().blocksTouches = false;
    node.AddComponent<Kind>();
  }

  engine::CanvasGroup& GetCanvasGroup() const { return GetNode().Require<engine::CanvasGroup>(); }
  engine::Label& GetLabel() const { return *GetNode().GetFirstBelow<engine::Label>(true); }
  engine::Box& GetRectTransform() const { return GetNode().Require<engine::Box>(); }
};

class QuickMessageText : public PopupText {};

class QuickMessageIcon : public QuickMessageText {
 public:
  engine::Image& Icon() const { return GetNode().FindBelow("Picture")->Require<engine::Image>(); }
};

}  // namespace ui
