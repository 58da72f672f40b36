#pragma once
// A bar that says how much of how much: "3/10".
//
//   pieces::CountBar("Points", "trophy", "confirm", 560).Keep(_points)
//   _points->Set(62, 175);

#include "engine/ui/make.h"

namespace core {

class CountBarView : public engine::Component {
 public:
  void Set(int value, int total);
  void Set(float share, std::string text);
};

namespace pieces {
// The colour is one of the look's.
engine::make::Element CountBar(std::string name, const std::string& icon, const std::string& color,
                               float width, float height = 44);
}  // namespace pieces

}  // namespace core
