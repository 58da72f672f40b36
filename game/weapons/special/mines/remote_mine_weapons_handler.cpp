/*
 * Keeps a list of the mines that are out and reports those that get too far from the player,
 * dropping entries whose mine is gone or no longer fired.
 */
#include "game/weapons/special/mines/remote_mine_weapons_handler.h"

#include <algorithm>

#include "game/player/player_handler.h"
#include "game/weapons/special/fun_guns_manager_data.h"
#include "game/weapons/special/mines/remote_mine.h"

namespace weapons {

void RemoteMineWeaponsHandler::RegisterRemoteMine(RemoteMine& mine, OutOfRange onOutOfRange) {
  if (std::ranges::none_of(_mines, [&](const Watched& one) { return one.mine == &mine; }))
    _mines.push_back({mine, std::move(onOutOfRange)});
}

void RemoteMineWeaponsHandler::UpdateFrame() {
  std::erase_if(_mines, [&](const Watched& one) {
    if (!one.mine || !one.mine->IsFired()) return true;
    float distance =
        engine::Vec3::Distance(one.mine->GetNode().Position(), _links.playerHandler.GetPosition());
    // At exactly 100 m nothing happens yet. A callback that returns false is called again on the
    // next update. It must not register a mine, as that would change the vector during erase_if.
    return distance > MineMaxDistance && one.onOutOfRange(*one.mine);
  });
}

core::IconSource RemoteMineWeaponsHandler::GetMineIcon() const { return _links.data.RemoteMineIcon; }
core::IconSource RemoteMineWeaponsHandler::GetMineDetonatorIcon() const {
  return _links.data.RemoteMineDetonatorIcon;
}
float RemoteMineWeaponsHandler::GetRemoteMineFiredScale() const { return _links.data.RemoteMineFiredScale; }

}  // namespace weapons
