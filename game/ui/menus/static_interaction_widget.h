#pragma once
// A card that offers the IStaticInteraction on its own node for as long as that node is switched on.

#include "engine/ui/make.h"

namespace ui {

class StaticInteractionWidget : public engine::Component {
 public:
  // Hidden; add the entry to its node.
  static engine::make::Element Make(std::string name, const std::string& icon);
  void OnEnabled() override;

 private:
  void OnClick();
};

}  // namespace ui
