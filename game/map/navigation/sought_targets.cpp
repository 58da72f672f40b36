#include "game/map/navigation/sought_targets.h"

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace map {

using engine::Node;
using engine::Vec3;

SoughtTargets::SoughtTargets(std::string id, Search search, TargetOptions options)
    : TargetList(std::move(id)), _search(std::move(search)), _options(std::move(options)) {
  SetFilter([this](const Node& node) { return _answer == &node; });
}

SoughtTargets::~SoughtTargets() {
  if (_sign) _sign->Destroy();
}

bool SoughtTargets::IsAnswer(const Place& place) const {
  if (!_answer) return false;
  return place.thing ? _answer == place.thing : _answer == _sign && _sign->Position() == place.position;
}

// The one that he is on his way to stays until another is clearly nearer.
std::optional<SoughtTargets::Place> SoughtTargets::Find(Vec3 from) const {
  constexpr float kClearly = 0.7f;
  std::optional<Place> nearest;
  float least = std::numeric_limits<float>::infinity();
  for (const Place& place : _search()) {
    const float away = Vec3::Distance(from, place.position) * (IsAnswer(place) ? kClearly : 1);
    if (away < least) nearest = place, least = away;
  }
  return nearest;
}

TargetList::Entry SoughtTargets::GetNearest(Vec3 position) {
  const std::optional<Place> found = Find(position);
  const engine::Ref<Node> before = _sign;
  if (!found) {
    _answer.Clear();
  } else if (!IsAnswer(*found)) {
    if (!found->thing) {
      _sign = Node::Create("Sought");
      _sign->SetPosition(found->position);
    }
    _answer = found->thing ? found->thing : _sign.Get();
    AddTarget(_answer.Get(), _options);
  }
  Entry nearest = TargetList::GetNearest(position);  // drops all but the answer
  if (before && before != _answer) before->Destroy();
  return nearest;
}

bool SoughtTargets::IsOutdated(Vec3 position) {
  constexpr float kInterval = 1;  // s
  const float now = engine::TheClock().Time();
  if (now < _nextTime) return false;
  _nextTime = now + kInterval;
  const std::optional<Place> found = Find(position);
  return found ? !IsAnswer(*found) : !GetTransforms().empty();
}

}  // namespace map
