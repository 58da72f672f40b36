#include "game/core/screens/keeps_markers_off.h"

#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/canvas.h"

namespace core {

// Who plays with keys and mouse doesn't see the thumbs' buttons, and who is not wanted no stars.
bool IsSeen(const engine::Node* node) {
  for (; node; node = node->Parent()) {
    const auto* group = node->GetComponent<engine::CanvasGroup>();
    const auto* canvas = node->GetComponent<engine::Canvas>();
    if ((group && group->alpha <= 0) || (canvas && !canvas->IsActive())) return false;
  }
  return true;
}

std::vector<engine::Rect> KeepsMarkersOff::Places() {
  std::vector<engine::Rect> places;
  for (const KeepsMarkersOff* part : _active) {
    if (IsSeen(&part->GetNode())) places.push_back(part->GetNode().Require<engine::Box>().ScreenRect());
  }
  return places;
}

}  // namespace core
