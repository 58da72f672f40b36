#pragma once
// A component gives a node something to do. Override only the callbacks you need: the others cost nothing.
// Order in an object's life: constructor, OnCreated (first time active), OnEnabled, OnStarted (before its first
// frame), then the frame's callbacks, OnDisabled, OnDestroyed. An error that leaves a callback is logged and ends
// only that call.

#include "engine/async/routine.h"
#include "engine/base/object.h"
#include "engine/math/vec.h"

namespace engine {

class Collider;
class Node;
struct Contact;

class Component : public Tracked {
 public:
  Component() = default;
  Component(const Component&) = delete;
  Component& operator=(const Component&) = delete;
  virtual ~Component() = default;

  Node& GetNode() const { return *_node; }
  bool IsEnabled() const { return _enabled; }
  void SetEnabled(bool enabled);
  // Enabled, on an object that is active with all above it.
  bool IsActive() const { return _active; }

  // Ended with the component, or as soon as its node is switched off.
  RoutineHandle StartCoroutine(Routine routine);
  void StopCoroutine(RoutineHandle handle);
  void StopAllCoroutines();

  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  virtual void OnStarted() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}
  virtual void OnUpdate() {}       // every frame
  virtual void OnFixedUpdate() {}  // before every physics step
  virtual void OnAnimate() {}      // every frame: poses the bones
  virtual void OnLateUpdate() {}   // every frame, after animation
  virtual void OnMoved() {}  // the node's world pose changed; only note it here, and read the pose later
  virtual void OnTreeChanged() {}  // the node has another parent or another place among its siblings

  // After a physics step: something solid touches this object (engine/physics/contact.h). They go to the node of
  // the body; without one to the collider's.
  virtual void OnContactEnter(const Contact&) {}
  virtual void OnContactStay(const Contact&) {}
  virtual void OnContactExit(const Contact&) {}  // without points
  // A body or a capsule and a trigger overlap. Both sides are told: the collider's node and its body's.
  virtual void OnTriggerEnter(Collider& /*other*/) {}
  virtual void OnTriggerStay(Collider& /*other*/) {}
  virtual void OnTriggerExit(Collider& /*other*/) {}

  // Lower comes first within each callback of a frame; the same order keeps the order of enabling.
  virtual int UpdateOrder() const { return 0; }

 private:
  friend class Node;
  friend class Physics;
  friend class Ticker;
  friend class Scenes;
  enum Use : unsigned {
    kUpdate = 1,
    kFixedUpdate = 2,
    kAnimate = 4,
    kLateUpdate = 8,
    kMoved = 16,
    kStarted = 32,
    kContact = 64,
    kContactStay = 128,
    kTrigger = 256,
    kTriggerStay = 512,
    kTree = 1024,
  };
  template <class T>
  static constexpr unsigned UsesOf();

  Node* _node = nullptr;
  unsigned _uses = 0;
  bool _enabled = true, _active = false, _created = false, _started = false, _removed = false;
};

template <class T>
constexpr unsigned Component::UsesOf() {
  unsigned uses = 0;
  if (!std::is_same_v<decltype(&T::OnUpdate), void (Component::*)()>) uses |= kUpdate;
  if (!std::is_same_v<decltype(&T::OnFixedUpdate), void (Component::*)()>) uses |= kFixedUpdate;
  if (!std::is_same_v<decltype(&T::OnAnimate), void (Component::*)()>) uses |= kAnimate;
  if (!std::is_same_v<decltype(&T::OnLateUpdate), void (Component::*)()>) uses |= kLateUpdate;
  if (!std::is_same_v<decltype(&T::OnMoved), void (Component::*)()>) uses |= kMoved;
  if (!std::is_same_v<decltype(&T::OnStarted), void (Component::*)()>) uses |= kStarted;
  using OnContact = void (Component::*)(const Contact&);
  if (!std::is_same_v<decltype(&T::OnContactEnter), OnContact>) uses |= kContact;
  if (!std::is_same_v<decltype(&T::OnContactExit), OnContact>) uses |= kContact;
  if (!std::is_same_v<decltype(&T::OnContactStay), OnContact>) uses |= kContactStay;
  using OnTrigger = void (Component::*)(Collider&);
  if (!std::is_same_v<decltype(&T::OnTriggerEnter), OnTrigger>) uses |= kTrigger;
  if (!std::is_same_v<decltype(&T::OnTriggerExit), OnTrigger>) uses |= kTrigger;
  if (!std::is_same_v<decltype(&T::OnTriggerStay), OnTrigger>) uses |= kTriggerStay;
  if (!std::is_same_v<decltype(&T::OnTreeChanged), void (Component::*)()>) uses |= kTree;
  return uses;
}

}  // namespace engine
