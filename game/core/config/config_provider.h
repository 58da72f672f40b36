#pragma once
// Makes the one Config of the run from the configuration's assets.

#include <memory>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/config/config.h"

namespace core {

class ConfigProvider : public engine::Tracked {
 public:
  // Throws when an asset or a segment is missing.
  explicit ConfigProvider(const ServiceContainerData& data);
  ~ConfigProvider();
  ConfigProvider(const ConfigProvider&) = delete;
  ConfigProvider& operator=(const ConfigProvider&) = delete;

  // Null before the provider exists; the same object until the end of the run.
  static inline ::core::Config* Config = nullptr;
  static inline bool IsReady = false;

  // Announces what has been there since the start. A listener's error is logged.
  engine::Task<> LoadConfig();
  void RemoveListeners() {}
  engine::Event<> OnConfigUpdatedEvent;

  static PremiumConfig CreatePremiumConfig(const state::PlayerServiceData& data);
  static minigames::MiniGameRemoteConfig CreateMiniGameConfig(const minigames::MiniGameServiceData& data);
  static shop::RentRemoteConfig CreateRentConfig(const shop::RentServiceData& data);
  static shop::SegmentRemoteData CreateSegmentRemoteData(const shop::SegmentData& data);

 private:
  std::unique_ptr<::core::Config> _config;
};

}  // namespace core
