#pragma once
// A JSON value. Members keep their order; whole numbers stay whole. Reading accepts // and /* */ comments.

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

class Json {
 public:
  enum class Kind { Null, Bool, Int, Float, Text, List, Map };
  using Member = std::pair<std::string, Json>;

  Json() = default;
  Json(bool value) : _value(value) {}
  Json(int value) : _value(int64_t(value)) {}
  Json(int64_t value) : _value(value) {}
  Json(double value) : _value(value) {}
  Json(const char* value) : _value(std::string(value)) {}
  Json(std::string value) : _value(std::move(value)) {}
  static Json List(std::vector<Json> items = {});
  static Json Map(std::vector<Member> members = {});

  // Throws FormatError with the line of the mistake.
  static Json Parse(std::string_view text);
  // The same for what can be very long and is read once, from one thread: its lists stay text until somebody asks for
  // their items, and ForEachItem holds one at a time.
  static Json ParseLong(std::string text);
  // Without an indent: one line, no spaces. Letters outside ASCII become \u escapes, numbers that are not finite 0.
  std::string Write(int indent = -1) const;

  Kind GetKind() const { return IsUnread() ? Kind::List : Kind(_value.index()); }
  bool IsNull() const { return GetKind() == Kind::Null; }
  bool IsNumber() const { return GetKind() == Kind::Int || GetKind() == Kind::Float; }
  bool IsText() const { return GetKind() == Kind::Text; }
  bool IsList() const { return GetKind() == Kind::List; }
  bool IsMap() const { return GetKind() == Kind::Map; }
  const char* KindName() const;

  // The value, or the fallback when it is of another kind.
  bool AsBool(bool fallback = false) const {
    const bool* value = std::get_if<bool>(&_value);
    return value ? *value : fallback;
  }
  int64_t AsInt(int64_t fallback = 0) const;
  double AsFloat(double fallback = 0) const;
  const std::string& AsText() const;
  std::string TakeText();  // without a copy; leaves it empty

  const std::vector<Json>& Items() const;
  std::span<Json> Items();
  size_t ItemCount() const;
  void ForEachItem(const std::function<void(const Json&)>& work) const;
  const std::vector<Member>& Members() const;
  std::span<Member> Members();
  // Null when there is no such member.
  const Json* Find(std::string_view name) const;
  const Json& operator[](std::string_view name) const;
  void Set(std::string name, Json value);  // adds it, or replaces one of this name
  void Add(Json value);

 private:
  struct UnreadList {
    std::shared_ptr<const std::string> text;
    const char* start;
    size_t count;
  };
  using Value = std::variant<std::monostate, bool, int64_t, double, std::string, std::vector<Json>,
                             std::vector<Member>, UnreadList>;  // in the order of the kinds
  bool IsUnread() const { return std::holds_alternative<UnreadList>(_value); }

  mutable Value _value;
  friend class JsonReader;
};

// Pieces of compact JSON.
void AppendJson(std::string& json, std::string_view text);
void AppendJson(std::string& json, double number);

}  // namespace engine
