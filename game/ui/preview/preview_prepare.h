#pragma once
// Makes a model fit for the stage, by the exact type of what it stands for. Every other type is only put on the layer
// that the stage's camera sees.

#include <typeinfo>

namespace engine {
class Node;
}

namespace ui {

struct PreviewPrepare {
  static constexpr float ZoneScale = 0.1f;
  static void Prepare(const std::type_info& type, engine::Node& model);
};

}  // namespace ui
