#pragma once
// The radio in the cars.

namespace vehicles {

struct VehicleMusicPlayerStorage {
  bool isOn = true;

  template <class A>
  void Fields(A& a) {
    a("isOn", isOn);
  }
};

}  // namespace vehicles
