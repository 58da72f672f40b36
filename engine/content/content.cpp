/*
 * Finds assets, templates and scenes by key and runs loads as operations that handles watch.
 * Registrations fill three process-wide tables, Index turns the JSON files into entries, and
 * FindAsset makes an asset out of its entry at the first request. Loads by handle go through
 * NewOperation and Run, which waits, does the work, records the outcome and only then wakes those
 * who wait. Release and Run share the duty of dropping a scene that nobody will show, depending on
 * which comes last.
 */
#include "engine/content/content.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/parts.h"
#include "engine/scene/scene.h"

namespace engine {
namespace {

// The tables are local statics because the registering macros run during static initialization,
// whose order across .cpp files isn't fixed. Each table is thus built at its first use.
std::map<std::string, AssetTypes::Factory>& Types() {
  static std::map<std::string, AssetTypes::Factory> types;
  return types;
}
std::map<std::string, Template::Builder>& Templates() {
  static std::map<std::string, Template::Builder> templates;
  return templates;
}
std::map<std::string, SceneBuilder>& SceneBuilders() {
  static std::map<std::string, SceneBuilder> scenes;
  return scenes;
}

}  // namespace

void AssetTypes::Add(const char* name, Factory factory) {
  std::string plain(name);
  // For "core::WorkerSettings" the last colon is at 5, so the name becomes "WorkerSettings". Types
  // that differ only in their namespace therefore clash, and the first one stays.
  if (size_t colon = plain.rfind(':'); colon != std::string::npos) plain = plain.substr(colon + 1);
  if (!Types().emplace(plain, factory).second)
    log::Error("[Content] Two types of asset are called {}.", plain);
}
AssetTypes::Factory AssetTypes::Find(const std::string& name) {
  auto found = Types().find(name);
  return found == Types().end() ? nullptr : found->second;
}

// The constructor of Content copies these into its entries, so a template must be added before
// that. Scenes are looked up at each load instead.
void Content::AddTemplate(const char* key, Template::Builder builder) {
  Templates()[key] = std::move(builder);
}
void Content::AddScene(const char* key, SceneBuilder builder) { SceneBuilders()[key] = builder; }

void LoadedScene::Activate() {
  // Does nothing when the scene is gone or already shown, so a second call does no harm.
  if (!scene || scene->IsActivated()) return;
  if (replaces) {
    Scenes::Current().Replace(*scene);
  } else {
    Scenes::Current().Show(*scene);
  }
}

struct Content::Inside {
  // An entry goes from json without an asset to an asset without json. One with a fault may still
  // hold its asset, so test `fault` before using it. An empty `file` marks a template from the
  // code.
  struct Entry {
    std::string file, type;
    Json json;
    std::unique_ptr<Asset> asset;
    std::string fault;  // for which it can't be used
  };
  std::map<std::string, Entry> entries;
  std::vector<std::string> problems;
  std::map<std::string, std::string> failing;
  std::map<std::string, int> delays;
  bool isCheckingAll = false;
  Task<> indexing;
  bool indexed = false;

