#pragma once
// Leads to the nearest of a kind, which is asked for again and again: it may still sleep in a far cell, come later, or
// be gone before he is there.

#include "game/map/navigation/target_list.h"

namespace map {

class SoughtTargets : public TargetList {
 public:
  struct Place {
    engine::Vec3 position;
    engine::Node* thing = nullptr;  // null: nothing of it is in the scene yet
  };
  using Search = std::function<std::vector<Place>()>;

  // Both how it shows the way, and whether it ends there, are the same for all of them.
  SoughtTargets(std::string id, Search search, TargetOptions options);
  ~SoughtTargets();

  Entry GetNearest(engine::Vec3 position) override;
  bool IsOutdated(engine::Vec3 position) override;

 private:
  std::optional<Place> Find(engine::Vec3 from) const;
  bool IsAnswer(const Place& place) const;

  const Search _search;
  const TargetOptions _options;
  engine::Ref<engine::Node> _answer, _sign;  // the sign stands for what is not in the scene
  float _nextTime = 0;                       // game time
};

}  // namespace map
