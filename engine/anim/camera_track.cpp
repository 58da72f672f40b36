/*
 * Switches cameras on and off as a timeline's marks begin and end; Cut turns the old shot off
 * before the new one on, and the director's stop cuts to nothing.
 */
#include "engine/anim/camera_track.h"

#include "engine/base/log.h"
#include "engine/scene/node.h"

namespace engine {

void CameraTrack::AddCamera(const std::string& name, Node& camera) {
  _cameras[name] = camera;
  camera.SetActive(false);
}

void CameraTrack::OnCreated() {
  auto& director = GetNode().Require<TimelineDirector>();
  director.Bind(kName, &GetNode());
  director.OnStopped.Add(this, [this](TimelineDirector&) { Cut(nullptr); });
}

void CameraTrack::OnTimelineMark(const TimelineMark& mark, bool begins) {
  if (!begins) {
    // If the next mark has begun already, _shot points at that one, and this late end leaves it
    // live.
    if (_shot == &mark) Cut(nullptr);
    return;
  }
  auto found = _cameras.find(mark.name);
  if (found == _cameras.end()) return log::Error("\"{}\" has no camera \"{}\".", GetNode().name, mark.name);
  _shot = &mark;
  Cut(found->second.Get());
}

void CameraTrack::Cut(Node* to) {
  if (_live && _live != to) _live->SetActive(false);
  _live = to;
  if (to) to->SetActive(true);
}

}  // namespace engine
