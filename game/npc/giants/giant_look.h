#pragma once
// A giant or a boss as a body for a brain (content/beasts/looks.json): one of the recipes of giant_shape.h, at any size.

#include "game/npc/beasts/body_recipe.h"

namespace npc {

class GiantLook : public BodyRecipe {
 public:
  std::string shape;  // of GiantNamed
  float size = 1;     // 1: as high as the recipe says

  MadeBody Make(engine::Node& model) const override;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace npc
