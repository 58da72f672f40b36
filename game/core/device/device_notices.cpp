#include "game/core/device/device_notices.h"

#include <filesystem>
#include <system_error>

#include "engine/app/application.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "engine/render/renderer.h"
#include "engine/ui/make.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"

namespace core {
namespace {

namespace make = engine::make;

constexpr int kOrder = 1500;  // above everything but a failed start
constexpr float kSeconds = 10;

}  // namespace

void DeviceNotices::OnCreated() {
  engine::TheApplication().OnNotOpened.Add(this, &DeviceNotices::OnNotOpened);
}

void DeviceNotices::OnUpdate() {
  const engine::Preferences& saved = engine::ThePreferences();
  if ((saved.IsLost() || saved.hasLostPart) && !_toldLost && !engine::TheRenderer().isCovered) {
    _toldLost = true;
    StartCoroutine(Show(saved.IsLost()
                            ? Ln::Get(WordIDs::notice_save_lost, engine::TheApplication().DataFolder())
                            : Ln::Get(WordIDs::notice_save_part_lost)));
  }
  if (_toldNotSaved || !engine::ThePreferences().IsFailing()) return;
  if (engine::TheRenderer().isCovered) return;  // a long load would use up its time
  _toldNotSaved = true;
  StartCoroutine(Show(Ln::Get(WordIDs::notice_not_saved, engine::TheApplication().DataFolder())));
}

void DeviceNotices::OnNotOpened(const std::string& address) {
  std::error_code ignored;  // an address may be too long for a path
  // The folder of a picture to share: he can find it there all the same.
  if (std::filesystem::is_directory(address, ignored)) {
    StartCoroutine(Show(Ln::Get(WordIDs::notice_picture_saved, address), "check", "money"));
  } else {
    StartCoroutine(Show(Ln::Get(WordIDs::notice_not_opened, address)));
  }
}

engine::Routine DeviceNotices::Show(std::string text, std::string icon, std::string tint) {
  if (_notice) _notice->Destroy();
  auto line = make::Row(24).With(make::Icon(icon, 64).Tint(tint), make::Text(text).Named("Text").Grow());
  _notice = make::Screen("DeviceNotice", kOrder)
                .With(make::Panel("Notice").Width(940).At(engine::Place::Top, 0, 32).With(line))
                .Build(GetNode());
  engine::Ref<engine::Node> notice = _notice;
  engine::ShowElement(*notice->FindBelow("Notice"));
  co_yield engine::Wait::RealSeconds(kSeconds);
  if (notice) notice->Destroy();
}

}  // namespace core
