#pragma once

namespace vehicles {

// A passenger that is a thing: it leaves its seat to people when no other is free.
class ICargo {
 public:
  virtual ~ICargo() = default;
};

}  // namespace vehicles
