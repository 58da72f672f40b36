#include "game/state/storage/storage.h"

#include <exception>

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/prefs.h"
#include "engine/data/base64.h"
#include "engine/data/json.h"
#include "engine/engine.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/state/storage/trade.h"

namespace state {

using engine::ThePreferences;

AnyStorage::AnyStorage(std::string key) : _key(std::move(key)) {}
AnyStorage::~AnyStorage() { StorageSaveScheduler::Cancel(*this); }

void AnyStorage::Save() {
  if (WriteHold::IsHeld()) return RequestFlush();
  StorageSaveScheduler::Cancel(*this);
  try {
    OnBeforeSaveEvent();
    ThePreferences().Set(_key, engine::EncodeBase64(WriteRecord()));
    OnSavedEvent();
  } catch (...) {
    RequestFlush();
    throw;
  }
}

void AnyStorage::Flush() {
  Save();
  StorageSaveScheduler::Flush();
}

void AnyStorage::RequestFlush() {
  StorageSaveScheduler::Request(*this, [this] { Save(); });
}

void AnyStorage::Read() {
  engine::Preferences& preferences = ThePreferences();
  if (WriteHold::IsHeld() && StorageSaveScheduler::IsPending(*this)) {
    OnBeforeSaveEvent();  // what a trade has changed is not in the preferences yet
    const engine::Json json = engine::Json::Parse(WriteRecord());
    return ReplaceRecord(&json);
  }
  if (!preferences.Has(_key)) {
    engine::log::Debug("{} does not exist-> set default value", _key);
    return ReplaceRecord(nullptr);
  }
  // A number can only stand there by accident; its digits fail as Base64 or as a record.
  std::string text = preferences.GetText(_key, std::to_string(preferences.GetInt(_key)));
  std::string bytes = engine::DecodeBase64(text);
  for (char& byte : bytes) {
    if (byte & 0x80) byte = '?';
  }
  if (bytes.empty()) return ReplaceRecord(nullptr);
  engine::Json json = engine::Json::Parse(bytes);
  if (!KnowsAnyOf(json))
    throw engine::FormatError(
        "The entry holds no field of this record: it is another one's, or was cut short.");
  ReplaceRecord(&json);
}

bool AnyStorage::KnowsAnyOf(const engine::Json& stored) const {
  if (!stored.IsMap() && !stored.IsNull()) return true;  // reading it says what is wrong
  const engine::Json own = engine::Json::Parse(WriteRecord());
  return own.Members().empty() || std::ranges::any_of(own.Members(), [&](const auto& member) {
           return stored.IsMap() && stored.Find(member.first) != nullptr;
         });
}

void AnyStorage::Load() {
  StorageSaveScheduler::FlushPending();
  Read();
  OnLoadedEvent();
}

bool AnyStorage::TryLoad() {
  StorageSaveScheduler::FlushPending();
  try {
    Read();
  } catch (...) {
    engine::Preferences& preferences = ThePreferences();
    std::string text = preferences.GetText(_key, std::to_string(preferences.GetInt(_key)));
    std::string aside = _key + ".damaged";
    if (preferences.GetText(aside) != text) {
      preferences.Set(aside, text);
      core::CrashLogger::LogError("[Save] " + _key +
                                  " is damaged: " + engine::MessageOf(std::current_exception()) +
                                  " Its text is kept as " + aside + ".");
    }
    return false;
  }
  try {
    OnLoadedEvent();
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
  return true;
}

void AnyStorage::Clear() {
  StorageSaveScheduler::Cancel(*this);
  if (ThePreferences().Has(_key)) {
    ThePreferences().Delete(_key);
  } else {
    engine::log::Debug("{} does not exist", _key);
  }
}

void AnyStorage::Update() { OnUpdateAfterLoadingEvent(); }

}  // namespace state
