#pragma once

#include <string>

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/ui/button_presenter.h"

namespace passes {

struct BattlePassScreenEvent;

// Not built yet: there is no seasonal battle pass; the registry never makes one.
class BpProvider {
 public:
  engine::Event<const BattlePassScreenEvent&> OnScreenCreatedEvent, OnScreenDisposedEvent;
  void Initialize() {}
  void AutoShow(const std::string& placement) { (void)placement; }
  ui::ButtonPresenterPtr CreateEntryButtonPresenter(engine::Node& view, bool) {
    view.SetActive(false);
    return nullptr;
  }
  ui::ButtonPresenterPtr CreateQuestEntryButtonPresenter(engine::Node& view) {
    view.SetActive(false);
    return nullptr;
  }
  void Dispose() {}
};

}  // namespace passes
