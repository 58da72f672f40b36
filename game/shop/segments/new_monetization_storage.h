#pragma once
// Limits of the offers. Nothing of them is kept across runs yet.

namespace shop {

struct NewMonetizationStorage {
  template <class A>
  void Fields(A&) {}
};

}  // namespace shop
