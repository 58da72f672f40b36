#pragma once
// A machine's parts: to be found, each written at once, and then to be built in.

#include "game/adventures/enemies/adventure_enemy_group.h"
#include "game/adventures/world/part_highlighter.h"

namespace adventures {

class BiomeStation;

class CollectPartsTask : public AdventureTask {
 public:
  CollectPartsTask(const CollectPartsTaskSettings& settings, const AdventureTaskContext& context);

  bool TryGetNavigationTarget(engine::Vec3 from, engine::Vec3& target) override;
  void Start() override;
  void Stop() override;
  void UpdateFrame() override;

 private:
  struct Lying {
    const PartSpawn* part;
    engine::Ref<AdventureInteractable> pickup;
    engine::Ref<engine::Node> model;
  };
  void Place(const PartSpawn& part);
  void Pick(const PartSpawn& part);
  void ShowProgress();
  static void TakeAway(const Lying& lying);

  const CollectPartsTaskSettings& _settings;
  AdventureEnemyGroup _guards;
  std::vector<Lying> _lying;
  PartHighlighter _highlighter;
  bool _completePending = false;  // all had been found before
};

class InstallPartsTask : public AdventureTask {
 public:
  InstallPartsTask(const InstallPartsTaskSettings& settings, const AdventureTaskContext& context);

  bool TryGetNavigationTarget(engine::Vec3 from, engine::Vec3& target) override;
  void Start() override;
  void Stop() override;
  void UpdateFrame() override;

 private:
  struct Open {
    const InstallSlot* slot;
    engine::Ref<AdventureInteractable> spot;
  };
  void Install(const InstallSlot& slot);

  const InstallPartsTaskSettings& _settings;
  std::vector<Open> _open;
  PartHighlighter _highlighter;
  engine::Ref<BiomeStation> _station;  // may be none
};

}  // namespace adventures
