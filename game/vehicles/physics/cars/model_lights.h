#pragma once

#include "engine/scene/node.h"
#include "game/vehicles/model/vehicle_model.h"
#include "game/vehicles/physics/dynamics/lights/light_controller.h"

namespace vehicles {

// Ties a car's lamps to its model: the night's switch goes one way, braking and broken glass come back as glows.
class ModelLights : public engine::Component {
 public:
  ModelLights(VehicleModel& model, LightController& controller) : _model(model), _controller(controller) {}

  void OnCreated() override {
    for (size_t i = 0; i < _model.Shape().lamps.size(); ++i) {
      _lamps.push_back(_model.Lens(i) ? _model.Lens(i)->GetComponent<VehicleLight>() : nullptr);
    }
  }
  void OnUpdate() override {
    _controller.headlightsOn = _controller.highBeams = _model.AreLampsOn();
    _model.SetBrakes(_controller.brakelightsOn);
    for (size_t i = 0; i < _lamps.size(); ++i) {
      if (_lamps[i]) _model.SetLampBroken(i, _lamps[i]->shattered);
    }
  }
  int UpdateOrder() const override { return kStepAssists; }  // before the lamps

 private:
  VehicleModel& _model;
  LightController& _controller;
  std::vector<const VehicleLight*> _lamps;  // as the shape's
};

}  // namespace vehicles
