/*
 * Turns parts described in content into components in the scene. Fields looks up the kind and
 * reads its settings into a sample; Make later copies them onto a fresh node, or finds an existing
 * part by name.
 */
#include "game/story/tutorial/parts/tutorial_part.h"

#include <map>

#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"

namespace story {
using engine::Node;
namespace {

std::map<std::string, PartRecipe::Kind>& Kinds() {
  // Built on first use, so kinds can register from static objects in other files, whatever order
  // those are constructed in.
  static std::map<std::string, PartRecipe::Kind> kinds;
  return kinds;
}

}  // namespace

engine::Task<> TutorialPart::Until(std::function<bool()> condition) {
  while (!condition()) co_await NextFrame();
}

engine::Task<> TutorialPart::NextFrame() {
  // Fetched before the wait, because afterwards the part and its node may be gone.
  engine::CancellationToken destroyed = GetNode().DestroyToken();
  co_await engine::NextFrame();
  destroyed.ThrowIfCancelled();
}

Node* FindNamed(const Node& from, const std::string& name) {
  const Node* top = &from;
  while (top->Parent()) top = top->Parent();
  if (Node* near = top->FindBelow(name)) return near;
  for (const auto& root : from.GetScene().Roots()) {
    if (Node* found = root->name == name ? root.get() : root->FindBelow(name)) return found;
  }
  engine::log::Error("[Tutorial] \"{}\" names \"{}\", which is not in the scene.", from.name, name);
  return nullptr;
}

void PartRecipe::AddKind(const char* name, Kind kind) { Kinds()[name] = kind; }

void PartRecipe::Fields(engine::Archive& a) {
  a("kind", _kind)("name", _name)("use", _use);
  if (_kind.empty()) return;
  auto kind = Kinds().find(_kind);
  if (kind == Kinds().end()) return a.Report("there is no kind \"" + _kind + "\"");
  if (a.IsReading()) _sample = kind->second.makeSample();
  _sample->Fields(a);
}

TutorialPart* PartRecipe::Make(Node& parent) const {
  if (!_use.empty()) {
    Node* used = FindNamed(parent, _use);
    return used ? &used->Require<TutorialPart>() : nullptr;
  }
  if (!_sample) return nullptr;
  TutorialPart* part = nullptr;
  Node::Build(_name.empty() ? _kind : _name, &parent, [&](Node& node) {
    part = &Kinds().at(_kind).addTo(node);
    // Writes the sample out and reads it into the new part, so one recipe can make several
    // independent parts.
    engine::Archive::Read(engine::Archive::Write(*_sample), *part, &engine::TheContent());
    part->MakeInnerParts();
  });
  return part;
}

}  // namespace story
