#pragma once
// Shows counters on a button. The first selection that is set counts: one id, a beginning, a list of ids, a
// part; without any it shows the sum of all.

#include <string>
#include <vector>

#include "engine/base/event.h"

namespace state {

class CounterWidget;
class CountersProvider;

class CounterPresenter : public engine::Tracked {
 public:
  CounterPresenter(CounterWidget& view, CountersProvider& provider);

  void SetId(std::string id);
  void SetIds(std::vector<std::string> ids);
  void SetPartlyId(std::string part);
  void SetPrefixId(std::string prefix);
  void SetCount(int localCount);  // added on top
  void Dispose();

 private:
  void OnTotalChanged(int) { Refresh(); }
  void Refresh();
  int Count() const;

  engine::Ref<CounterWidget> _view;
  engine::Ref<CountersProvider> _provider;
  int _localCount = 0, _count = 0;
  std::string _id, _prefixId, _partlyId;
  std::vector<std::string> _ids;
};

}  // namespace state
