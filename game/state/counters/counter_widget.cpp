/*
 * Builds the number plate and shows a count on it. Look stores the label in the component, and
 * UpdateCounter later writes to it.
 */
#include "game/state/counters/counter_widget.h"

#include <string>

#include "engine/scene/node.h"
#include "engine/ui/text/label.h"
#include "game/core/screens/pieces.h"
#include "game/core/text/numbers.h"

namespace state {

engine::make::Element CounterWidget::Look() {
  return core::pieces::Plate("Counter", "counter")
      .MinSize(40, 40)
      .Pad({8, 0})
      .Along(engine::LayoutGroup::Align::Center)
      .With(engine::make::Text("", "message").Align(engine::Place::Center))
      .Do([](engine::Node& node) {
        node.AddComponent<CounterWidget>().counterText = node.GetFirstBelow<engine::Label>(true);
      });
}

void CounterWidget::UpdateCounter(int count) {
  if (counterText) counterText->SetText(core::Number(count));
  // The plate is switched off at 0 or below; the next positive count switches it on again.
  GetNode().SetActive(count > 0);
}

}  // namespace state
