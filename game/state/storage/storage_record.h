/*
 * Turns the record into text and back through Archive; a load fills a fresh T before it touches
 * the live one.
 */
#pragma once
// What Storage<T> needs of the record itself. Only for those who create storages.

#include "engine/data/archive.h"
#include "game/state/storage/storage.h"

namespace state {

template <class T>
Storage<T>::Storage(std::string key) : AnyStorage(std::move(key)), _data(std::make_unique<T>()) {}

template <class T>
std::string Storage<T>::WriteRecord() const {
  return engine::Archive::WriteText(*_data);
}

template <class T>
engine::Json Storage<T>::WriteNewRecord() const {
  return engine::Archive::Write(T());
}

template <class T>
void Storage<T>::ReplaceRecord(const engine::Json* stored, bool onlyWhole) {
  auto next = std::make_unique<T>();
  if (stored) {
    for (const auto& problem : engine::Archive::Repair(*stored, *next, Key()))
      NoteRepair(problem.where + ": " + problem.what, problem.isLoss);
    // Leaves before the swap, so a strict read with losses changes neither _data nor _previous.
    if (onlyWhole && HasLosses()) return;
  }
  // First, since assigning next to _data would otherwise destroy the record that older references
  // still use.
  _previous = std::move(_data);
  _data = std::move(next);
}

}  // namespace state
