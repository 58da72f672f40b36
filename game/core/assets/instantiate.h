#pragma once
// Objects made at once from a template that is in memory.

#include <string>
#include <typeinfo>

#include "engine/content/content.h"
#include "engine/scene/node.h"

namespace core {

engine::Node& Instantiate(const engine::Template& source, const engine::Placement& placement = {});

[[noreturn]] void ThrowNoComponent(const std::type_info& type, const std::string& source);

// The component that a feature wants of an object; an error when it was made from the wrong template.
template <class T>
T& ComponentOf(engine::Node& node, const std::string& source) {
  T* component = node.GetComponent<T>();
  if (!component) ThrowNoComponent(typeid(T), source);
  return *component;
}

template <class T>
T& Instantiate(const engine::Template& source, const engine::Placement& placement = {}) {
  return ComponentOf<T>(Instantiate(source, placement), source.Key());
}

}  // namespace core
