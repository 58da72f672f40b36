/*
 * Keeps a record in the preferences as JSON in Base64, under the storage's key. Save writes at
 * once unless a WriteHold is in force; then the scheduler calls it again later. Load and TryLoad
 * first let waiting writes through, and Read then takes the stored text if it is whole, else the
 * text before it, else whatever fields can still be read. The losses gathered while reading decide
 * between these, and a damaged text is kept under a second key.
 */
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
// The waiting request calls back into this object, so it must not outlive it.
AnyStorage::~AnyStorage() { StorageSaveScheduler::Cancel(*this); }

void AnyStorage::Save() {
  if (WriteHold::IsHeld()) return RequestFlush();
  StorageSaveScheduler::Cancel(*this);
  try {
    OnBeforeSaveEvent();
    ThePreferences().Set(_key, engine::EncodeBase64(WriteRecord()));
    OnSavedEvent();
  } catch (...) {
    // The earlier request was cancelled above, so without a new one the change would stay in
    // memory with nothing left to write it.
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

void AnyStorage::NoteRepair(const std::string& what, bool isLoss) {
  if (isLoss) {
    _losses += "\n  " + what;
  } else {
    engine::log::Warning("[Save] {}", what);
  }
}

// Without a copy. A number can only stand there by accident; its digits fail as Base64 or as a record.
const std::string& AnyStorage::StoredText(std::string& number) const {
  if (const std::string* text = ThePreferences().FindText(_key)) return *text;
  return number = std::to_string(ThePreferences().GetInt(_key));
}

void AnyStorage::KeepAside(const std::string& why) {
  engine::Preferences& preferences = ThePreferences();
  const std::string aside = _key + ".damaged";
  std::string number;
  const std::string& text = StoredText(number);
  // The same damaged text is met at every load until something is written; it is kept and reported
  // once.
  if (const std::string* kept = preferences.FindText(aside); kept && *kept == text) return;
  preferences.Set(aside, text);
  preferences.hasLostPart = true;
  core::CrashLogger::LogError("[Save] " + _key + " is damaged: " + why + " Its text is kept as " + aside +
                              ".");
}

void AnyStorage::Read() {
  engine::Preferences& preferences = ThePreferences();
  if (WriteHold::IsHeld() && StorageSaveScheduler::IsPending(*this)) {
    OnBeforeSaveEvent();  // what a trade has changed is not in the preferences yet
    // Goes through text and parser like a stored record, so a load during a trade yields what a
    // load after it would.
    const engine::Json json = engine::Json::ParseLong(WriteRecord());
    return ReplaceRecord(&json);
  }
  if (!preferences.Has(_key)) {
    engine::log::Debug("{} does not exist-> set default value", _key);
    return ReplaceRecord(nullptr);
  }
  // Must live as long as text, which refers to it when the preferences hold a number.
  std::string number;
  const std::string& text = StoredText(number);
  if (TryReadWhole(text)) return;
  if (const std::string* before = preferences.FindTextBefore(_key); before && TryReadWhole(*before)) {
    engine::log::Warning("[Save] {} is damaged: what was stored before it is taken.", _key);
    // Put back as the current text, so that the next load does not meet the damage again.
    preferences.Set(_key, *before);
    return;
  }
  // The second pass accepts losses. A text that is no record at all throws here, and TryLoad then
  // keeps it aside.
  ReadText(text);
  if (HasLosses()) KeepAside("this is lost, the rest is read:" + _losses + "\n");
}

bool AnyStorage::TryReadWhole(const std::string& text) {
  if (text.empty()) return false;  // no record is ever written so
  try {
    ReadText(text, true);
    return !HasLosses();
  } catch (const engine::Error&) {
    return false;
  }
}

void AnyStorage::ReadText(const std::string& text, bool onlyWhole) {
  _losses.clear();
  std::string bytes = engine::DecodeBase64(text);
  for (char& byte : bytes) {
    if (byte & 0x80) byte = '?';
  }
  if (bytes.empty()) return ReplaceRecord(nullptr);
  const engine::Json json = engine::Json::ParseLong(std::move(bytes));
  if (!KnowsAnyOf(json))
    throw engine::FormatError(
        "The entry holds no field of this record: it is another one's, or was cut short.");
  ReplaceRecord(&json, onlyWhole);
}

bool AnyStorage::KnowsAnyOf(const engine::Json& stored) const {
  if (!stored.IsMap() && !stored.IsNull()) return true;  // reading it says what is wrong
  const engine::Json own = WriteNewRecord();
  // One known field is enough, so a record may gain or lose others. A stored null matches none and
  // is refused, unless the record has no fields itself.
  return own.Members().empty() || std::ranges::any_of(own.Members(), [&](const auto& member) {
           return stored.IsMap() && stored.Find(member.first) != nullptr;
         });
}

void AnyStorage::Load() {
  // Otherwise an older text would be read over changes that still wait to be written.
  StorageSaveScheduler::FlushPending();
  Read();
  OnLoadedEvent();
}

bool AnyStorage::TryLoad() {
  StorageSaveScheduler::FlushPending();
  try {
    Read();
  } catch (...) {
    KeepAside(engine::MessageOf(std::current_exception()));
    return false;
  }
  try {
    OnLoadedEvent();
  } catch (...) {
    // The record is already read, so a failing listener is logged and the load still counts as
    // done.
    core::CrashLogger::LogException(std::current_exception());
  }
  return true;
}

void AnyStorage::Clear() {
  // A write still waiting would bring the entry back. The record in memory stays as it is.
  StorageSaveScheduler::Cancel(*this);
  if (ThePreferences().Has(_key)) {
    ThePreferences().Delete(_key);
  } else {
    engine::log::Debug("{} does not exist", _key);
  }
}

void AnyStorage::Update() { OnUpdateAfterLoadingEvent(); }

}  // namespace state