  // Whether one would take the values that it leaves out from itself, by way of others or not.
  bool IsLikeItself(const std::string& key) const {
    const std::string* next = &key;
    // The bound ends a walk that falls into a ring without `key`: with a like b, b like c and c
    // like b, the walk from a goes b, c, b and gives false after three steps, while the walk from
    // b comes back to b and gives true.
    for (size_t steps = 0; steps < entries.size(); ++steps) {
      auto found = entries.find(*next);
      const Json* like = found == entries.end() ? nullptr : found->second.json.Find("like");
      if (!like) return false;
      next = &like->AsText();
      if (*next == key) return true;
    }
    return false;
  }
  void Report(std::string problem) {
    log::Warning("[Content] {}", problem);
    problems.push_back(std::move(problem));
  }
};

Content::Content(std::string folder) : _folder(std::move(folder)), _in(std::make_unique<Inside>()) {
  // Templates have their asset from the start, so FindAsset never looks for a factory or json for
  // them.
  for (auto& [key, builder] : Templates()) {
    auto& entry = _in->entries[key];
    entry.type = "Template";
    entry.asset = std::make_unique<Template>(builder);
    entry.asset->_key = key;
  }
}
Content::~Content() = default;

// Reads every file; done once, by Initialize or by the first who asks.
void Content::Index() {
  if (_in->indexed) return;
  // Set before the reading, so the files are gone through once even if some of them fail.
  _in->indexed = true;
  namespace fs = std::filesystem;
  std::vector<fs::path> files;
  std::error_code error;
  for (auto it = fs::recursive_directory_iterator(_folder, error);
       !error && it != fs::recursive_directory_iterator(); it.increment(error)) {
    if (it->is_regular_file() && it->path().extension() == ".json") files.push_back(it->path());
  }
  if (error) _in->Report(_folder + ": " + error.message());
  // The order of a directory walk is unspecified. Sorting decides which of two equal keys comes
  // first and keeps the order of the reports steady.
  std::sort(files.begin(), files.end());
  for (const fs::path& path : files) {
    std::string file = path.lexically_relative(_folder).string();
    Json json;
    try {
      json = Json::Parse(ReadText(file));
    } catch (const Error& why) {
      _in->Report(file + ": " + why.what());
      continue;
    }
    for (auto& [type, assets] : json.Members()) {
      // Other kinds of files (words, maps of the city) have readers of their own.
      if (!assets.IsMap()) continue;
      if (!AssetTypes::Find(type)) {
        _in->Report(file + ": there is no type of asset \"" + type + "\"");
        continue;
      }
      for (auto& [key, fields] : assets.Members()) {
        // The first holder of a key keeps it, and a template from the code comes before any file.
        auto [place, isNew] = _in->entries.try_emplace(key);
        if (!isNew) {
          _in->Report(file + ": the key \"" + key + "\" stands in " +
                      (place->second.file.empty() ? "the code" : place->second.file) + " too");
          continue;
        }
        place->second.file = file;
        place->second.type = type;
        place->second.json = std::move(fields);
      }
    }
  }
}

ContentHandleBase Content::Initialize() {
  ContentHandleBase handle = NewOperation("content");
  // Run waits before this work begins. Should someone ask for an asset meanwhile, Index runs right
  // then and finds nothing left to do here.
  Run(handle._operation, [this]() -> Task<> {
    Index();
    return Task<>::Done();
  }).Forget();
  return handle;
}

Asset* Content::FindAsset(const std::string& key) {
  Index();
  // "atlas#coin" finds the asset "atlas" and asks it for its part "coin". A whole that has no
  // parts gives null.
  if (size_t mark = key.find('#'); mark != std::string::npos) {
    auto* whole = dynamic_cast<AssetParts*>(FindAsset(key.substr(0, mark)));
    return whole ? whole->FindPart(key.substr(mark + 1)) : nullptr;
  }
  auto found = _in->entries.find(key);
  if (found == _in->entries.end()) return nullptr;
  Inside::Entry& entry = found->second;
  if (!entry.fault.empty()) return nullptr;
  // May hand out an asset whose fields are still being read, when a ring of references leads back
  // to it.
  if (entry.asset) return entry.asset.get();
  // The factory can't be null here, because Index admits only entries of known types.
  entry.asset =
      AssetTypes::Find(entry.type)();  // before its fields: assets may refer to each other in a ring
  Asset* asset = entry.asset.get();
  asset->_key = key;
  // Has to come before the json is dropped below, since the walk follows the "like" texts in it.
  if (_in->IsLikeItself(key)) {
    _in->Report(entry.file + ": " + key + ".like: leads back to \"" + key + "\" itself");
    entry.json.Set("like", "");
  }
  std::vector<Archive::Problem> problems;
  // The result is the index in `problems` of the one that makes the asset unusable, or negative
  // when there is none. The other problems are reported but leave it usable.
  const int fault = Archive::Read(entry.json, *asset, this, &problems, key);
  auto full = [&](const Archive::Problem& problem) {
    return entry.file + ": " + problem.where + ": " + problem.what;
  };
  for (auto& problem : problems) _in->Report(full(problem));
  entry.json = Json();
  if (fault >= 0) {  // it stays in memory: those in a ring with it have it already
    entry.fault = full(problems[size_t(fault)]);
    return nullptr;
  }
  // Runs only for an asset without a fault. What Check reports or throws goes into the problems,
  // and the asset is still handed out.
  try {
    asset->Check([&](std::string what) { _in->Report(entry.file + ": " + key + ": " + what); });
  } catch (const Error& error) {
    _in->Report(entry.file + ": " + key + ": " + error.what());
  }
  return asset;
}

bool Content::HasContent(const std::string& key) {
  Index();
  // Outside CheckAll a part counts as present when its whole does, so a wrong part name shows only
  // when the part is asked for or in CheckAll.
  if (const size_t mark = key.find('#'); mark != std::string::npos) {
    // Parts are large, and read when they are shown.
    return _in->isCheckingAll ? FindAsset(key) != nullptr : HasContent(key.substr(0, mark));
  }
  std::error_code error;  // a text may be too long for a path
  return _in->entries.contains(key) || SceneBuilders().contains(key) ||
         std::filesystem::exists(_folder + "/" + key, error);
}

std::string Content::WhyMissing(const std::string& key) {
  // Without a '#', find gives npos and substr keeps the whole key. A part thus shares the fault of
  // its whole.
  auto found = _in->entries.find(key.substr(0, key.find('#')));
  return found == _in->entries.end() ? std::string() : found->second.fault;
}

// The order matters: FindAsset gives null for a faulty asset too, so the fault is asked for first.
// An asset that is found after that can only have failed the caller's test of its type.
void Content::ThrowMissing(const std::string& key) {
  const std::string why = WhyMissing(key);
  if (!why.empty()) throw ContentError("The content \"" + key + "\" can't be used: " + why);
  if (FindAsset(key)) throw ContentError("The content \"" + key + "\" is of another type.");
  throw ContentError("There is no content \"" + key + "\".");
}

std::vector<std::string> Content::AssetKeys() {
  Index();
  std::vector<std::string> keys;
  for (auto& [key, entry] : _in->entries) keys.push_back(key);
  return keys;
}

std::string Content::ReadText(const std::string& path) const {
  std::ifstream file(_folder + "/" + path, std::ios::binary);
  std::ostringstream text;
  text << file.rdbuf();
  // An empty file sets failbit on `text` because nothing was inserted, so only bad() is asked
  // there, and the result is an empty text.
  if (!file || text.bad()) throw IoError("The content file " + path + " cannot be read.");
  return text.str();
}

// While the flag is set, HasContent really looks up parts. Assets read earlier aren't read again,
// so a second call doesn't repeat their problems.
std::vector<std::string> Content::CheckAll() {
  _in->isCheckingAll = true;
  for (const std::string& key : AssetKeys()) FindAsset(key);
  _in->isCheckingAll = false;
  return _in->problems;
}

// The handle copies the version of the operation and is valid as long as the two agree. The
// operation starts with one user, which is the caller.
ContentHandleBase Content::NewOperation(std::string key) {
  ContentHandleBase handle;
  handle._operation = std::make_shared<detail::ContentOperation>();
  handle._operation->key = std::move(key);
  handle._version = handle._operation->version;
  return handle;
}

void Content::Trace(const detail::ContentOperation& operation, bool ended) const {
  // Doesn't index by itself, so an asset from a file has an empty kind until the files have been
  // read.
  if (!trace) return;
  auto entry = _in->entries.find(operation.key);
  std::string kind = SceneBuilders().contains(operation.key) ? "Scene"
                     : entry == _in->entries.end()           ? ""
                                                             : entry->second.type;
  trace(&operation, operation.key, kind, ended);
}

// Includes templates and also assets with a fault, which FindAsset would refuse.
std::vector<Asset*> Content::Loaded() const {
  std::vector<Asset*> all;
  for (auto& [key, entry] : _in->entries) {
    if (entry.asset) all.push_back(entry.asset.get());
  }
  return all;
}

// Both parameters are values so that they live in the coroutine's frame: the caller is long gone
// when the work runs, and the work may use a bare pointer to the operation.
Task<> Content::Run(std::shared_ptr<detail::ContentOperation> operation, std::function<Task<>()> work) {
  TaskSource<> end;
  operation->end = end.Task();
  Trace(*operation, false);
  try {
    auto delay = _in->delays.find(operation->key);
    // One frame unless DelayLoadsOf set another number, which is read here and so must be set
    // before the load begins.
    int frames = delay == _in->delays.end() ? 1 : delay->second;
    for (int i = 0; i < frames; ++i) co_await NextFrame();
    // Looked up after the wait, so a failure that is set while the load waits still counts.
    if (auto failing = _in->failing.find(operation->key); failing != _in->failing.end()) {
      throw ContentError(failing->second);
    }
    co_await work();
  } catch (...) {
    operation->error = std::current_exception();
  }
  operation->percent = 1;
  // Set before the end is announced below, so that callbacks and waiters already see the handle as
  // done.
  operation->done = true;
  // When the last user left during the load, Release left the scene alone; it is dropped here, as
  // is one whose filling failed.
  if (operation->error || operation->users <= 0) DropScene(*operation);
  Trace(*operation, true);
  if (operation->error) {
    // The handle tells of it; whoever asks for the end gets the error.
    end.TryFail(operation->error);
    (void)operation->end.Error();
  } else {
    end.TryFinish();
  }
}

ContentHandleBase Content::StartLoad(std::vector<std::string> keys, bool (*isRightType)(Asset*)) {
  // A load of several keys has no key of its own, so a failure or delay set for one of them
  // doesn't touch it.
  ContentHandleBase handle = NewOperation(keys.size() == 1 ? keys.front() : std::string());
  auto* operation = handle._operation.get();
  Run(handle._operation, [this, operation, keys, isRightType]() -> Task<> {
    // The assets stand in the order of the keys. One bad key fails the whole load, and the handle
    // then gives no results even for those found before it.
    for (const std::string& key : keys) {
      Asset* asset = FindAsset(key);
      if (!asset || !isRightType(asset)) ThrowMissing(key);
      operation->assets.push_back(asset);
    }
    return Task<>::Done();
  }).Forget();
  return handle;
}

ContentHandle<Node> Content::Instantiate(const std::string& key, const Placement& placement) {
  ContentHandleBase handle = NewOperation(key);
  auto* operation = handle._operation.get();
  // A Ref, because the parent may be destroyed before the work runs. An empty Ref means that no
  // parent was given, one that is set but not alive that it is gone.
  Ref<Node> parent(placement.parent);
  Placement place = placement;
  Run(handle._operation, [this, operation, parent, place]() -> Task<> {
    auto* found = Find<Template>(operation->key);
    if (!found) throw ContentError("There is no template \"" + operation->key + "\".");
    if (operation->users == 0) return Task<>::Done();  // given back meanwhile
    if (!parent.IsEmpty() && !parent) throw ContentError("The place for \"" + operation->key + "\" is gone.");
    Node& node = Node::Build(operation->key, parent.Get(), [&](Node& made) {
      // `place.parent` serves only as a yes or no here; the node itself is reached through the
      // Ref. The pose is set before the builder runs, so the builder can rely on it.
      if (place.parent && !place.inWorldSpace) {
        made.SetLocalPose(place.pose.position, place.pose.rotation);
      } else {
        made.SetPose(place.pose.position, place.pose.rotation);
      }
      found->build(made);
    });
    operation->instance = &node;
    return Task<>::Done();
  }).Forget();
  return As<ContentHandle<Node>>(handle);
}

namespace {
// A function of its own with parameters by value, so that the coroutine's frame holds the scene's
// Ref and the operation until the builder is through.
Task<> FillScene(SceneBuilder builder, Ref<Scene> scene,
                 std::shared_ptr<detail::ContentOperation> operation) {
  SceneProgress progress = [operation](float share) { operation->percent = share; };
  Task<> filling = builder(*scene, progress);
  co_await filling;
}
}  // namespace

ContentHandle<LoadedScene> Content::LoadScene(const std::string& key, bool replaces) {
  ContentHandleBase handle = NewOperation(key);
  auto operation = handle._operation;
  std::weak_ptr<detail::ContentOperation> weak = operation;
  Run(operation, [weak, key, replaces]() -> Task<> {
    // The lock succeeds because Run holds the operation while it works.
    auto now = weak.lock();
    auto found = SceneBuilders().find(key);
    if (found == SceneBuilders().end()) throw ContentError("There is no scene \"" + key + "\".");
    now->scene = std::make_unique<LoadedScene>();
    now->scene->replaces = replaces;
    Scene& scene = Scenes::Current().Create(key);
    // Noted before the filling begins, so that DropScene finds the scene if the builder fails.
    now->scene->scene = &scene;
    return FillScene(found->second, &scene, now);
  }).Forget();
  return As<ContentHandle<LoadedScene>>(handle);
}

void Content::Release(const ContentHandleBase& handle) {
  if (!handle.IsValid()) return;
  auto& operation = *handle._operation;
  if (--operation.users > 0) return;
  // Makes this handle and its copies invalid: with version 1 in the handle and 2 in the operation,
  // another Release returns at once instead of counting below zero.
  ++operation.version;
  if (operation.done) DropScene(operation);
}

// A loaded scene that nobody will show any more.
void Content::DropScene(detail::ContentOperation& operation) {
  Scene* scene = operation.scene ? operation.scene->scene.Get() : nullptr;
  // A scene that has been activated is left alone; giving back the handle doesn't take it off the
  // screen.
  if (scene && !scene->IsActivated()) Scenes::Current().Unload(*scene);
}

void Content::ReleaseInstance(const ContentHandle<Node>& handle) {
  if (!handle.IsValid()) return;
  // A load still under way has no instance yet. Release then brings its users to 0, and the work
  // of Instantiate ends without building a node.
  Ref<Node> instance = handle._operation->instance;
  Release(handle);
  if (instance) instance->Destroy();
}

// Assets stay: they are small, and one object per key must hold for the whole run.
Task<> Content::UnloadUnused() { co_await NextFrame(); }

void Content::FailLoadsOf(const std::string& key, std::string message) {
  if (message.empty()) {
    _in->failing.erase(key);
  } else {
    _in->failing[key] = std::move(message);
  }
}
void Content::DelayLoadsOf(const std::string& key, int frames) { _in->delays[key] = frames; }

void ContentHandleBase::OnCompleted(std::function<void()> callback) const {
  // An empty handle never calls back. One that has been released still does, since its version
  // isn't asked for.
  if (_operation) _operation->end.Then(std::move(callback));
}
Task<> ContentHandleBase::End() const {
  // Gives a failed task instead of throwing, so the error reaches whoever awaits it.
  if (!_operation)
    return Task<>::Failed(std::make_exception_ptr(InvalidOperation("The content handle is empty.")));
  return _operation->end;
}

}  // namespace engine
