#pragma once
// A small token on the sign of whatever pays tokens. It shows while there are tokens to earn.

#include "engine/scene/component.h"

namespace pets {

class TokenIconView : public engine::Component {
 public:
  void OnCreated() override;
};

}  // namespace pets
