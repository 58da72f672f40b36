#pragma once

namespace machines {

// Raises a flag for as long as it lives.
class Busy {
 public:
  explicit Busy(bool& flag) : _flag(flag) { _flag = true; }
  ~Busy() { _flag = false; }
  Busy(const Busy&) = delete;
  Busy& operator=(const Busy&) = delete;

 private:
  bool& _flag;
};

}  // namespace machines
