#pragma once
// The place behind the main menu: the promenade in the evening, with the player's character on it.

#include "engine/async/task.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "game/scene/menu/menu_stage_data.h"

namespace scene {

class MenuStage : public engine::Component {
 public:
  explicit MenuStage(const MenuStageData& data) : _data(data) {}

  // Puts everything there; the shapes are made on a worker thread.
  static engine::Task<> Furnish(engine::Ref<MenuStage> stage);

  engine::Ref<engine::Node> camera, character;

  void OnCreated() override;
  void OnStarted() override;
  void OnUpdate() override;
  void OnLateUpdate() override;

 private:
  void MoveCamera();

  const MenuStageData& _data;
  float _time = 0, _nextWave = 0;  // s since the menu has opened
};

}  // namespace scene
