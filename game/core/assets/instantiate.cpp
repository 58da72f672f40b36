#include "game/core/assets/instantiate.h"

#include "engine/base/errors.h"

namespace core {

engine::Node& Instantiate(const engine::Template& source, const engine::Placement& placement) {
  return engine::Node::Build(source.Key(), placement.parent, [&](engine::Node& node) {
    if (placement.parent && !placement.inWorldSpace) {
      node.SetLocalPose(placement.pose.position, placement.pose.rotation);
    } else {
      node.SetPose(placement.pose.position, placement.pose.rotation);
    }
    source.build(node);
  });
}

void ThrowNoComponent(const std::type_info& type, const std::string& source) {
  throw engine::NullReference("Can't get component of type " + engine::TypeNameOf(type) + " from " + source);
}

}  // namespace core
