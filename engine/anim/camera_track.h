#pragma once
// The track of a timeline that cuts between cameras. Each of its marks names a virtual camera, which is live for as
// long as the mark lasts:
//
//   { "name": "Cameras", "marks": [ { "time": 0, "duration": 2, "name": "Wide" }, { "time": 2, "name": "Close" } ] }
//
// A mark without a duration holds until the next one, or until the director stops. Put the component beside the
// director, which it binds to the track by itself.

#include <string>
#include <unordered_map>

#include "engine/anim/timeline.h"

namespace engine {

class CameraTrack : public Component, public TimelineReceiver {
 public:
  static constexpr const char* kName = "Cameras";

  // The node of a virtual camera; it is switched off until its shot comes.
  void AddCamera(const std::string& name, Node& camera);

  void OnTimelineMark(const TimelineMark& mark, bool begins) override;
  void OnCreated() override;

 private:
  void Cut(Node* to);

  std::unordered_map<std::string, Ref<Node>> _cameras;
  Ref<Node> _live;
  const TimelineMark* _shot = nullptr;
};

}  // namespace engine
