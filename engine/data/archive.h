#pragma once
// One list of fields per class serves reading, writing, checking and the debug tables:
//
//   struct GarageSlot {
//     int vehicle = -1;      // item id, -1 when empty
//     float fuel = 50;       // litres
//     void Fields(Archive& a) { a("vehicle", vehicle)("fuel", fuel); }
//   };
//
// Reading: a missing member keeps the value that the constructor gave, an unknown one is ignored, null counts as
// missing. A wrong one names where it stands; it throws FormatError, or goes to the list of problems if there is one.
// Who keeps such a list reads what a person wrote: there an unknown member is a problem too, most likely a misspelling.
// Enumerations are written as numbers and read from numbers or names. A pointer to an asset is written as its key.

#include <array>
#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "engine/content/reference.h"
#include "engine/data/enum.h"
#include "engine/data/json.h"
#include "engine/math/vec.h"

namespace engine {

class Archive;
class Asset;

template <class T>
concept HasFields = requires(T t, Archive& a) {
  t.Fields(a);
};

// A type with a form of its own, such as a list of layer names. FromJson says what is wrong, or nothing.
template <class T>
concept OwnForm = requires(T t, const Json& json) {
  { t.FromJson(json) } -> std::same_as<std::string>;
  { t.ToJson() } -> std::same_as<Json>;
};

// Finds the asset that a text names; null when there is none.
class AssetFinder {
 public:
  virtual ~AssetFinder() = default;
  virtual Asset* FindAsset(const std::string& key) = 0;
  virtual bool HasContent(const std::string& key) = 0;  // of any kind: asset, template, scene, picture
};

class Archive {
 public:
  struct Problem {
    std::string where, what;
  };

  template <class T>
  static Json Write(const T& record) {
    Json json = Json::Map();
    Archive archive;
    archive._writing = &json;
    const_cast<T&>(record).Fields(archive);  // writing changes nothing
    return json;
  }
  template <class T>
  static void Read(const Json& json, T& record, AssetFinder* assets = nullptr,
                   std::vector<Problem>* problems = nullptr, std::string where = {}) {
    Archive archive;
    archive._assets = assets;
    archive._problems = problems;
    archive._where = std::move(where);
    archive.ReadFields(json, record);
  }

  template <class T>
  Archive& operator()(const char* name, T& value) {
    if (_writing) {
      _writing->Set(name, ToJson(value));
    } else if (const Json* member = Take(name); member && !member->IsNull()) {
      size_t length = _where.size();
      if (length) _where += '.';
      _where += name;
      ReadValue(*member, value);
      _where.resize(length);
    }
    return *this;
  }
  bool IsReading() const { return !_writing; }
  // The whole object that is read, for classes that look at it themselves. None of its members is unknown then.
  const Json& Source();
  void Report(std::string what);

 private:
  template <class T>
  void ReadFields(const Json& json, T& record) {
    if (!json.IsMap()) return Expected("an object", json);
    const Json* outer = _reading;
    _reading = &json;
    size_t taken = _taken.size();
    record.Fields(*this);
    if (_problems) ReportUnknownMembers(taken);
    _reading = outer;
  }
  const Json* Take(const char* name);
  void ReportUnknownMembers(size_t firstTaken);
  void Expected(const char* kind, const Json& found);

  void ReadValue(const Json& json, bool& value);
  void ReadValue(const Json& json, float& value);
  void ReadValue(const Json& json, double& value);
  void ReadValue(const Json& json, std::string& value);
  void ReadValue(const Json& json, Vec2& value);
  void ReadValue(const Json& json, Vec3& value);
  void ReadValue(const Json& json, Quat& value);   // x, y, z, w or Euler degrees
  void ReadValue(const Json& json, Color& value);  // r, g, b, a or "#RRGGBB"
  void ReadValue(const Json& json, Json& value) { value = json; }
  int64_t ReadWhole(const Json& json, int64_t low, int64_t high, int64_t old);
  int ReadEnum(const Json& json, int old, const EnumNames* names);
  Asset* ReadAsset(const Json& json);
  void WrongAsset(const Json& json);

