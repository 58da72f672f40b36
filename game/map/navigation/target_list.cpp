#include "game/map/navigation/target_list.h"

#include <algorithm>

namespace map {

using engine::Node;

TargetList::TargetList(std::string id, Filter filter)
    : Id(std::move(id)),
      _filter(filter ? std::move(filter) : [](const Node& node) { return node.IsActive(); }) {}

const std::shared_ptr<TargetList>& TargetList::Empty() {
  static const std::shared_ptr<TargetList> empty = [] {
    auto list = std::make_shared<TargetList>("empty");
    list->DefaultOptions.Visible = false;
    return list;
  }();
  return empty;
}

void TargetList::AddTarget(Node* target, Options options) {
  AddTargetRaw(target, std::move(options));
  Recount();
}

void TargetList::AddTargetRaw(Node* target, Options options) {
  if (!target || !_filter(*target)) return;
  Remove(target);
  _targets.push_back(
      {target, options ? std::move(options) : std::make_shared<TargetOptions>(DefaultOptions)});
}

bool TargetList::Remove(const Node* target) {
  Entry entry = GetExact(target);
  if (!entry.target) return false;
  std::erase_if(_targets, [&](const Entry& other) { return other.target == target; });
  OnTargetRemoved(entry.target.Get(), *entry.options);
  return true;
}

void TargetList::Release() {
  for (const Entry& entry : std::vector(_targets)) OnTargetRemoved(entry.target.Get(), *entry.options);
  _targets.clear();
  _visibleCount = 0;
}

bool TargetList::SetTargetVisible(const Node* target, bool visible) {
  Entry entry = GetExact(target);
  if (!entry.target || entry.options->Visible == visible) return false;
  entry.options->Visible = visible;
  Recount();
  (visible ? OnTargetShow : OnTargetHide)(entry.target.Get(), *entry.options);
  return true;
}

// Both walk a copy: a listener may change the list.
void TargetList::ShowOnlyWithTag(const std::string& tag) {
  for (const Entry& entry : std::vector(_targets))
    SetTargetVisible(entry.target.Get(), entry.options->Tag == tag);
}

void TargetList::ShowOnly(const Node* target, bool activate) {
  for (const Entry& entry : std::vector(_targets))
    SetTargetVisible(entry.target.Get(), entry.target == target);
  if (activate) Activate(target);
}

bool TargetList::Activate(const Node* target) {
  Entry entry = GetExact(target);
  if (!entry.target || !entry.options->Visible) return false;
  OnTargetActivate(entry.target.Get(), *entry.options);
  return true;
}

TargetList::Entry TargetList::GetExact(const Node* target) const {
  auto found =
      std::ranges::find_if(_targets, [&](const Entry& entry) { return target && entry.target == target; });
  return found != _targets.end() ? *found : Entry();
}

TargetList::Entry TargetList::GetNearest(engine::Vec3 position) {
  _removed.clear();
  std::erase_if(_targets, [this](const Entry& entry) {
    bool isGone = !entry.target || !_filter(*entry.target);
    if (isGone) _removed.push_back(entry.target);
    return isGone;
  });
  Recount();
  std::vector<Entry> visible = GetVisibleTargets();
  auto nearest = std::ranges::min_element(
      visible, {}, [&](const Entry& entry) { return (entry.target->Position() - position).SqrLength(); });
  return nearest != visible.end() ? *nearest : Entry();
}

std::vector<engine::Ref<Node>> TargetList::GetTransforms() const {
  std::vector<engine::Ref<Node>> nodes;
  for (const Entry& entry : _targets) nodes.push_back(entry.target);
  return nodes;
}

std::vector<TargetList::Entry> TargetList::GetVisibleTargets() const {
  std::vector<Entry> visible = _targets;
  std::erase_if(visible, [](const Entry& entry) { return !entry.options->Visible; });
  return visible;
}

void TargetList::Recount() {
  _visibleCount =
      int(std::ranges::count_if(_targets, [](const Entry& entry) { return entry.options->Visible; }));
}

}  // namespace map
