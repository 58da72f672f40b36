#pragma once

namespace core {

// Does the work and swallows whatever it throws: diagnostics never break the start.
template <class Work>
void Quietly(Work work) {
  try {
    work();
  } catch (...) {
  }
}

}  // namespace core
