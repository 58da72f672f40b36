#pragma once
// Screenshots of the phone's camera, and how they get out of the game.

#include <functional>
#include <memory>
#include <string>

#include "engine/async/task.h"
#include "game/core/base/forward.h"

namespace core {

struct ShareTaskContext {
  std::string Path;  // of the picture
  bool IsTimeOut = false;
};

class ScreenShareProvider {
 public:
  static constexpr int TaskTimeout = 10000;  // milliseconds until the picture must be there

  explicit ScreenShareProvider(MediaServiceData* data) : _data(data) {}
  // Saves what the next frame shows of the world, without the interface. Calls one of the two once.
  void MakeScreenshot(std::function<void(const ShareTaskContext&)> onSuccess,
                      std::function<void()> onFailure);
  // Null when it cannot be read.
  std::unique_ptr<engine::Sprite> CreateSprite(const ShareTaskContext& context) const;
  void ShareScreenshot(const ShareTaskContext& context) const;

  std::string GetMessageText() const;
  std::string GetUrl() const;
  static std::string CreateFileName();
  static std::string CreateFullPath(const std::string& file);

 private:
  MediaServiceData* _data;
};

}  // namespace core
