#include "game/state/counters/counter_widget.h"

#include <string>

#include "engine/scene/node.h"
#include "engine/ui/text/label.h"

namespace state {

void CounterWidget::UpdateCounter(int count) {
  if (counterText) counterText->SetText(std::to_string(count));
  GetNode().SetActive(count > 0);
}

}  // namespace state
