#pragma once
// Events: any number of listeners, called at once and in the order in which they subscribed.
//
//   Event<int> OnChanged;
//   shop.OnChanged.Add(this, &Screen::Refresh);       // Screen is a Tracked (every component is)
//   shop.OnChanged.Remove(this, &Screen::Refresh);
//   shop.OnChanged(5);
//
// A raise calls those who were subscribed when it began: one removed meanwhile is still called, one added is not.
// A listener whose owner has died is never called. An error of a listener stops the raise and reaches the raiser.
// An owner who subscribes again and again and never leaves is told in the log.

#include <algorithm>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/object.h"

namespace engine {

void ReportRepeatedListener(const std::type_info& callback);

template <class... Args>
class Event {
 public:
  using Callback = std::function<void(Args...)>;

  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  template <class Owner, class Class, class... Params>
  void Add(Owner* owner, void (Class::*method)(Params...)) {
    static_assert(std::is_base_of_v<Tracked, Owner>, "A listener's class derives from engine::Tracked.");
    Class* object = owner;
    Insert({IdentityOf(owner, method), owner->Life(),
            [object, method](Args... args) { (object->*method)(args...); }});
  }
  // Takes out the last subscription of this owner and method; without one nothing happens.
  template <class Owner, class Class, class... Params>
  void Remove(Owner* owner, void (Class::*method)(Params...)) {
    Erase(IdentityOf(owner, method), false);
  }
  // A callback of its own. It ends with its owner or by its number.
  template <class Work>
    requires(!std::is_member_function_pointer_v<Work>)
  int Add(const Tracked* owner, Work callback) {
    Identity id;
    id.number = ++_lastNumber;
    Insert({id, owner->Life(), Callback(std::move(callback))});
    return id.number;
  }
  int Add(Callback callback) {
    Identity id;
    id.number = ++_lastNumber;
    Insert({id, {}, std::move(callback)});
    return id.number;
  }
  void Remove(int number) {
    Identity id;
    id.number = number;
    Erase(id, false);
  }
  void Clear() { _listeners.reset(); }
  bool IsEmpty() const { return Count() == 0; }
  int Count() const {
    int count = 0;
    if (_listeners) {
      for (const Listener& listener : *_listeners) count += listener.IsThere();
    }
    return count;
  }

  void operator()(Args... args) {
    std::shared_ptr<std::vector<Listener>> now = _listeners;
    if (!now) return;
    // From here on the event itself may be gone: a listener can end its owner.
    for (const Listener& listener : *now) {
      if (listener.IsThere()) listener.callback(args...);
    }
  }

 protected:
  struct Identity {
    const void* owner = nullptr;
    char method[16] = {};
    int number = 0;
    bool operator==(const Identity& o) const {
      return owner == o.owner && number == o.number && std::memcmp(method, o.method, sizeof method) == 0;
    }
  };
  struct Listener {
    Identity id;
    Life life;  // empty: lives as long as the event
    Callback callback;
    bool IsThere() const { return life.IsEmpty() || life.IsAlive(); }
    bool Repeats(const Listener& other) const {
      return !life.IsEmpty() && life == other.life &&
             !std::memcmp(id.method, other.id.method, sizeof id.method) &&
             callback.target_type() == other.callback.target_type();
    }
  };

  template <class Owner, class Method>
  static Identity IdentityOf(Owner* owner, Method method) {
    static_assert(sizeof method <= sizeof Identity::method);
    Identity id;
    id.owner = static_cast<const Tracked*>(owner);
    std::memcpy(id.method, &method, sizeof method);
    return id;
  }
  void Insert(Listener listener) {
    Change([&](auto& all) {
      std::erase_if(all, [](const Listener& other) { return !other.IsThere(); });
      const auto repeats =
          std::ranges::count_if(all, [&](const Listener& other) { return listener.Repeats(other); });
      if (repeats == kMostRepeats) ReportRepeatedListener(listener.callback.target_type());
      all.push_back(std::move(listener));
    });
  }
  void Erase(const Identity& id, bool every) {
    if (!_listeners) return;
    Change([&](auto& all) {
      for (size_t i = all.size(); i-- > 0;) {
        if (!(all[i].id == id)) continue;
        all.erase(all.begin() + long(i));
        if (!every) break;
      }
    });
  }

 private:
  static constexpr int kMostRepeats = 24;  // a list may subscribe for each of its rows

  // A raise that is under way keeps the list as it was.
  template <class Work>
  void Change(Work work) {
    auto next = _listeners && _listeners.use_count() == 1 ? _listeners
                : _listeners ? std::make_shared<std::vector<Listener>>(*_listeners)
                             : std::make_shared<std::vector<Listener>>();
    work(*next);
    _listeners = std::move(next);
  }

  std::shared_ptr<std::vector<Listener>> _listeners;
  int _lastNumber = 0;
};

// A channel of the game-wide hub: Remove takes out every subscription of the listener, not only the last.
template <class... Args>
class Channel : public Event<Args...> {
 public:
  using Event<Args...>::Remove;
  template <class Owner, class Class, class... Params>
  void Remove(Owner* owner, void (Class::*method)(Params...)) {
    this->Erase(this->IdentityOf(owner, method), true);
  }
};

}  // namespace engine
