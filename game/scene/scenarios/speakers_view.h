#pragma once
// While somebody speaks before a camera: people who come between the two fade away until they have passed, and a car
// that stops there turns see-through.

#include <utility>
#include <vector>

#include "engine/base/object.h"
#include "engine/scene/component.h"
#include "game/scene/effects/fading.h"

namespace scene {

class SpeakersView : public engine::Component {
 public:
  using Heads = std::vector<engine::Ref<engine::Node>>;

  explicit SpeakersView(engine::Node& camera) : _camera(camera) {}
  // None: everybody comes back. Within `room` metres of the heads nobody else is seen, wherever he stands.
  void Show(Heads heads, float room = 0) { _heads = std::move(heads), _room = room; }

  void OnLateUpdate() override;
  void OnDisabled() override;

 private:
  bool IsInTheWay(const engine::Node& person) const;
  bool Hides(const engine::Node& person, const engine::Node& head) const;
  std::vector<engine::Node*> FindVehiclesBefore() const;

  engine::Ref<engine::Node> _camera;
  Heads _heads;
  float _room = 0;
  Fading _fading;
};

}  // namespace scene
