#pragma once
// Beside the camera that shows whoever speaks: people who come between the two fade away until they have passed, and
// posts turn see-through.

#include <vector>

#include "engine/base/object.h"
#include "engine/scene/component.h"

namespace engine {
class VirtualCamera;
}

namespace scene {

class SpeakersView : public engine::Component {
 public:
  explicit SpeakersView(engine::VirtualCamera& lens) : _lens(lens) {}
  void Show(engine::Node* head) { _head = head; }  // none: everybody comes back

  void OnLateUpdate() override;
  void OnDisabled() override;

 private:
  struct Faded {
    engine::Ref<engine::Node> person;
    float opacity;
  };
  bool IsBefore(const engine::Node& person) const;

  engine::Ref<engine::VirtualCamera> _lens;
  engine::Ref<engine::Node> _head;
  std::vector<Faded> _faded;
};

}  // namespace scene
