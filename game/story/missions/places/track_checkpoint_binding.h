#pragma once
// A gate of a course: two posts, a banner with its title, and a trigger between them. It is passed along its forward.

#include <string>

#include "engine/base/event.h"
#include "engine/scene/node.h"

namespace engine {
class Label;
}
namespace player {
class PlayerTrigger;
}

namespace story {

class TrackCheckpointBinding : public engine::Component {
 public:
  static void Build(engine::Node& node);

  engine::Event<>& OnTriggerEnterEvent() const;
  void SetTitle(const std::string& text);
  void SetWidth(float metres);
  void ShowTitle() { _titleObject->SetActive(true); }
  void HideTitle() { _titleObject->SetActive(false); }

 private:
  engine::Ref<player::PlayerTrigger> _playerTrigger;
  engine::Ref<engine::Label> _title;
  engine::Ref<engine::Node> _sizeableTrigger, _titleObject, _leftPost, _rightPost, _beam;
};

}  // namespace story
