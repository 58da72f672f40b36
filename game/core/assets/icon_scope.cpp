#include "game/core/assets/icon_scope.h"

#include <algorithm>
#include <utility>

#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/assets/atlas_provider.h"

namespace core {

using engine::Sprite;
using engine::Task;
using engine::TheContent;

namespace {

engine::Ref<AtlasProvider> atlases;

// At hand without a load: held directly, or in an atlas of the start.
const Sprite* AtHand(const IconSource& icon) {
  if (icon.IsDirect()) return icon.Sprite.Get();
  if (icon.Reference.part.empty() || !atlases) return nullptr;
  return atlases->TryGetSprite(icon.Reference.key, icon.Reference.part);
}

// Ends with the load, or as soon as one of the tokens is cancelled.
Task<> EndOf(engine::ContentHandleBase handle, engine::CancellationToken first,
             engine::CancellationToken second) {
  engine::TaskSource<> end;
  std::function<void()> finish = [end]() mutable { end.TryFinish(); };
  int firstNumber = first.Register(finish), secondNumber = second.Register(finish);
  handle.OnCompleted(finish);
  co_await end.Task();
  first.Unregister(firstNumber);
  second.Unregister(secondNumber);
}

// Others who wait for the same load still read its error in this frame.
Task<> ReleaseInNextFrame(engine::ContentHandleBase handle) {
  co_await engine::NextFrame();
  TheContent().Release(handle);
}

}  // namespace

void IconScope::UseAtlases(AtlasProvider* provider) { atlases = provider; }

IconScope::IconScope(std::string name, engine::Ref<engine::Node> loadingIndicator)
    : _name(std::move(name)), _loadingIndicator(loadingIndicator) {}

IconScope::~IconScope() { Dispose(); }

// --- loading -----------------------------------------------------------------------------------------------

Task<const Sprite*> IconScope::Load(IconSource icon, engine::CancellationToken token) {
  const Sprite* atHand = AtHand(icon);
  if (atHand || !icon.HasReference()) return Task<const Sprite*>::Done(atHand);
  std::string key = icon.Key();
  Entry& entry = _entries[key];
  ++entry.RefCount;
  if (!entry.Handle.IsValid()) entry.Handle = TheContent().Load(icon.Reference);
  return Await(this, std::move(key), entry.Handle, std::move(token));
}

Task<const Sprite*> IconScope::Await(engine::Ref<IconScope> self, std::string key, Handle handle,
                                     engine::CancellationToken token) {
  if (!handle.IsDone()) {
    int generation = self->_generation;
    engine::CancellationToken own = self->_cts.Token();
    self->BeginPending();
    co_await EndOf(handle, own, token);
    if (!self || self->_generation != generation) co_return nullptr;
    self->EndPending();
    if (token.IsCancelled()) co_return nullptr;
  }
  if (handle.IsFailed()) self->Fail(key, handle);
  co_return self->IsCurrent(key, handle) ? handle.Result() : nullptr;
}

bool IconScope::IsCurrent(const std::string& key, const Handle& handle) const {
  auto entry = _entries.find(key);
  return handle.IsValid() && entry != _entries.end() && entry->second.Handle == handle;
}

// The next one who wants this icon tries again.
void IconScope::Fail(const std::string& key, const Handle& handle) {
  engine::log::Warning("[IconScope] Failed to load icon {}: {}", key, engine::MessageOf(handle.Error()));
  if (!IsCurrent(key, handle)) return;
  _entries[key].Handle = {};
  ReleaseInNextFrame(handle).Forget();
}

const Sprite* IconScope::GetLoaded(const IconSource& icon) const {
  if (const Sprite* atHand = AtHand(icon)) return atHand;
  auto entry = _entries.find(icon.Key());
  return entry == _entries.end() ? nullptr : entry->second.Handle.Result();
}

void IconScope::Release(const IconSource& icon) {
  auto entry = _entries.find(icon.Key());
  if (entry == _entries.end() || --entry->second.RefCount > 0) return;
  TheContent().Release(entry->second.Handle);
  _entries.erase(entry);
}

void IconScope::Dispose() {
  ++_generation;
  _cts.Renew();
  for (auto& [key, entry] : std::exchange(_entries, {})) TheContent().Release(entry.Handle);
  _bindVersions.clear();
  _pending = 0;
  HideIndicator();
}

// --- images ------------------------------------------------------------------------------------------------

void IconScope::Bind(engine::Ref<engine::Image> image, const IconSource& icon, OnLoaded onLoaded) {
  if (!image) return;
  if (_bindVersions.size() >= _pruneThreshold) Prune();
  int version = ++_bindVersions[image];
  if (icon.IsDirect() || icon.IsEmpty()) {
    image->SetSprite(icon.Sprite.Get());
    image->SetEnabled(icon.IsDirect());
    if (icon.IsDirect() && onLoaded) onLoaded(*image);
    return;
  }
  image->SetEnabled(false);
  BindLoaded(this, image, version, icon, std::move(onLoaded)).Forget();
}

Task<> IconScope::BindLoaded(engine::Ref<IconScope> self, engine::Ref<engine::Image> image, int version,
                             IconSource icon, OnLoaded onLoaded) {
  int generation = self->_generation;
  Task<const Sprite*> loading = self->Load(icon);
  const Sprite* sprite = co_await loading;
  if (!self || self->_generation != generation || !image || self->_bindVersions[image] != version) co_return;
  image->SetSprite(sprite);
  image->SetEnabled(sprite != nullptr);
  if (sprite && onLoaded) onLoaded(*image);
}

void IconScope::Prune() {
  std::erase_if(_bindVersions, [](auto& entry) { return !entry.first.IsAlive(); });
  _pruneThreshold = std::max(MinPruneThreshold, _bindVersions.size() * 2);
}

// --- the loading indicator ---------------------------------------------------------------------------------

void IconScope::BeginPending() {
  if (_pending++ == 0 && _loadingIndicator) ShowIndicator(this, ++_indicatorRequest).Forget();
}

void IconScope::EndPending() {
  if (--_pending == 0) HideIndicator();
}

void IconScope::HideIndicator() {
  ++_indicatorRequest;
  if (_loadingIndicator) _loadingIndicator->SetActive(false);
}

Task<> IconScope::ShowIndicator(engine::Ref<IconScope> self, int request) {
  co_await engine::Delay(IndicatorDelay, engine::TimeKind::Unscaled, self->_cts.Token());
  if (self && self->_indicatorRequest == request && self->_loadingIndicator) {
    self->_loadingIndicator->SetActive(true);
  }
}

// --- how long a screen took --------------------------------------------------------------------------------

Task<> IconScope::WhenIdle(engine::CancellationToken token) {
  engine::Ref<IconScope> self(this);
  while (self && self->_pending > 0 && !token.IsCancelled()) {
    co_await engine::NextFrame();
    token.ThrowIfCancelled();
  }
}

void IconScope::MarkOpened() {
  if (!_name.empty()) Report(this, ++_openRequest).Forget();
}

Task<> IconScope::Report(engine::Ref<IconScope> self, int request) {
  double start = engine::TheClock().RealTime();
  engine::CancellationToken token = self->_cts.Token();
  co_await engine::EndOfFrame();
  token.ThrowIfCancelled();
  if (!self) co_return;
  size_t atOpen = self->_entries.size();
  co_await self->WhenIdle(token);
  if (!self || self->_openRequest != request) co_return;
  engine::log::Info("[IconScope] {0} open->icons bound {1:.0f} ms, handles {2}->{3}", self->_name,
                    (engine::TheClock().RealTime() - start) * 1000, atOpen, self->_entries.size());
}

}  // namespace core
