#pragma once
// Finds the head that bubbles, icons and markers hang over.

#include <functional>

namespace engine {
class Node;
}

namespace npc {

class NpcAnimator;
class Puppet;

class NpcAiBones {
 public:
  // Calls back at once, with the animator's own node for a body without a Skeleton. Where there is a puppet it calls
  // again with that one's head, as soon as the puppet is ready.
  static void GetHead(const NpcAnimator& animator, std::function<void(engine::Node&)> callback);
  static engine::Node& GetPuppetHead(const Puppet& puppet, engine::Node& headBone);
};

}  // namespace npc
