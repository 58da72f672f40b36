#pragma once

#include "engine/base/rng.h"
#include "engine/engine.h"

namespace core {

// One of the list, each as likely as the others. Throws when it is empty.
template <class List>
auto& AnyOf(List& list) {
  return list.at(size_t(engine::TheRandom().Range(0, int(list.size()))));
}

}  // namespace core
