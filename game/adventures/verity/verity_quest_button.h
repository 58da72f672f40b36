#pragma once

namespace scene {
class GamePlayHandler;
}

namespace adventures {

class VerityQuestHandler;

// The display's button that tells what Verity wants now. It is gone while nothing can be done but wait.
void AddVerityQuestButton(scene::GamePlayHandler& game, VerityQuestHandler& quest);

}  // namespace adventures
