/*
 * Writes events to the journal for the second back-end and holds them in _eventsFb until the
 * module is ready and available. The constructor asks the module to call SendEnqueue at that
 * moment; from then on LogEvent writes directly.
 */
#include "game/services/outside/firebase_analytics_provider.h"

#include "engine/data/json.h"
#include "game/services/journal.h"
#include "game/services/outside/firebase_module.h"

namespace services {

FirebaseAnalyticsProvider::FirebaseAnalyticsProvider(FirebaseModule& firebaseModule, Journal& journal)
    : _firebaseModule(firebaseModule), _journal(journal) {
  // The module may keep this callback longer than the provider lives, hence the checked reference.
  // If the module is ready already, the callback can run inside this constructor.
  _firebaseModule.OnReady([self = engine::Ref(*this)] {
    if (self) self->SendEnqueue();
  });
}

void FirebaseAnalyticsProvider::LogEvent(const Event& ev) {
  {
    std::lock_guard lock(_mutex);
    if (!_firebaseModule.IsAvailable() || !_firebaseModule.IsReady()) {
      _eventsFb.push_back(ev);
      return;
    }
  }
  SendMessageFb(ev);
}

void FirebaseAnalyticsProvider::SendEnqueue() {
  // LogEvent checks and queues under the same lock, so no event can slip into the list between the
  // loop and the clearing.
  std::lock_guard lock(_mutex);
  for (const Event& ev : _eventsFb) SendMessageFb(ev);
  _eventsFb.clear();
}

void FirebaseAnalyticsProvider::SendMessageFb(const Event& ev) {
  engine::Json all = engine::Json::Map();
  auto add = [&](const Param& param) {
    switch (param.ParameterType) {
      case EventParamType::Long:
        all.Set(param.ParameterName, param.LongValue);
        break;
      case EventParamType::Int:
        all.Set(param.ParameterName, int64_t(param.IntValue));
        break;
      case EventParamType::Double:
        all.Set(param.ParameterName, param.DoubleValue);
        break;
      default:
        all.Set(param.ParameterName, param.StringValue);
    }
  };
  if (ev.ParamSource == ParamSource::One) add(ev.Parameter);
  if (ev.ParamSource == ParamSource::Array) {
    for (const Param& param : ev.Parameters) add(param);
  }
  // An event with no parameters gets an empty text, while an array source with no items still
  // writes an empty map, {}.
  _journal.Write(Journal::Firebase, "LogEvent", ev.Name,
                 ev.ParamSource == ParamSource::None ? "" : all.Write());
}

}  // namespace services
