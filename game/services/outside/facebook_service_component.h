/*
 * Notes the social network's start and activation in a journal lent for the call.
 */
#pragma once

#include "engine/scene/component.h"

namespace services {

class Journal;

class FacebookServiceComponent : public engine::Component {
 public:
  void Initialize(Journal& journal);

 private:
  static void Activate(Journal& journal);
};

}  // namespace services
