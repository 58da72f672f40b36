/*
 * Evaluates curves of keys and converts them from and to JSON. Evaluate finds the two keys around
 * a time, takes the straight line between them and adds a bend where a key has slopes. It relies
 * on keys that stand in the order of their times, which FromJson enforces and the constructors
 * leave to their callers.
 */
#include "engine/anim/curve.h"

#include <algorithm>

#include "engine/data/json.h"

namespace engine {

Curve::Curve(std::initializer_list<Vec2> points) {
  for (Vec2 point : points) _keys.push_back({point.x, point.y});
}

Curve Curve::Linear(float fromTime, float from, float toTime, float to) {
  return Curve{Vec2(fromTime, from), Vec2(toTime, to)};
}

Curve Curve::EaseInOut(float fromTime, float from, float toTime, float to) {
  return Curve(std::vector<Key>{{fromTime, from, 0, 0, true}, {toTime, to, 0, 0, true}});
}

float Curve::Evaluate(float time) const {
  if (_keys.empty()) return 0;
  // Written with a negation so that a NaN time also ends here, at the first value, and never
  // reaches the search.
  if (!(time > _keys.front().time)) return _keys.front().value;
  if (time >= _keys.back().time) return _keys.back().value;
  // Passes keys of equal time, so at a step the last one counts and span stays above 0.
  const Key* next = _keys.data() + 1;
  while (next->time <= time) ++next;
  const Key &a = next[-1], &b = *next;

  float span = b.time - a.time, rise = b.value - a.value, t = (time - a.time) / span;
  float straight = a.value + rise * t;
  if (!a.hasSlopes && !b.hasSlopes) return straight;
  // A Hermite piece, written as what the two slopes add to the straight line.
  float leaving = a.hasSlopes ? a.outSlope * span - rise : 0;
  float arriving = b.hasSlopes ? b.inSlope * span - rise : 0;
  // The factor t * (1 - t) is 0 at both keys, so slopes never move the keys' own values. For [[0,
  // 0, 0], [2, 1, 0]] at 0.5, t is 0.25 and both terms are -1: 0.25 + 0.1875 * (-0.75 + 0.25) =
  // 0.15625.
  return straight + t * (1 - t) * (leaving * (1 - t) - arriving * t);
}

std::string Curve::FromJson(const Json& json) {
  if (json.IsNumber()) {
    *this = Constant(float(json.AsFloat()));
    return {};
  }
  if (!json.IsList()) return std::string("expected a number or a list of keys, found ") + json.KindName();
  // Gathered aside, so that an error on a later key leaves the curve as it was.
  std::vector<Key> keys;
  for (const Json& item : json.Items()) {
    const std::vector<Json>& numbers = item.Items();
    std::string which = "key " + std::to_string(keys.size() + 1);
    if (numbers.size() < 2 || numbers.size() > 4 || !std::ranges::all_of(numbers, &Json::IsNumber)) {
      return which + " must be [time, value], with one or two slopes at most";
    }
    Key key{float(numbers[0].AsFloat()), float(numbers[1].AsFloat())};
    if (numbers.size() > 2) {
      key.inSlope = float(numbers[2].AsFloat());
      // With three numbers this is the third again: one slope for both sides.
      key.outSlope = float(numbers.back().AsFloat());
      key.hasSlopes = true;
    }
    if (!keys.empty() && key.time < keys.back().time) return which + " lies before the key ahead of it";
    keys.push_back(key);
  }
  _keys = std::move(keys);
  return {};
}

Json Curve::ToJson() const {
  Json list = Json::List();
  for (const Key& key : _keys) {
    Json numbers = Json::List();
    numbers.Add(double(key.time));
    numbers.Add(double(key.value));
    if (key.hasSlopes) {
      numbers.Add(double(key.inSlope));
      numbers.Add(double(key.outSlope));
    }
    list.Add(std::move(numbers));
  }
  return list;
}

}  // namespace engine
