#include "engine/data/archive.h"

#include <algorithm>
#include <cmath>

#include "engine/base/errors.h"
#include "engine/content/asset.h"

namespace engine {

namespace {
bool Fits(const Json& number) {
  return std::fabs(number.AsFloat()) <= double(std::numeric_limits<float>::max());
}
}  // namespace

void Archive::Report(std::string what) {
  if (!_problems) throw FormatError((_where.empty() ? "the record" : _where) + ": " + what);
  _problems->push_back({_where, std::move(what)});
}

const Json* Archive::Take(const char* name) {
  const Json* member = _reading->Find(name);
  if (member && _problems) _taken.push_back(member);
  return member;
}

const Json& Archive::Source() {
  for (const auto& [name, member] : _reading->Members()) _taken.push_back(&member);
  return *_reading;
}

void Archive::ReportUnknownMembers(size_t firstTaken) {
  for (const auto& [name, member] : _reading->Members()) {
    if (std::find(_taken.begin() + long(firstTaken), _taken.end(), &member) != _taken.end()) continue;
    Report("there is no field \"" + name + "\"");
  }
  _taken.resize(firstTaken);
}

void Archive::Expected(const char* kind, const Json& found) {
  Report(std::string("expected ") + kind + ", found " + found.KindName());
}

void Archive::ReadValue(const Json& json, bool& value) {
  if (json.GetKind() == Json::Kind::Bool) {
    value = json.AsBool();
  } else if (json.GetKind() == Json::Kind::Int) {
    value = json.AsInt() != 0;
  } else {
    Expected("true or false", json);
  }
}

void Archive::ReadValue(const Json& json, float& value) {
  if (!json.IsNumber()) return Expected("a number", json);
  if (!Fits(json)) return Report("the number is out of range");
  value = float(json.AsFloat());
}

void Archive::ReadValue(const Json& json, double& value) {
  if (!json.IsNumber()) return Expected("a number", json);
  value = json.AsFloat();
}

void Archive::ReadValue(const Json& json, std::string& value) {
  if (!json.IsText()) return Expected("a text", json);
  value = json.AsText();
}

namespace {

// Reads {"x":1,"y":2}, where a missing member keeps its value, or [1,2]. False, and nothing changes, when it is neither.
bool ReadNumbers(const Json& json, const char* const* names, float* values, size_t count, bool allowsOthers) {
  const bool isList = json.IsList() && json.Items().size() == count;
  if (!isList && !json.IsMap()) return false;
  std::array<float, 4> read{};
  size_t known = 0;
  for (size_t i = 0; i < count; ++i) {
    const Json* number = isList ? &json.Items()[i] : json.Find(names[i]);
    known += number != nullptr;
    const bool isMissing = !isList && (!number || number->IsNull());
    if (!isMissing && !(number->IsNumber() && Fits(*number))) return false;
    read[i] = isMissing ? values[i] : float(number->AsFloat());
  }
  if (!allowsOthers && known < json.Members().size()) return false;
  std::copy_n(read.begin(), count, values);
  return true;
}
constexpr const char* kAxes[] = {"x", "y", "z", "w"};
constexpr const char* kChannels[] = {"r", "g", "b", "a"};

Json Numbers(const char* const* names, std::initializer_list<float> values) {
  Json map = Json::Map();
  for (float value : values) map.Set(*names++, double(value));
  return map;
}

}  // namespace

void Archive::ReadValue(const Json& json, Vec2& value) {
  if (!ReadNumbers(json, kAxes, &value.x, 2, !_problems)) Expected("two numbers", json);
}
void Archive::ReadValue(const Json& json, Vec3& value) {
  if (!ReadNumbers(json, kAxes, &value.x, 3, !_problems)) Expected("three numbers", json);
}
void Archive::ReadValue(const Json& json, Quat& value) {
  if (json.IsList() && json.Items().size() == 3) {
    Vec3 degrees;
    ReadValue(json, degrees);
    value = Quat::FromEuler(degrees);
  } else if (!ReadNumbers(json, kAxes, &value.x, 4, !_problems)) {
    Expected("a rotation", json);
  }
}
void Archive::ReadValue(const Json& json, Color& value) {
  if (json.IsText()) {
    const std::string& text = json.AsText();
    size_t end = 0;
    unsigned long rgb = 0;
    bool isHex = (text.size() == 7 || text.size() == 9) && text[0] == '#' &&
                 text.find_first_not_of("0123456789abcdefABCDEF", 1) == std::string::npos;
    if (isHex) rgb = std::stoul(text.substr(1, 6), &end, 16);
    if (!isHex) return Report("expected a colour such as #FFC531, found \"" + text + "\"");
    value = Color::Hex(unsigned(rgb),
                       text.size() == 9 ? float(std::stoul(text.substr(7), &end, 16)) / 255.0f : 1.0f);
  } else if (!ReadNumbers(json, kChannels, &value.r, 4, !_problems)) {
    Expected("a colour", json);
  }
}

int64_t Archive::ReadWhole(const Json& json, int64_t low, int64_t high, int64_t old) {
  if (!json.IsNumber() || json.AsFloat() != std::floor(json.AsFloat())) {
    Expected("a whole number", json);
    return old;
  }
  int64_t value = json.AsInt();
  bool fits = json.GetKind() == Json::Kind::Int || std::fabs(json.AsFloat()) < 9.2e18;
  if (!fits || value < low || value > high) {
    Report("the number is out of range");
    return old;
  }
  return value;
}

int Archive::ReadEnum(const Json& json, int old, const EnumNames* names) {
  if (!json.IsText()) return int(ReadWhole(json, INT32_MIN, INT32_MAX, old));
  if (names) {
    if (const int* value = names->Find(json.AsText())) return *value;
    Report(std::string(names->Type()) + " has no value \"" + json.AsText() + "\"");
  } else {
    Expected("a whole number", json);
  }
  return old;
}

Asset* Archive::ReadAsset(const Json& json) {
  if (!json.IsText()) {
    Expected("the key of an asset", json);
    return nullptr;
  }
  if (json.AsText().empty()) return nullptr;
  Asset* found = _assets ? _assets->FindAsset(json.AsText()) : nullptr;
  if (!found) Report("there is no asset \"" + json.AsText() + "\"");
  return found;
}

void Archive::ReadReference(const Json& json, std::string& key, std::string& part) {
  if (!json.IsText()) return Expected("the key of some content", json);
  const std::string& text = json.AsText();
  size_t mark = text.find('#');
  key = text.substr(0, mark);
  part = mark == std::string::npos ? std::string() : text.substr(mark + 1);
  if (_assets && !key.empty() && !_assets->HasContent(key)) Report("there is no content \"" + key + "\"");
}

void Archive::WrongAsset(const Json& json) {
  Report("the asset \"" + json.AsText() + "\" is of another type");
}

Json Archive::ToJson(Vec2 v) { return Numbers(kAxes, {v.x, v.y}); }
Json Archive::ToJson(Vec3 v) { return Numbers(kAxes, {v.x, v.y, v.z}); }
Json Archive::ToJson(Quat v) { return Numbers(kAxes, {v.x, v.y, v.z, v.w}); }
Json Archive::ToJson(Color v) { return Numbers(kChannels, {v.r, v.g, v.b, v.a}); }
Json Archive::KeyOf(const Asset* asset) { return Json(asset ? asset->Key() : std::string()); }

}  // namespace engine
