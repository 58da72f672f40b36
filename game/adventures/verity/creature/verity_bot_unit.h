/*
 * Joins a follower's view to the unit interface of the pool, which calls Init once a node exists,
 * then Respawn and Release; the follower controller reaches the creature through View.
 */
#pragma once
// The follower as a unit of its pool.

#include "game/adventures/verity/creature/verity_follower_view.h"
#include "game/npc/units/unit_base.h"

namespace adventures {

class VerityBotUnit : public npc::UnitBase {
 public:
  VerityFollowerView* View() const { return _view.Get(); }
  engine::Node* Transform() const { return GetGameObject(); }
  engine::Vec3 Position() const override;
  engine::Quat Rotation() const override;
  void SetRadarState(VerityRadarState state);

  void Init(engine::Node& gameObject) override;
  void Respawn(engine::Vec3 position, const engine::Quat& rotation) override;
  void Release() override;

 private:
  // Empty until Init has found it on the node.
  engine::Ref<VerityFollowerView> _view;
};

}  // namespace adventures
