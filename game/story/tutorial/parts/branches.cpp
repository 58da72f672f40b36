#include "game/story/tutorial/parts/branches.h"

#include "engine/ui/controls.h"
#include "game/core/screens/subscriptions.h"
#include "game/player/camera/camera_ray_cast.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace story {
using engine::Archive;
using engine::Node;
namespace {

class ObjectDestroyedStatement : public BranchTreeStatement {
 public:
  bool State() const override { return !_obj.From(*this); }
  void Fields(Archive& a) override { a("obj", _obj); }

 private:
  Named<Node> _obj;
};

class ObjectDisabledOrDestroyedStatement : public BranchTreeStatement {
 public:
  bool State() const override {
    const Node* object = _obj.From(*this);
    return !object || !object->IsActiveSelf();
  }
  void Fields(Archive& a) override { a("obj", _obj); }

 private:
  Named<Node> _obj;
};

// He looks at it from near enough to use it.
class PlayerInteractWithStatement : public BranchTreeStatement {
 public:
  bool State() const override {
    const auto* game = scene::GamePlayHandler::Instance;
    const auto* eyes =
        game && game->PlayerWalkingCamera ? game->PlayerWalkingCamera->CameraRayCast() : nullptr;
    return eyes && eyes->ActiveInteractiveObj() == _target.From(*this);
  }
  void Fields(Archive& a) override { a("target", _target); }

 private:
  Named<Node> _target;
};

class AnyButtonPressedIgnitor : public BranchTreeIgnitor {
 public:
  bool Fire() const override { return _clicked; }
  void Listen() override {
    _clicked = false;
    for (const auto& named : _buttons) {
      if (auto* button = named.From(*this)) _listening.Add(button->OnClick, [this] { _clicked = true; });
    }
  }
  void Stop() override {
    _clicked = false;
    _listening.Clear();
  }
  void Fields(Archive& a) override { a("buttons", _buttons); }

 private:
  std::vector<Named<engine::Button>> _buttons;
  core::Subscriptions _listening;
  bool _clicked = false;
};

const PartKind<ObjectDestroyedStatement> destroyed("ObjectDestroyedStatement");
const PartKind<ObjectDisabledOrDestroyedStatement> disabled("ObjectDisabledOrDestroyedStatement");
const PartKind<PlayerInteractWithStatement> interacts("PlayerInteractWithStatement");
const PartKind<AnyButtonPressedIgnitor> anyButton("AnyButtonPressedIgnitor");

}  // namespace
}  // namespace story
