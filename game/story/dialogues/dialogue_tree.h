#pragma once
// What somebody says, line after line: as a designer writes it, and as it is played.
//
//   { "DialogueTreeData": { "dialogues/hello": { "items": [ { "title": "name_marla", "text": "hello_1" } ] } } }

#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"

namespace story {

ENGINE_ENUM(DialogueType, None, Mission);

struct DialogueItemData {
  static constexpr float kDefaultDuration = 10;  // seconds

  core::WordIDs title{}, text{};  // the title names the speaker
  DialogueType type = DialogueType::Mission;
  bool useDefaultDuration = true;
  float duration = 0;  // seconds

  float Duration() const { return useDefaultDuration || duration <= 0 ? kDefaultDuration : duration; }
  void Fields(engine::Archive& a);
};

class DialogueTreeData : public engine::Asset {
 public:
  std::vector<DialogueItemData> items;
  int emotionId = 1;  // the emote that the speaker loops meanwhile
  void Fields(engine::Archive& a) override;
};

class DialogueItem {
 public:
  static DialogueItem CreateFromData(const DialogueItemData& data);

  core::WordIDs GetTitle() const { return _title; }
  core::WordIDs GetText() const { return _text; }
  DialogueType GetDialogueType() const { return _type; }
  engine::Node* GetTarget() const { return _target.Get(); }  // where it is spoken from; may be none
  void SetTarget(engine::Node* target) { _target = target; }
  float GetDuration() const { return _duration; }
  void SetDuration(float seconds) { _duration = seconds; }

 private:
  core::WordIDs _title{}, _text{};
  DialogueType _type = DialogueType::None;
  engine::Ref<engine::Node> _target;
  float _duration = 0;
};

class DialogueTree {
 public:
  static std::shared_ptr<DialogueTree> CreateFromData(const DialogueTreeData& data);

  engine::Event<> OnStartedEvent, OnCompleteEvent;

  const std::vector<DialogueItem>& GetItems() const { return _items; }
  bool HasItems() const { return !_items.empty(); }
  int GetEmotionID() const { return _emotionId; }
  void SetTarget(engine::Node* source);  // of the first line, at which the view turns

  void Start() { OnStartedEvent(); }
  void Complete() { OnCompleteEvent(); }

 private:
  std::vector<DialogueItem> _items;
  int _emotionId = 1;
};

// Walks over lines of its own.
class DialogueIterator {
 public:
  engine::Event<DialogueItem&> OnStartedEvent, OnNextEvent;
  engine::Event<> OnCompleteEvent;

  void Start(std::vector<DialogueItem> items);  // without any it is complete, and says nothing
  void Next();
  DialogueItem* GetCurrentItem() { return _index < _items.size() ? &_items[_index] : nullptr; }
  bool IsComplete() const { return _isComplete; }

 private:
  std::vector<DialogueItem> _items;
  size_t _index = 0;
  bool _isComplete = false;
};

}  // namespace story
