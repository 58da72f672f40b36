/*
 * Keeps one widget in step with the provider. Each setter and each change of the total leads to
 * Refresh, which picks the count by the selection, adds the local count and hands the sum to the
 * widget.
 */
#include "game/state/counters/counter_presenter.h"

#include "game/state/counters/counter_widget.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/storage/amounts.h"

namespace state {

CounterPresenter::CounterPresenter(CounterWidget& view, CountersProvider& provider)
    : _view(view), _provider(provider) {
  provider.OnTotalChangedEvent.Add(this, &CounterPresenter::OnTotalChanged);
  // Nothing is selected yet, so the sum of all counters shows until a setter narrows it.
  Refresh();
}

void CounterPresenter::SetId(std::string id) {
  _id = std::move(id);
  Refresh();
}
void CounterPresenter::SetIds(std::vector<std::string> ids) {
  _ids = std::move(ids);
  Refresh();
}
void CounterPresenter::SetPartlyId(std::string part) {
  _partlyId = std::move(part);
  Refresh();
}
void CounterPresenter::SetPrefixId(std::string prefix) {
  _prefixId = std::move(prefix);
  Refresh();
}
void CounterPresenter::SetCount(int localCount) {
  _localCount = localCount;
  Refresh();
}
void CounterPresenter::Dispose() {
  if (_provider) _provider->OnTotalChangedEvent.Remove(this, &CounterPresenter::OnTotalChanged);
}

int CounterPresenter::Count() const {
  // An empty string means not set. Asking for a single id creates its counter when there is none;
  // the other selections create nothing.
  if (!_id.empty()) return _provider->GetCount(_id);
  if (!_prefixId.empty()) return _provider->GetCountByPrefix(_prefixId);
  if (!_ids.empty()) return _provider->GetCount(_ids);
  if (!_partlyId.empty()) return _provider->GetCountContains(_partlyId);
  return _provider->GetTotalCount();
}

void CounterPresenter::Refresh() {
  // The widget's node can be destroyed while the presenter still listens.
  if (!_view || !_provider) return;
  _count = AddAmount(Count(), _localCount);
  _view->UpdateCounter(_count);
}

}  // namespace state