  template <class T>
  void ReadValue(const Json& json, T& value) {
    if constexpr (std::is_integral_v<T>) {
      using Limits = std::numeric_limits<T>;
      constexpr int64_t high = sizeof(T) == 8 ? INT64_MAX : int64_t(Limits::max());
      value = T(ReadWhole(json, int64_t(Limits::min()), high, int64_t(value)));
    } else if constexpr (NamedEnum<T>) {
      value = T(ReadEnum(json, int(value), &NamesOf(value)));
    } else if constexpr (std::is_enum_v<T>) {
      value = T(ReadEnum(json, int(value), nullptr));
    } else if constexpr (std::is_pointer_v<T>) {
      Asset* found = ReadAsset(json);
      auto* typed = dynamic_cast<T>(found);
      if (found && !typed) WrongAsset(json);
      value = typed;
    } else if constexpr (OwnForm<T>) {
      if (std::string wrong = value.FromJson(json); !wrong.empty()) Report(wrong);
    } else if constexpr (HasFields<T>) {
      ReadFields(json, value);
    } else {
      ReadContainer(json, value);
    }
  }
  template <class T>
  void ReadContainer(const Json& json, std::shared_ptr<T>& value) {
    value = std::make_shared<T>();
    ReadValue(json, *value);
  }
  template <class T>
  void ReadContainer(const Json& json, ContentReference<T>& value) {
    ReadReference(json, value.key, value.part);
  }
  void ReadReference(const Json& json, std::string& key, std::string& part);
  template <class T>
  void ReadContainer(const Json& json, std::vector<T>& value) {
    if (!json.IsList()) return Expected("a list", json);
    value.clear();
    value.reserve(json.Items().size());
    ReadItems(json, [&](const Json& item) {
      T next{};
      if (!item.IsNull()) ReadValue(item, next);
      value.push_back(std::move(next));
    });
  }
  template <class T, size_t N>
  void ReadContainer(const Json& json, std::array<T, N>& value) {
    if (!json.IsList()) return Expected("a list", json);
    size_t i = 0;
    ReadItems(json, [&](const Json& item) {
      if (i < N && !item.IsNull()) ReadValue(item, value[i]);
      ++i;
    });
  }
  template <class T>
  void ReadContainer(const Json& json, std::unordered_map<std::string, T>& value) {
    if (!json.IsMap()) return Expected("an object", json);
    value.clear();
    size_t length = _where.size();
    for (const auto& [name, member] : json.Members()) {
      _where += '.' + name;
      T& place = value[name];
      if (!member.IsNull()) ReadValue(member, place);
      _where.resize(length);
    }
  }
  template <class Work>
  void ReadItems(const Json& json, Work work) {
    size_t length = _where.size();
    for (size_t i = 0; i < json.Items().size(); ++i) {
      _where += '[' + std::to_string(i) + ']';
      work(json.Items()[i]);
      _where.resize(length);
    }
  }

  static Json ToJson(bool value) { return Json(value); }
  static Json ToJson(float value) { return Json(double(value)); }
  static Json ToJson(double value) { return Json(value); }
  static Json ToJson(const std::string& value) { return Json(value); }
  static Json ToJson(Vec2 value);
  static Json ToJson(Vec3 value);
  static Json ToJson(Quat value);
  static Json ToJson(Color value);
  static Json ToJson(const Json& value) { return value; }
  static Json KeyOf(const Asset* asset);
  template <class T>
  static Json ToJson(const std::shared_ptr<T>& value) {
    return value ? ToJson(*value) : Json();
  }
  template <class T>
  static Json ToJson(const ContentReference<T>& value) {
    return Json(value.Text());
  }
  template <class T>
  static Json ToJson(const std::vector<T>& value) {
    Json list = Json::List();
    for (const auto& item : value) list.Add(ToJson(item));
    return list;
  }
  template <class T, size_t N>
  static Json ToJson(const std::array<T, N>& value) {
    Json list = Json::List();
    for (const auto& item : value) list.Add(ToJson(item));
    return list;
  }
  template <class T>
  static Json ToJson(const std::unordered_map<std::string, T>& value) {
    Json map = Json::Map();
    for (const auto& [name, item] : value) map.Set(name, ToJson(item));
    return map;
  }
  template <class T>
  static Json ToJson(const T& value) {
    if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
      return Json(int64_t(value));
    } else if constexpr (std::is_pointer_v<T>) {
      return KeyOf(value);
    } else if constexpr (OwnForm<T>) {
      return value.ToJson();
    } else {
      return Write(value);
    }
  }

  const Json* _reading = nullptr;
  Json* _writing = nullptr;
  AssetFinder* _assets = nullptr;
  std::vector<Problem>* _problems = nullptr;
  std::vector<const Json*> _taken;  // the members that were asked for, of all objects that are being read
  std::string _where;
};

}  // namespace engine
