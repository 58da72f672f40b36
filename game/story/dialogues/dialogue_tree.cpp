/*
 * Copies a designer's lines into a tree that can be played, with each duration already settled,
 * and walks over such lines one at a time. The iterator raises one event for the first line, one
 * for each later line and one at the end.
 */
#include "game/story/dialogues/dialogue_tree.h"

#include "engine/data/archive.h"
#include "game/core/text/word_ids.h"

ENGINE_ASSET(story::DialogueTreeData);

namespace story {

void DialogueItemData::Fields(engine::Archive& a) {
  a("title", title)("text", text)("type", type);
  a("useDefaultDuration", useDefaultDuration)("duration", duration, engine::Between(0, 60));
}

void DialogueTreeData::Fields(engine::Archive& a) { a("items", items)("emotionId", emotionId); }

DialogueItem DialogueItem::CreateFromData(const DialogueItemData& data) {
  DialogueItem item;
  item._title = data.title;
  item._text = data.text;
  item._type = data.type;
  item._duration = data.Duration();
  return item;
}

std::shared_ptr<DialogueTree> DialogueTree::CreateFromData(const DialogueTreeData& data) {
  auto tree = std::make_shared<DialogueTree>();
  for (const DialogueItemData& item : data.items) tree->_items.push_back(DialogueItem::CreateFromData(item));
  tree->_emotionId = data.emotionId;
  return tree;
}

void DialogueTree::SetTarget(engine::Node* source) {
  if (HasItems()) _items.front().SetTarget(source);
}

void DialogueIterator::Start(std::vector<DialogueItem> items) {
  _items = std::move(items);
  _index = 0;
  _isComplete = _items.empty();
  if (!_isComplete) OnStartedEvent(_items.front());
}

// With two lines, the first call raises OnNextEvent for the second line and the next call
// completes; after that, calls do nothing until a new Start.
void DialogueIterator::Next() {
  if (_isComplete) return;
  if (++_index < _items.size()) return OnNextEvent(_items[_index]);
  // Set first, so a listener already finds IsComplete true.
  _isComplete = true;
  OnCompleteEvent();
}

}  // namespace story
