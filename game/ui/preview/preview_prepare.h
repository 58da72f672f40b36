#pragma once
// Makes a model fit for the stage, by the exact type of what it stands for. A type that has no preparer, also one
// derived from a type that has, is left as it is.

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
