/*
 * Puts a count or a dot on a control's corner, and builds it only when there is first something to
 * show. Later calls find it by its name and just show, hide or rewrite it, so the offset counts
 * only at the first build.
 */
#include "game/core/screens/pieces/signs.h"

#include "game/core/screens/pieces.h"
#include "game/core/text/numbers.h"

namespace core::pieces {

namespace make = engine::make;
using engine::Node;
using engine::Place;

void SetCount(Node& control, int count, engine::Vec2 in) {
  Node* sign = control.Find("Count");
  if (!sign && count <= 0) return;
  if (!sign) {
    sign = &Plate("Count", "counter")
                .MinSize(44, 44)
                .Pad({8, 0})
                .Along(engine::LayoutGroup::Align::Center)
                .At(Place::RightTop, in.x, in.y)
                .With(make::Text("", "message").Align(Place::Center))
                .Build(control);
  }
  sign->SetActive(count > 0);
  sign->GetFirstBelow<engine::Label>(true)->SetText(core::Number(count));
}

void SetAlert(Node& control, bool alert, engine::Vec2 in) {
  Node* dot = control.Find("Alert");
  if (!dot && !alert) return;
  if (!dot) {
    dot = &make::Picture("Alert", 30, 30).At(Place::RightTop, in.x, in.y).Tint("danger").Build(control);
    auto& image = dot->Require<engine::Image>();
    // Half of the 30 units makes the picture a circle.
    image.radius = 15;
    image.border = 4;
    image.borderColor = {};
  }
  dot->SetActive(alert);
}

}  // namespace core::pieces
