#include "game/scene/screens/game_screen.h"

namespace scene {
namespace {

std::vector<std::function<LiveGameScreen()>>& Rows() {
  static std::vector<std::function<LiveGameScreen()>> rows;
  return rows;
}

}  // namespace

void GameScreens::Add(std::function<LiveGameScreen()> find) { Rows().push_back(std::move(find)); }

std::vector<LiveGameScreen> GameScreens::FindAll() {
  std::vector<LiveGameScreen> all;
  for (auto& find : Rows()) {
    if (LiveGameScreen live = find(); live.screen) all.push_back(std::move(live));
  }
  return all;
}

}  // namespace scene
