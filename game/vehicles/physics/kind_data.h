#pragma once
// The record of a kind of vehicle whose own fields are a `Tuning`. In content it may name another record of its kind
// under "like", and list only what differs.

#include "game/vehicles/physics/vehicle_data.h"

namespace vehicles {

template <class Self, class Tuning>
class KindData : public VehicleData, public Tuning {
 public:
  void Fields(engine::Archive& a) override {
    const Self* like = nullptr;
    if (a.IsReading()) a("like", like, engine::MayBeMissing);
    if (like) {
      static_cast<VehicleTraits&>(*this) = *like;
      static_cast<Tuning&>(*this) = *like;
    }
    VehicleData::Fields(a);
    Tuning::Fields(a);
  }
};

}  // namespace vehicles
