#pragma once
// A JSON value. Members keep their order; whole numbers stay whole. Reading accepts // and /* */ comments.

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

class Json {
 public:
  enum class Kind { Null, Bool, Int, Float, Text, List, Map };
  using Member = std::pair<std::string, Json>;

  Json() = default;
  Json(bool value) : _kind(Kind::Bool), _int(value) {}
  Json(int value) : _kind(Kind::Int), _int(value) {}
  Json(int64_t value) : _kind(Kind::Int), _int(value) {}
  Json(double value) : _kind(Kind::Float), _float(value) {}
  Json(const char* value) : _kind(Kind::Text), _text(value) {}
  Json(std::string value) : _kind(Kind::Text), _text(std::move(value)) {}
  static Json List() { return Json(Kind::List); }
  static Json Map() { return Json(Kind::Map); }

  // Throws FormatError with the line of the mistake.
  static Json Parse(std::string_view text);
  // Without an indent: one line, no spaces. Letters outside ASCII become \u escapes, numbers that are not finite 0.
  std::string Write(int indent = -1) const;

  Kind GetKind() const { return _kind; }
  bool IsNull() const { return _kind == Kind::Null; }
  bool IsNumber() const { return _kind == Kind::Int || _kind == Kind::Float; }
  bool IsText() const { return _kind == Kind::Text; }
  bool IsList() const { return _kind == Kind::List; }
  bool IsMap() const { return _kind == Kind::Map; }
  const char* KindName() const;

  // The value, or the fallback when it is of another kind.
  bool AsBool(bool fallback = false) const { return _kind == Kind::Bool ? _int != 0 : fallback; }
  int64_t AsInt(int64_t fallback = 0) const;
  double AsFloat(double fallback = 0) const;
  const std::string& AsText() const { return _text; }

  const std::vector<Json>& Items() const { return _items; }
  std::vector<Json>& Items() { return _items; }
  const std::vector<Member>& Members() const { return _members; }
  std::vector<Member>& Members() { return _members; }
  // Null when there is no such member.
  const Json* Find(std::string_view name) const;
  const Json& operator[](std::string_view name) const;
  void Set(std::string name, Json value);  // adds it, or replaces one of this name
  void Add(Json value) { _items.push_back(std::move(value)); }

 private:
  explicit Json(Kind kind) : _kind(kind) {}
  Kind _kind = Kind::Null;
  int64_t _int = 0;
  double _float = 0;
  std::string _text;
  std::vector<Json> _items;
  std::vector<Member> _members;
};

}  // namespace engine
