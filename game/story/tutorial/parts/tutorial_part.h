#pragma once
// What tutorials are put together from: actions, trackers, statements, ignitors and data providers. Each is a
// component on a node of its own, and content describes it by its kind and its fields:
//
//   { "kind": "WaitTill", "tracker": { "kind": "TimerTracker", "timer": 3 } }
//
// One with a "name" can stand in other places too, as { "use": "ItsName" }. A new kind is a class with Fields, and a
// line in its .cpp file:   static const PartKind<TimerTracker> timer("TimerTracker");

#include <memory>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "engine/data/archive.h"
#include "engine/scene/node.h"

namespace story {

class TutorialPart : public engine::Component {
 public:
  virtual void Fields(engine::Archive&) {}
  virtual void MakeInnerParts() {}  // once its fields are read

 protected:
  // Asks once a frame. Cancelled when the part goes, so that nothing runs on after its scene.
  engine::Task<> Until(std::function<bool()> condition);
  engine::Task<> NextFrame();
};

// A node of this name in the tree that `from` stands in, else anywhere in its scene. When there is none, that is an
// error in the log.
engine::Node* FindNamed(const engine::Node& from, const std::string& name);

// A node, or a component of it. Content gives its name; it is looked for when it is first needed.
template <class T>
class Named {
 public:
  Named() = default;
  Named(T& found) : _found(found) {}

  // Null without a name, and once it has been destroyed.
  T* From(const engine::Component& asking) const {
    if (!_found.IsEmpty() || _name.empty()) return _found.Get();
    engine::Node* node = FindNamed(asking.GetNode(), std::exchange(_name, {}));
    if constexpr (std::is_same_v<T, engine::Node>) {
      _found = node;
    } else if (node) {
      _found = node->Require<T>();
    }
    return _found.Get();
  }

  std::string FromJson(const engine::Json& json) {
    _name = json.AsText();
    return json.IsText() ? "" : "must be the name of a node";
  }
  engine::Json ToJson() const { return _name; }

 private:
  mutable std::string _name;
  mutable engine::Ref<T> _found;
};

// A part as content describes it.
class PartRecipe {
 public:
  struct Kind {
    std::shared_ptr<TutorialPart> (*makeSample)();
    TutorialPart& (*addTo)(engine::Node&);
  };
  static void AddKind(const char* name, Kind kind);

  void Fields(engine::Archive& a);
  // Makes it below the parent, or finds the one that it uses. Null when it is empty.
  TutorialPart* Make(engine::Node& parent) const;

 protected:
  const TutorialPart* Sample() const { return _sample.get(); }
  const std::string& KindName() const { return _kind; }

 private:
  std::string _kind, _name, _use;
  std::shared_ptr<TutorialPart> _sample;  // stands in no scene; it holds the fields
};

template <class T>
struct PartKind {
  explicit PartKind(const char* name) {
    PartRecipe::AddKind(name, {[]() -> std::shared_ptr<TutorialPart> { return std::make_shared<T>(); },
                               [](engine::Node& node) -> TutorialPart& { return node.AddComponent<T>(); }});
  }
};

// A field that holds a part of some family.
template <class T>
class Part : public PartRecipe {
 public:
  void Fields(engine::Archive& a) {
    PartRecipe::Fields(a);
    if (Sample() && !dynamic_cast<const T*>(Sample()))
      a.Report("a \"" + KindName() + "\" does not belong here");
  }
  T* MakeBelow(engine::Node& parent) {
    _made = dynamic_cast<T*>(Make(parent));
    return _made.Get();
  }

  explicit operator bool() const { return bool(_made); }
  T* operator->() const { return &*_made; }

 private:
  engine::Ref<T> _made;
};

}  // namespace story
