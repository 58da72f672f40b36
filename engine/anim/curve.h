#pragma once
// A value by time (or by speed, slip, anything), given by a few keys. Before the first key and after the last it
// stays level. As a data field it is one of
//
//   0.2                               the same everywhere
//   [[0, 1], [10, 0.6], [40, 0.1]]    straight from key to key
//   [[0, 0, 0], [1, 1, 0]]            a third number is the slope at that key; a third and fourth: before and after it

#include <initializer_list>
#include <string>
#include <vector>

#include "engine/math/vec.h"

namespace engine {

class Json;

class Curve {
 public:
  struct Key {
    float time = 0, value = 0;
    float inSlope = 0, outSlope = 0;
    bool hasSlopes = false;  // without them the curve runs straight to its neighbours
  };

  Curve() = default;  // 0 everywhere
  // Straight between points (time, value) that stand in the order of their times.
  Curve(std::initializer_list<Vec2> points);
  explicit Curve(std::vector<Key> keys) : _keys(std::move(keys)) {}
  static Curve Constant(float value) { return Curve{Vec2(0, value)}; }
  static Curve Linear(float fromTime, float from, float toTime, float to);
  static Curve EaseInOut(float fromTime, float from, float toTime, float to);

  float Evaluate(float time) const;
  float operator()(float time) const { return Evaluate(time); }
  const std::vector<Key>& Keys() const { return _keys; }
  float LastTime() const { return _keys.empty() ? 0 : _keys.back().time; }

  std::string FromJson(const Json& json);
  Json ToJson() const;

 private:
  std::vector<Key> _keys;
};

}  // namespace engine
