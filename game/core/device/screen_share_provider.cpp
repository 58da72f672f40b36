/*
 * Captures the screen into a picture file, waits until the file exists, and later loads it as a
 * sprite or shares it with a text and a store link. Make runs as a detached task and reports
 * through one of two callbacks; the context it passes on success carries the path that
 * CreateSprite and ShareScreenshot need. Errors in loading and sharing end in the log and the
 * crash logger, not at the caller.
 */
#include "game/core/device/screen_share_provider.h"

#include <filesystem>

#include "engine/app/application.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/device/service_data.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"

namespace core {
namespace {

// Lets the file's appearance race against the timeout. WhenAny gives the index of the first to
// end, so 0 means that the file is there. Setting IsTimeOut also fulfils the first condition,
// which ends a poll that is still going.
engine::Task<bool> IsSaved(std::shared_ptr<ShareTaskContext> context) {
  // The delay wants seconds: 10000 / 1000.0 gives 10.
  std::vector<engine::Task<>> ends{
      engine::WaitUntil([context] { return context->IsTimeOut || std::filesystem::exists(context->Path); }),
      engine::Delay(ScreenShareProvider::TaskTimeout / 1000.0, engine::TimeKind::Unscaled)};
  int first = co_await engine::WhenAny(std::move(ends));
  context->IsTimeOut = first != 0;
  co_return first == 0;
}

engine::Task<> Make(std::function<void(const ShareTaskContext&)> onSuccess, std::function<void()> onFailure) {
  bool isSaved = false;
  auto context = std::make_shared<ShareTaskContext>();
  try {
    std::string file = ScreenShareProvider::CreateFileName();
    context->Path = ScreenShareProvider::CreateFullPath(file);
    // The capture gets the bare name while the wait looks at the full path, so the two only meet
    // if the picture lands in the data folder.
    if (!engine::TheApplication().CaptureScreen(file)) throw engine::InvalidOperation("nothing is drawn");
    isSaved = co_await IsSaved(context);
    if (!isSaved) {
      engine::log::Warning("[ScreenShareService] Unable to save screenshot because of timeout: {}",
                           context->Path);
    }
  } catch (const std::exception& error) {
    engine::log::Error("[ScreenShareService] Unable to save screenshot: {}", error.what());
  }
  // Outside the try block, so that an exception from onSuccess is not taken for a failed save and
  // does not lead to onFailure as well.
  if (isSaved) {
    onSuccess(*context);
  } else {
    onFailure();
  }
}

}  // namespace

void ScreenShareProvider::MakeScreenshot(std::function<void(const ShareTaskContext&)> onSuccess,
                                         std::function<void()> onFailure) {
  Make(std::move(onSuccess), std::move(onFailure)).Forget();
}

std::unique_ptr<engine::Sprite> ScreenShareProvider::CreateSprite(const ShareTaskContext& context) const {
  try {
    return engine::Sprite::FromFile(context.Path);
  } catch (const std::exception& error) {
    engine::log::Error("[ScreenShareService] Unable to load screenshot as Sprite: {}", error.what());
    CrashLogger::LogException(std::current_exception());
    return nullptr;
  }
}

void ScreenShareProvider::ShareScreenshot(const ShareTaskContext& context) const {
  try {
    engine::TheApplication().Share(GetMessageText(), GetUrl(), context.Path);
  } catch (const std::exception& error) {
    engine::log::Error("[ScreenShareService] Unable to share screenshot: {}", error.what());
    CrashLogger::LogException(std::current_exception());
  }
}

std::string ScreenShareProvider::GetMessageText() const { return Ln::Get(_data->shareMessageText); }
std::string ScreenShareProvider::GetUrl() const { return _data->linkGoogleStore; }
std::string ScreenShareProvider::CreateFileName() {
  // The random part keeps names apart: IsSaved would take an older file of the same name for the
  // new picture.
  return "Zelvorin_" + Strings::GetRandomString(5) + ".png";
}
std::string ScreenShareProvider::CreateFullPath(const std::string& file) {
  return engine::TheApplication().DataFolder() + '/' + file;
}

}  // namespace core
