#pragma once
// The ticks that the gameplay scene's root gives to its plain objects.

namespace scene {

class IUpdatable {  // every frame
 public:
  virtual ~IUpdatable() = default;
  virtual void UpdateFrame() = 0;
};

class ILateUpdatable {  // after all frame updates
 public:
  virtual ~ILateUpdatable() = default;
  virtual void LateUpdateFrame() = 0;
};

class IFixedUpdatable {  // before every physics step
 public:
  virtual ~IFixedUpdatable() = default;
  virtual void FixedUpdateFrame() = 0;
};

}  // namespace scene
