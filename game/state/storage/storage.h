#pragma once
// One persistent record of the game and its entry in the preferences store.
//
//   Storage<GarageData>& garage = *saveMachine.GarageStorage;
//   garage.GetData().SetGarageVehicle(3, 17);
//   garage.RequestFlush();            // written within about a second, together with others
//
// Stored under the key as Base64 of the record's compact JSON; players' progress exists in no other form.
// Where storages are created, include game/state/storage/storage_record.h too.

#include <memory>
#include <string>

#include "engine/base/event.h"
#include "game/state/storage/saved_dictionary.h"
#include "game/state/storage/storage_save_scheduler.h"

namespace engine {
class Json;
}

namespace state {

class AnyStorage : public engine::Tracked {
 public:
  engine::Event<> OnBeforeSaveEvent;  // copy live state into the record here
  engine::Event<> OnSavedEvent;
  engine::Event<> OnLoadedEvent;
  engine::Event<> OnUpdateAfterLoadingEvent;  // push the loaded record into the live game here

  AnyStorage(const AnyStorage&) = delete;
  AnyStorage& operator=(const AnyStorage&) = delete;
  virtual ~AnyStorage();
  const std::string& Key() const { return _key; }

  // Writes the record now; the scheduler commits it within about a second. When it fails, the write is asked for again
  // and the error goes to the caller.
  void Save();
  // Writes this and every other pending storage and commits.
  void Flush();
  void RequestFlush();
  // Replaces the record by the stored one, or by a new one when there is none. Where it is damaged, the one that was stored
  // before it serves. If that is no better, the rest of it is read, and its text is kept under the key with ".damaged"
  // behind it. Throws when nothing of it can be read; the record stays then.
  void Load();
  // Load for those who must go on: an error is logged, and the text kept aside. True when the record was read.
  bool TryLoad();
  // Deletes the entry. The record in memory keeps its values until the next load.
  void Clear();
  void Update();

 protected:
  explicit AnyStorage(std::string key);
  // For ReplaceRecord: a number was brought into its range, or something is lost.
  void NoteRepair(const std::string& what, bool isLoss);
  bool HasLosses() const { return !_losses.empty(); }

 private:
  virtual std::string WriteRecord() const = 0;
  virtual engine::Json WriteNewRecord() const = 0;
  virtual void ReplaceRecord(const engine::Json* stored, bool onlyWhole = false) = 0;  // null: by a new one
  bool KnowsAnyOf(const engine::Json& stored) const;  // whether a field of the record stands in it
  void Read();
  void ReadText(const std::string& text, bool onlyWhole = false);
  bool TryReadWhole(const std::string& text);
  const std::string& StoredText(std::string& number) const;
  void KeepAside(const std::string& why);

  std::string _key, _losses;
};

template <class T>
class Storage final : public AnyStorage {
 public:
  explicit Storage(std::string key);
  // The live record. Every load replaces it (the gameplay scene loads all records when it starts), so fetch
  // it anew instead of keeping references into it. The one before lives until the next load.
  T& GetData() { return *_data; }
  const T& GetData() const { return *_data; }

 private:
  std::string WriteRecord() const override;
  engine::Json WriteNewRecord() const override;
  void ReplaceRecord(const engine::Json* stored, bool onlyWhole) override;

  std::unique_ptr<T> _data, _previous;
};

}  // namespace state
