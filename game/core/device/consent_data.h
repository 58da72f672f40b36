#pragma once
// What the player has agreed to.

namespace core {

struct ConsentData {
  bool accepted = false;             // the privacy terms
  bool allowPersonalization = true;  // of adverts
  bool allowDataCollection = true;

  template <class A>
  void Fields(A& a) {
    a("accepted", accepted);
    a("allowPersonalization", allowPersonalization);
    a("allowDataCollection", allowDataCollection);
  }
  bool IsAccepted() const { return accepted; }
  bool AllowAdsPersonalization() const { return allowPersonalization; }
  bool AllowDataCollection() const { return allowDataCollection; }
  void SetAccepted(bool value) { accepted = value; }
  void SetAllowPersonalization(bool value) { allowPersonalization = value; }
  void SetAllowDataCollection(bool value) { allowDataCollection = value; }
};

}  // namespace core
