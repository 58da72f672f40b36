#pragma once

#include <functional>
#include <vector>

#include "engine/scene/component.h"

namespace core {

template <class T>
struct AwakeCallback {
  std::function<void(T)> callback;
  T value{};
};

// Puts its neighbours into their first state as soon as they are there.
class AwakeStateInitiator : public engine::Component {
 public:
  std::vector<AwakeCallback<bool>> boolCallbacks;
  std::vector<AwakeCallback<float>> floatCallbacks;

  void OnCreated() override {
    Run(boolCallbacks);
    Run(floatCallbacks);
  }

 private:
  static void Run(const auto& callbacks) {
    for (auto& entry : callbacks) {
      if (entry.callback) entry.callback(entry.value);
    }
  }
};

}  // namespace core
