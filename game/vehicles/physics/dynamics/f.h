#pragma once
// Small sums that wheels, engines and assists share.

#include <initializer_list>

#include "engine/scene/node.h"

namespace vehicles {

struct F {
  static float MaxAbsAb(float a, float b) { return std::max(std::fabs(a), std::fabs(b)); }
  static float MaxAbsAbc(float a, float b, float c) { return std::max(MaxAbsAb(a, b), std::fabs(c)); }
  // The one farthest from 0, with its sign; the first of equals.
  static float MaxAbs(std::initializer_list<float> nums) {
    float most = 0;
    for (float number : nums) {
      if (std::fabs(number) > std::fabs(most)) most = number;
    }
    return most;
  }
  static float Sign(float value) { return value >= 0 ? 1.0f : -1.0f; }
  static float SignOrZero(float value) { return value == 0 ? 0 : Sign(value); }
  static bool IsZero(float value) { return std::fabs(value) < 1e-30f; }
  static engine::Vec3 ToLocalDirection(const engine::Node& node, engine::Vec3 direction) {
    return node.Rotation().Inverse() * direction;
  }

  // Of the highest node above this one that has a T.
  template <class T>
  static T* GetTopmostParentComponent(const engine::Node& tr) {
    T* topmost = nullptr;
    for (const engine::Node* node = tr.Parent(); node; node = node->Parent()) {
      if (T* found = node->GetComponent<T>()) topmost = found;
    }
    return topmost;
  }
};

}  // namespace vehicles
