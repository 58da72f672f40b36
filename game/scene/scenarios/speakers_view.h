#pragma once
// While somebody speaks before a camera: people who come between the two fade away until they have passed.

#include <vector>

#include "engine/base/object.h"
#include "engine/scene/component.h"

namespace scene {

class SpeakersView : public engine::Component {
 public:
  using Heads = std::vector<engine::Ref<engine::Node>>;

  explicit SpeakersView(engine::Node& camera) : _camera(camera) {}
  void Show(Heads heads) { _heads = std::move(heads); }  // none: everybody comes back

  void OnLateUpdate() override;
  void OnDisabled() override;

 private:
  struct Faded {
    engine::Ref<engine::Node> person;
    float opacity;
  };
  bool IsBefore(const engine::Node& person) const;
  bool Hides(const engine::Node& person, const engine::Node& head) const;

  engine::Ref<engine::Node> _camera;
  Heads _heads;
  std::vector<Faded> _faded;
};

}  // namespace scene
