#pragma once
// Votes of the community: the tally grows by itself, and the player adds to it, once for free and then for adverts.
//
//   votes.Show(votes.CurrentEvent(), "fountain");

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/time/date_time.h"
#include "game/state/storage/storage.h"

namespace profile {

class VoteEventData;
class VoteScreenPresenter;
struct VoteRecord;
struct VoteStorage;

class VoteProvider : public engine::Tracked {
 public:
  VoteProvider(core::SessionTimerProvider& timer, VoteServiceData* data,
               state::Storage<VoteStorage>& storage);
  ~VoteProvider();
  void Initialize(services::AdvertsProvider& adverts) { _adverts = &adverts; }
  void Dispose() { DisposePresenter(); }

  engine::Event<const std::string&, const std::string&> OnVoteShowEvent;  // id, from where
  engine::Event<const std::string&, int, int> OnVoteMakeEvent,
      OnVoteCloseEvent;  // id, weight and number of his votes
  core::SessionTimerProvider& Timer() const { return _timer; }

  // Nothing happens while one is open.
  void Show(const VoteEventData* event, const std::string& placement);
  void ShowZombie(const std::string& placement);
  const VoteEventData* CurrentEvent() const;  // the first whose time is not over, in the end the last

  int GetCurrentVotes(const std::string& id);  // the first question starts its clock
  core::TimeSpan GetRemainingTime(const std::string& id) const;
  int GetPlayerVotes(const std::string& id) const;   // by their weight
  int GetPlayerClicks(const std::string& id) const;  // by their number
  const VoteEventData* GetEvent(const std::string& id) const;
  const VoteRecord* GetRecord(const std::string& id) const;
  VoteRecord& CreateRecord(const std::string& id);
  // The callback comes only when the vote counts.
  void Vote(const std::string& id, std::function<void()> onComplete);

 private:
  void DisposePresenter();
  void Count(const std::string& id, int weight, const std::function<void()>& onComplete);
  int64_t Elapsed(const VoteEventData& event, const VoteRecord& record) const;

  core::SessionTimerProvider& _timer;
  const VoteServiceData& _data;
  state::Storage<VoteStorage>& _storage;
  services::AdvertsProvider* _adverts = nullptr;
  std::unordered_map<std::string, const VoteEventData*> _events;
  std::unique_ptr<VoteScreenPresenter> _presenter;
};

}  // namespace profile
