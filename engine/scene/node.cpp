/*
 * Keeps a tree of nodes and decides when their components wake, sleep and end. Changes of activity
 * go through RefreshActive, which works out a node's state from its parent or scene and hands it
 * on to the components, then to the children. Destroy and RemoveComponent only switch off and
 * queue; Scenes::Sweep deletes later. World poses are cached: the setters write local values,
 * Moved marks the nodes below as stale, and World computes again on the next read.
 */
#include "engine/scene/node.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/scene/scene.h"

namespace engine {

// --- component ---------------------------------------------------------------------------------------------------

void Component::SetEnabled(bool enabled) {
  _enabled = enabled;
  // A component that is not attached yet only stores the flag; Attach brings it into effect.
  if (_node) _node->RefreshComponent(*this);
}

RoutineHandle Component::StartCoroutine(Routine routine) {
  return TheRoutines().Start(std::move(routine), this);
}
void Component::StopCoroutine(RoutineHandle handle) { TheRoutines().Stop(handle); }
void Component::StopAllCoroutines() { TheRoutines().StopAll(*this); }

// --- life --------------------------------------------------------------------------------------------------------

Node::Node(std::string name, Scene& scene, Node* parent)
    : name(std::move(name)), _scene(&scene), _parent(parent) {
  // Copied once; a later change of the parent's layer does not follow by itself.
  if (parent) layer = parent->layer;
}

Node::~Node() {
  // The node and all its components have ended their life before the first child or component is
  // deleted.
  EndLife();
  for (auto& component : _components) component->EndLife();
  // Children before components, the last first, so that what was built upon goes last.
  while (!_children.empty()) _children.pop_back();
  while (!_components.empty()) _components.pop_back();
}

Node& Node::Create(std::string name, Node* parent) {
  if (!parent) return Create(std::move(name), Scenes::Current().Active());
  auto& place = parent->_children;
  // The constructor is private, so make_unique cannot be used here.
  place.push_back(std::unique_ptr<Node>(new Node(std::move(name), *parent->_scene, parent)));
  Node& node = *place.back();
  // Under an active parent the node is active from here on, and each component then wakes inside
  // AddComponent.
  node.RefreshActive();
  return node;
}

Node& Node::Create(std::string name, Scene& scene) {
  scene._roots.push_back(std::unique_ptr<Node>(new Node(std::move(name), scene, nullptr)));
  Node& node = *scene._roots.back();
  node.RefreshActive();
  return node;
}

Node& Node::Build(std::string name, Node* parent, const Builder& builder) {
  Node& node = Create(std::move(name), parent);
  node._held = true;
  // Create may have made the node active already; this puts it back to sleep before it has any
  // components to notice.
  node.RefreshActive();
  try {
    builder(node);
  } catch (...) {
    // _held is still set, so nothing half built wakes before the sweep deletes it.
    node.Destroy();
    throw;
  }
  node._held = false;
  node.RefreshActive();
  return node;
}

void Node::SetLayerOfAll(int value) {
  layer = value;
  for (auto& child : _children) child->SetLayerOfAll(value);
}

void Node::Destroy() {
  if (_destroying) return;
  _destroying = true;
  RefreshActive();
  Scenes::Current().Destroy(*this);
}

void Node::SetActive(bool active) {
  if (_activeSelf == active) return;
  _activeSelf = active;
  RefreshActive();
}

void Node::RefreshActive() {
  // The parent's _active already covers everything above it; only a root asks its scene.
  // SetActive(true) below a sleeping parent changes _activeSelf but leaves _active false.
  bool active = _activeSelf && !_held && !_destroying && (_parent ? _parent->_active : _scene->_activated);
  if (active == _active) {
    return;
  }
  // Set before the callbacks run. If one of them switches the node again, the nested call does its
  // full round, and the loops here go on with the newest value, as RefreshComponent and the
  // children read _active afresh.
  _active = active;
  // By index: callbacks may add or remove.
  for (size_t i = 0; i < _components.size(); ++i) RefreshComponent(*_components[i]);
  for (size_t i = 0; i < _children.size(); ++i) _children[i]->RefreshActive();
}

void Node::RefreshComponent(Component& component) {
  bool active = component._enabled && _active && !component._removed;
  // A node that is active creates all its components, also those that are switched off.
  if (_active && !component._created && !component._removed) {
    // Set before the call, so that a nested refresh cannot create it twice.
    component._created = true;
    Guard(name, [&] { component.OnCreated(); });
    // OnCreated may have disabled or removed the component or switched off the node; with the old
    // value it would still be enabled.
    active = component._enabled && _active && !component._removed;
  }
  if (active == component._active) {
    // Coroutines outlive the disabling of their component but not the sleep of their node, so they
    // are stopped here even if the component was off before.
    if (!_active) component.StopAllCoroutines();
    return;
  }
  component._active = active;
  if (active) {
    // Added before the callback, so that a component which disables itself in OnEnabled is found
    // and taken out again.
    Scenes::Current().GetTicker().Add(component);
    Guard(name, [&] { component.OnEnabled(); });
  } else {
    Scenes::Current().GetTicker().Remove(component);
    if (!_active) component.StopAllCoroutines();
    Guard(name, [&] { component.OnDisabled(); });
  }
}

// Children hear of it before their parent, components in the order they were added. Nothing is
// deleted here. Clearing _created keeps OnDestroyed from being sent twice.
void Node::NotifyDestroyed() {
  for (size_t i = 0; i < _children.size(); ++i) _children[i]->NotifyDestroyed();
  for (size_t i = 0; i < _components.size(); ++i) {
    Component& component = *_components[i];
    component.StopAllCoroutines();
    if (component._created) Guard(name, [&] { component.OnDestroyed(); });
    component._created = false;
  }
  // Comes last, while the node and its components still exist, so cancelled tasks can still read
  // them.
  if (_destroyed) _destroyed->Cancel();
}

CancellationToken Node::DestroyToken() {
  if (!_destroyed) _destroyed = std::make_unique<CancellationSource>();
  return _destroyed->Token();
}

void Node::Attach(std::unique_ptr<Component> component, unsigned uses) {
  component->_node = this;
  component->_uses = uses;
  // Bits are only added, never cleared on removal. They serve as a quick test; Moved still checks
  // each component.
  _uses |= uses;
  _components.push_back(std::move(component));
  RefreshComponent(*_components.back());
}

void Node::RemoveComponent(Component& component) {
  if (component._removed) return;
  component._removed = true;
  RefreshComponent(component);
  // RefreshComponent stops coroutines only when the node sleeps, so an active node needs this
  // call.
  component.StopAllCoroutines();
  Scenes::Current().Destroy(component);
}

// --- tree --------------------------------------------------------------------------------------------------------

std::unique_ptr<Node> Node::Detach() {
  // Hands ownership to the caller; dropping the result deletes the node and all below it. It looks
  // in the list named by _parent or _scene, so it must run before either is changed. Neither is
  // reset here.
  auto& place = _parent ? _parent->_children : _scene->_roots;
  auto found = std::find_if(place.begin(), place.end(), [&](auto& node) { return node.get() == this; });
  std::unique_ptr<Node> self = std::move(*found);
  place.erase(found);
  return self;
}

void Node::SetScene(Scene& scene) {
  _scene = &scene;
  for (auto& child : _children) child->SetScene(scene);
}

void Node::SetParent(Node* parent, bool keepWorldPose) {
  if (parent == _parent) return;
  // IsBelow is also true for the node itself, so this covers both itself and its descendants,
  // before anything has changed.
  if (parent && parent->IsBelow(*this)) throw ArgumentError("\"" + name + "\" cannot go below itself.");
  // A copy, as World returns the cache, which is computed anew under the new parent.
  WorldPose world = World();
  std::unique_ptr<Node> self = Detach();
  _parent = parent;
  SetScene(parent ? *parent->_scene : *_scene);
  (parent ? parent->_children : _scene->_roots).push_back(std::move(self));
  if (keepWorldPose) {
    Vec3 above = parent ? parent->Scale() : Vec3::One();
    auto divide = [](float a, float b) { return b == 0 ? 0.0f : a / b; };
    // World scale is the product down the tree, so it is divided by the new parent's: 2 below a
    // parent of 4 becomes 0.5. A parent scale of 0 gives 0 instead of infinity. SetPose then marks
    // the change.
    _localScale = {divide(world.scale.x, above.x), divide(world.scale.y, above.y),
                   divide(world.scale.z, above.z)};
    SetPose(world.position, world.rotation);
  }
  Moved();
  RefreshActive();
  TreeChanged();
}

// Tells this node's own components only, not those of its children.
void Node::TreeChanged() {
  for (size_t i = 0; i < _components.size(); ++i) {
    if (_components[i]->_uses & Component::kTree) _components[i]->OnTreeChanged();
  }
}

void Node::KeepAcrossScenes() {
  // Makes it a root with its world pose kept, so that Detach finds it among the roots of its old
  // scene.
  SetParent(nullptr);
  std::unique_ptr<Node> self = Detach();
  Scene& kept = Scenes::Current().Kept();
  SetScene(kept);
  kept._roots.push_back(std::move(self));
  // The kept scene is activated, so a node from a sleeping scene wakes here.
  RefreshActive();
}

Node& Node::Child(int index) const {
  if (index < 0 || index >= ChildCount())
    throw ArgumentError("\"" + name + "\" has no child " + std::to_string(index) + ".");
  return *_children[size_t(index)];
}

int Node::SiblingIndex() const {
  auto& place = _parent ? _parent->_children : _scene->_roots;
  return int(std::find_if(place.begin(), place.end(), [&](auto& node) { return node.get() == this; }) -
             place.begin());
}

void Node::SetSiblingIndex(int index) {
  auto& place = _parent ? _parent->_children : _scene->_roots;
  std::unique_ptr<Node> self = Detach();
  // The size is taken after the node has left, so the index counts among the others: in a, b, c,
  // moving a to 9 clamps to 2 and gives b, c, a.
  place.insert(place.begin() + Clamp(index, 0, int(place.size())), std::move(self));
  TreeChanged();
}

Node* Node::Find(std::string_view path) const {
  size_t slash = path.find('/');
  std::string_view first = path.substr(0, slash);
  for (auto& child : _children) {
    if (child->name != first) continue;
    if (slash == std::string_view::npos) return child.get();
    // A dead end does not stop the search: of two children named Body, the second is tried if the
    // first has no Head.
    if (Node* found = child->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

Node* Node::FindBelow(std::string_view wanted) const {
  for (auto& child : _children) {
    if (child->name == wanted) return child.get();
    // Depth first: a match deep in the first child wins over a direct second child.
    if (Node* found = child->FindBelow(wanted)) return found;
  }
  return nullptr;
}

bool Node::IsBelow(const Node& other) const {
  for (const Node* node = this; node; node = node->_parent) {
    if (node == &other) return true;
  }
  return false;
}

void Node::Visit(const std::function<bool(const Node&)>& visitor) const {
  if (!visitor(*this)) return;
  for (auto& child : _children) child->Visit(visitor);
}

// --- pose --------------------------------------------------------------------------------------------------------

const Node::WorldPose& Node::World() const {
  if (_stale) {
    _stale = false;
    if (_parent) {
      // The parent is brought up to date first, so a fresh node has only fresh ancestors; the
      // early return in Moved relies on that.
      const WorldPose& above = _parent->World();
      // Scaled, turned, then shifted: local (0, 0, 1) below a parent at (10, 0, 0), turned 90
      // degrees about y and scaled by 2, becomes (0, 0, 2), then (2, 0, 0), then (12, 0, 0).
      _world.position = above.position + above.rotation * (above.scale * _localPosition);
      _world.rotation = above.rotation * _localRotation;
      _world.scale = above.scale * _localScale;
    } else {
      _world = {_localPosition, _localRotation, _localScale};
    }
  }
  return _world;
}

// Those below a stale node are stale already and have been told.
void Node::Moved() {
  if (_stale) return;
  _stale = true;
  // Several moves without a read of World in between give one OnMoved.
  if (_uses & Component::kMoved) {
    for (auto& component : _components) {
      if (component->_uses & Component::kMoved) component->OnMoved();
    }
  }
  for (auto& child : _children) child->Moved();
}

void Node::SetLocalPosition(Vec3 position) { _localPosition = position, Moved(); }
void Node::SetLocalRotation(const Quat& rotation) { _localRotation = rotation.Normalized(), Moved(); }
void Node::SetLocalScale(Vec3 scale) { _localScale = scale, Moved(); }
void Node::SetLocalPose(Vec3 position, const Quat& rotation) {
  // Written directly, so that the one Moved that follows finds both values in place.
  _localPosition = position;
  SetLocalRotation(rotation);
}

void Node::SetPosition(Vec3 position) { SetLocalPosition(_parent ? _parent->ToLocal(position) : position); }
void Node::SetRotation(const Quat& rotation) {
  // World rotation is parent times local, so the parent's inverse goes on the left.
  SetLocalRotation(_parent ? _parent->Rotation().Inverse() * rotation : rotation);
}
void Node::SetPose(Vec3 position, const Quat& rotation) {
  _localPosition = _parent ? _parent->ToLocal(position) : position;
  SetRotation(rotation);
}

Vec3 Node::ToWorld(Vec3 point) const {
  const WorldPose& world = World();
  return world.position + world.rotation * (world.scale * point);
}
Vec3 Node::ToLocal(Vec3 point) const {
  const WorldPose& world = World();
  // Undoes ToWorld in reverse order: shift, turn, scale. An axis scaled to 0 cannot be undone and
  // gives 0.
  Vec3 turned = world.rotation.Inverse() * (point - world.position);
  auto divide = [](float a, float b) { return b == 0 ? 0.0f : a / b; };
  return {divide(turned.x, world.scale.x), divide(turned.y, world.scale.y), divide(turned.z, world.scale.z)};
}
void Node::LookAt(Vec3 point, Vec3 up) { SetRotation(Quat::LookRotation(point - Position(), up)); }

}  // namespace engine
