#pragma once
// The machine of an island: shows which of its parts are built in, and has a lever to pull.

#include <set>
#include <string>
#include <unordered_map>

#include "engine/anim/tween.h"
#include "engine/scene/node.h"

namespace adventures {

class AdventureProvider;
class BiomeRoot;
class InstallPartsTaskSettings;
struct InstallSlot;

class BiomeStation : public engine::Component {
 public:
  float socketHeight = 1.2f;  // metres above a slot's point
  engine::Ref<engine::Node> lever;
  float leverAngle = 70;      // degrees to the side, where whoever stands before it sees it turn
  float pullDuration = 0.3f;  // seconds

  void Refresh();
  // What stands in the slot of a part; null when there is nothing.
  engine::Node* GetView(const std::string& partId) const;
  void SetInstalled(const std::string& partId);
  void ResetInstalled();
  void PullLever();

  void OnStarted() override;

 private:
  struct View {
    bool isInstalled = false;
    engine::Ref<engine::Node> node;
  };
  void OnProgressChanged(const std::string& biomeId);
  void RefreshSlot(const InstallSlot& slot, bool isInstalled);

  std::unordered_map<std::string, View> _views;  // by part
  std::set<std::string> _installed;              // during the task that runs
  engine::Ref<BiomeRoot> _biome;
  const InstallPartsTaskSettings* _settings = nullptr;
  engine::Ref<AdventureProvider> _provider;
  bool _isPulling = false;
};

}  // namespace adventures
