#pragma once

#include <functional>
#include <vector>

#include "game/core/assets/icon_source.h"
#include "game/weapons/special/special_links.h"

namespace weapons {

class RemoteMine;

// Watches the remote mines that are out, whatever the player holds or drives meanwhile.
class RemoteMineWeaponsHandler {
 public:
  static constexpr float MineMaxDistance = 100;         // m from the player
  using OutOfRange = std::function<bool(RemoteMine&)>;  // true: it need not be watched any longer

  explicit RemoteMineWeaponsHandler(const SpecialLinks& links) : _links(links) {}

  void RegisterRemoteMine(RemoteMine& mine, OutOfRange onOutOfRange);  // nothing when it is watched already
  void UpdateFrame();

  core::IconSource GetMineIcon() const;
  core::IconSource GetMineDetonatorIcon() const;
  float GetRemoteMineFiredScale() const;

 private:
  struct Watched {
    engine::Ref<RemoteMine> mine;
    OutOfRange onOutOfRange;
  };
  SpecialLinks _links;
  std::vector<Watched> _mines;
};

}  // namespace weapons
