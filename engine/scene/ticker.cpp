/*
 * Calls the components' methods for each phase of a frame. Add only queues a component; Run first
 * sends the pending starts, then drops cleared entries, merges and sorts the newcomers, and calls
 * the list. A component added during a phase's calls therefore waits for the next run of that
 * phase, while one removed is skipped at once.
 */
#include "engine/scene/ticker.h"

#include <algorithm>

#include "engine/base/errors.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace engine {
namespace {
constexpr unsigned kUseOf[] = {1, 2, 4, 8};  // Component::Use of each phase
}

void Ticker::Add(Component& component) {
  for (int phase = 0; phase < kPhases; ++phase) {
    if (component._uses & kUseOf[phase]) _joining[phase].push_back(&component);
  }
  // _started is never reset here, so enabling it again brings no second start.
  if (!component._started && (component._uses & Component::kStarted)) _starting.push_back(&component);
}

void Ticker::Remove(Component& component) {
  for (int phase = 0; phase < kPhases; ++phase) {
    if (!(component._uses & kUseOf[phase])) continue;
    std::erase(_joining[phase], &component);
    for (Entry& entry : _lists[phase]) {
      // Cleared, not erased, as Run may be going through this list by index.
      if (entry.component == &component) entry.component = nullptr;
    }
  }
  std::replace(_starting.begin(), _starting.end(), &component, static_cast<Component*>(nullptr));
}

void Ticker::RunStarts() {
  for (size_t i = 0; i < _starting.size(); ++i) {  // a start may bring up others
    Component* component = _starting[i];
    if (!component) continue;
    // Set before the call, so that going off and on inside OnStarted does not queue it again.
    component->_started = true;
    Guard(component->GetNode().name, [&] { component->OnStarted(); });
  }
  _starting.clear();
}

void Ticker::Run(Phase phase) {
  RunStarts();  // nobody is called before it has started
  auto& list = _lists[phase];
  std::erase_if(list, [](const Entry& entry) { return !entry.component; });
  if (!_joining[phase].empty()) {
    // The order is read once, on joining.
    for (Component* component : _joining[phase]) list.push_back({component, component->UpdateOrder()});
    _joining[phase].clear();
    // Stable, so components of equal order keep the order in which they joined.
    std::stable_sort(list.begin(), list.end(),
                     [](const Entry& a, const Entry& b) { return a.order < b.order; });
  }
  for (size_t i = 0; i < list.size(); ++i) {
    Component* component = list[i].component;
    if (!component) continue;
    Guard(component->GetNode().name, [&] {
      if (phase == kUpdate) {
        component->OnUpdate();
      } else if (phase == kFixedUpdate) {
        component->OnFixedUpdate();
      } else if (phase == kAnimation) {
        component->OnAnimate();
      } else {
        component->OnLateUpdate();
      }
    });
  }
}

}  // namespace engine
