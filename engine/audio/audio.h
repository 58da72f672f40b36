#pragma once
// Sound.

namespace engine {

struct EngineOptions;

class Audio {
 public:
  explicit Audio(const EngineOptions&) {}
  void Update() {}
};

}  // namespace engine
