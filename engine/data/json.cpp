#include "engine/data/json.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <clocale>
#include <cmath>
#include <cstdlib>
#include <nlohmann/json.hpp>

#include "engine/base/errors.h"

namespace engine {
namespace {

constexpr size_t kDeepest = 500;  // far below what the stack bears

// The library reads fractions by the program's locale, and opening a window switches that for a moment: a thread that
// reads meanwhile would take 0.5 for 0. While this lives, the thread has the plain locale for itself.
class PlainLocale {
 public:
  PlainLocale() {
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    _before = uselocale(plain);
  }
  ~PlainLocale() { uselocale(_before); }
  PlainLocale(const PlainLocale&) = delete;
  PlainLocale& operator=(const PlainLocale&) = delete;

 private:
  locale_t _before;
};

// Stands in a text as it is.
bool IsPlain(char c) { return c >= 0x20 && c < 0x7f && c != '"' && c != '\\'; }

// Null when all names differ.
const std::string* FindTwice(const std::vector<Json::Member>& members) {
  if (members.size() <= 16) {
    for (size_t i = 1; i < members.size(); ++i) {
      for (size_t k = 0; k < i; ++k) {
        if (members[k].first == members[i].first) return &members[i].first;
      }
    }
    return nullptr;
  }
  std::vector<const std::string*> names;
  for (const Json::Member& member : members) names.push_back(&member.first);
  std::ranges::sort(names, {}, [](const std::string* name) { return std::string_view(*name); });
  auto twice = std::ranges::adjacent_find(names, [](auto* one, auto* other) { return *one == *other; });
  return twice == names.end() ? nullptr : *twice;
}

}  // namespace

// Reads plain JSON several times faster than the library. What it does not understand, the library accepts or explains.
class JsonReader {
 public:
  explicit JsonReader(std::string_view text) : _at(text.data()), _end(_at + text.size()) {}
  // Leaves the lists unread.
  explicit JsonReader(std::shared_ptr<const std::string> text) : JsonReader(*text) {
    _long = std::move(text);
  }

  bool ReadAll(Json& value) {
    if (!ReadValue(value, 0)) return false;
    SkipSpace();
    return _at == _end;
  }
  template <class Work>
  static void ReadUnread(const Json::UnreadList& list, Work work) {
    JsonReader reader(list.text);
    reader._at = list.start;
    reader.ReadItems(0, work);
  }

 private:
  bool ReadValue(Json& value, size_t depth) {
    SkipSpace();
    if (_at == _end) return false;
    switch (*_at) {
      case '{':
        return ReadMap(value, depth);
      case '[':
        return ReadList(value, depth);
      case '"':
        return ReadText(value._value.emplace<std::string>());
      case 't':
        value = Json(true);
        return TakeWord("true");
      case 'f':
        value = Json(false);
        return TakeWord("false");
      case 'n':
        return TakeWord("null");
      default:
        return ReadNumber(value) || (_long && SkipWord());
    }
  }
  bool ReadMap(Json& value, size_t depth) {
    if (depth >= kDeepest) return false;
    ++_at;
    auto& members = value._value.emplace<std::vector<Json::Member>>();
    if (TakeSign('}')) return true;
    // Most lists hold objects of one kind.
    if (_counts.size() <= depth) _counts.resize(depth + 1);
    members.reserve(std::min<size_t>(_counts[depth], 16));
    do {
      SkipSpace();
      Json::Member& member = members.emplace_back();
      if (!ReadText(member.first) || !TakeSign(':') || !ReadValue(member.second, depth + 1)) return false;
    } while (TakeSign(','));
    _counts[depth] = members.size();
    return TakeSign('}') && (_long || !FindTwice(members));
  }
  bool ReadList(Json& value, size_t depth) {
    if (_long) {
      Json::UnreadList list{_long, _at, 0};
      if (!ReadItems(depth, [&](const Json&) { ++list.count; })) return false;
      value._value = std::move(list);
      return true;
    }
    auto& items = value._value.emplace<std::vector<Json>>();
    return ReadItems(depth, [&](Json& item) { items.push_back(std::move(item)); });
  }
  template <class Work>
  bool ReadItems(size_t depth, Work work) {
    if (depth >= kDeepest) return false;
    ++_at;
    if (TakeSign(']')) return true;
    do {
      Json item;
      if (!ReadValue(item, depth + 1)) return false;
      work(item);
    } while (TakeSign(','));
    return TakeSign(']');
  }
  bool ReadText(std::string& text) {
    if (_at == _end || *_at != '"') return false;
    ++_at;
    while (true) {
      const char* start = _at;
      while (_at != _end && IsPlain(*_at)) ++_at;
      text.append(start, _at);
      if (_at == _end) return false;
      if (*_at == '"') return ++_at, true;
      if (*_at != '\\' || ++_at == _end) return false;
      constexpr std::string_view signs = "\"\\/bfnrt", meanings = "\"\\/\b\f\n\r\t";
      const size_t sign = signs.find(*_at++);
      if (sign == std::string_view::npos) return false;
      text += meanings[sign];
    }
  }
  bool ReadNumber(Json& value) {
    const char* start = _at;
    if (_at != _end && *_at == '-') ++_at;
    const char* digits = _at;
    if (!SkipDigits() || (*digits == '0' && _at - digits > 1)) return false;
    bool isWhole = true;
    if (_at != _end && *_at == '.') {
      isWhole = false;
      ++_at;
      if (!SkipDigits()) return false;
    }
    if (_at != _end && (*_at == 'e' || *_at == 'E')) {
      isWhole = false;
      ++_at;
      if (_at != _end && (*_at == '+' || *_at == '-')) ++_at;
      if (!SkipDigits()) return false;
    }
    int64_t whole = 0;
    double number = 0;
    const auto read = isWhole ? std::from_chars(start, _at, whole) : std::from_chars(start, _at, number);
    if (_long && read.ec == std::errc::result_out_of_range) {
      // Its field brings it into range; a saved record is not refused for one such number.
      const PlainLocale locale;
      value = Json(std::strtod(std::string(start, _at).c_str(), nullptr));
      return true;
    }
    value = isWhole ? Json(whole) : Json(number);
    return read.ec == std::errc() && read.ptr == _at;
  }
  bool SkipDigits() {
    const char* start = _at;
    while (_at != _end && *_at >= '0' && *_at <= '9') ++_at;
    return _at != start;
  }
  void SkipSpace() {
    while (_at != _end) {
      if (*_at == ' ' || *_at == '\n' || *_at == '\r' || *_at == '\t') {
        ++_at;
      } else if (std::string_view(_at, _end).starts_with("//")) {
        while (_at != _end && *_at != '\n') ++_at;
      } else {
        return;
      }
    }
  }
  // Such as NaN: it stands for nothing, and its field says that it is lost.
  bool SkipWord() {
    const char* start = _at;
    while (_at != _end && std::isalpha(static_cast<unsigned char>(*_at))) ++_at;
    return _at != start;
  }
  bool TakeSign(char sign) {
    SkipSpace();
    if (_at == _end || *_at != sign) return false;
    ++_at;
    return true;
  }
  bool TakeWord(std::string_view word) {
    if (!std::string_view(_at, _end).starts_with(word)) return false;
    _at += word.size();
    return true;
  }

  const char *_at, *_end;
  std::shared_ptr<const std::string> _long;
  std::vector<size_t> _counts;  // by depth: the members of the last object there
};

namespace {

// Builds our value while the library reads.
class Builder : public nlohmann::json_sax<nlohmann::json> {
 public:
  Json result;
  std::string error;

  bool null() override { return Put(Json()); }
  bool boolean(bool value) override { return Put(Json(value)); }
  bool number_integer(number_integer_t value) override { return Put(Json(int64_t(value))); }
  bool number_unsigned(number_unsigned_t value) override {
    return Put(value <= uint64_t(INT64_MAX) ? Json(int64_t(value)) : Json(double(value)));
  }
  bool number_float(number_float_t value, const string_t&) override { return Put(Json(double(value))); }
  bool string(string_t& value) override { return Put(Json(std::move(value))); }
  bool binary(binary_t&) override { return false; }
  bool start_object(size_t) override { return Open(Json::Kind::Map); }
  bool start_array(size_t) override { return Open(Json::Kind::List); }
  bool key(string_t& value) override {
    _open.back().key = std::move(value);
    return true;
  }
  bool end_object() override {
    const std::string* twice = FindTwice(_open.back().members);
    if (!twice) return Close();
    error = fmt::format("the member \"{}\" is there twice", *twice);
    return false;
  }
  bool end_array() override { return Close(); }
  bool parse_error(size_t, const std::string&, const nlohmann::json::exception& what) override {
    error = what.what();
    // The library's own prefix says nothing to a reader.
    if (size_t end = error.find("] "); end != std::string::npos) error = error.substr(end + 2);
    return false;
  }

 private:
  struct Opened {
    Json::Kind kind{};
    std::vector<Json> items;
    std::vector<Json::Member> members;
    std::string key;
  };
  bool Open(Json::Kind kind) {
    if (_open.size() >= kDeepest) {
      error = "it is nested too deeply";
      return false;
    }
    _open.emplace_back().kind = kind;
    return true;
  }
  bool Close() {
    Opened done = std::move(_open.back());
    _open.pop_back();
    return Put(done.kind == Json::Kind::List ? Json::List(std::move(done.items))
                                             : Json::Map(std::move(done.members)));
  }
  bool Put(Json value) {
    if (_open.empty()) {
      result = std::move(value);
    } else if (_open.back().kind == Json::Kind::List) {
      _open.back().items.push_back(std::move(value));
    } else {
      _open.back().members.emplace_back(std::move(_open.back().key), std::move(value));
    }
    return true;
  }
  std::vector<Opened> _open;
};

}  // namespace

void AppendJson(std::string& out, std::string_view text) {
  out += '"';
  for (size_t i = 0; i < text.size();) {
    const size_t start = i;
    while (i < text.size() && IsPlain(text[i])) ++i;
    out += text.substr(start, i - start);
    if (i == text.size()) break;
    unsigned char c = text[i];
    if (c < 0x80) {
      ++i;
      switch (c) {
        case '"':
          out += "\\\"";
          break;
        case '\\':
          out += "\\\\";
          break;
        case '\n':
          out += "\\n";
          break;
        case '\r':
          out += "\\r";
          break;
        case '\t':
          out += "\\t";
          break;
        default:
          if (c < 0x20 || c == 0x7f) {
            out += fmt::format("\\u{:04x}", c);
          } else {
            out += char(c);
          }
      }
      continue;
    }
    // One letter of UTF-8; a broken one becomes U+FFFD.
    int more = c >= 0xf0 && c < 0xf5 ? 3 : c >= 0xe0 && c < 0xf0 ? 2 : c >= 0xc2 && c < 0xe0 ? 1 : -1;
    uint32_t letter = more < 0 ? 0xfffd : c & (0x3f >> more);
    size_t next = i + 1;
    for (int k = 0; k < more; ++k, ++next) {
      if (next >= text.size() || (text[next] & 0xc0) != 0x80) {
        letter = 0xfffd;
        break;
      }
      letter = letter << 6 | (text[next] & 0x3f);
    }
    if (letter > 0x10ffff || (letter >= 0xd800 && letter < 0xe000)) letter = 0xfffd;
    i = next;
    if (letter >= 0x10000) {
      letter -= 0x10000;
      out += fmt::format("\\u{:04x}\\u{:04x}", 0xd800 + (letter >> 10), 0xdc00 + (letter & 0x3ff));
    } else {
      out += fmt::format("\\u{:04x}", letter);
    }
  }
  out += '"';
}

void AppendJson(std::string& out, double number) {
  if (!std::isfinite(number)) number = 0;
  char text[40];
  auto end = std::to_chars(text, text + sizeof text, number).ptr;
  // The shortest form of a single-precision number is enough to read it back.
  if (double(float(number)) == number) end = std::to_chars(text, text + sizeof text, float(number)).ptr;
  out.append(text, end);
  if (std::string_view(text, size_t(end - text)).find_first_of(".en") == std::string_view::npos) out += ".0";
}

namespace {

void WriteValue(std::string& out, const Json& value, int indent, int depth) {
  auto line = [&](int at) {
    if (indent >= 0) out += '\n', out.append(size_t(indent * at), ' ');
  };
  switch (value.GetKind()) {
    case Json::Kind::Null:
      out += "null";
      break;
    case Json::Kind::Bool:
      out += value.AsBool() ? "true" : "false";
      break;
    case Json::Kind::Int:
      out += std::to_string(value.AsInt());
      break;
    case Json::Kind::Float:
      AppendJson(out, value.AsFloat());
      break;
    case Json::Kind::Text:
      AppendJson(out, value.AsText());
      break;
    case Json::Kind::List: {
      out += '[';
      bool first = true;
      value.ForEachItem([&](const Json& item) {
        if (!first) out += ',';
        first = false;
        line(depth + 1);
        WriteValue(out, item, indent, depth + 1);
      });
      if (!first) line(depth);
      out += ']';
      break;
    }
    case Json::Kind::Map: {
      out += '{';
      bool first = true;
      for (const auto& [name, member] : value.Members()) {
        if (!first) out += ',';
        first = false;
        line(depth + 1);
        AppendJson(out, name);
        out += indent >= 0 ? ": " : ":";
        WriteValue(out, member, indent, depth + 1);
      }
      if (!first) line(depth);
      out += '}';
      break;
    }
  }
}

const Json kNull;

}  // namespace

Json Json::Parse(std::string_view text) {
  if (Json value; JsonReader(text).ReadAll(value)) return value;
  const PlainLocale locale;
  Builder builder;
  if (!nlohmann::json::sax_parse(text.begin(), text.end(), &builder, nlohmann::json::input_format_t::json,
                                 true, true)) {
    throw FormatError(builder.error);
  }
  return std::move(builder.result);
}

Json Json::ParseLong(std::string text) {
  const auto shared = std::make_shared<const std::string>(std::move(text));
  Json value;
  return JsonReader(shared).ReadAll(value) ? value : Parse(*shared);
}

Json Json::List(std::vector<Json> items) {
  Json list;
  list._value = std::move(items);
  return list;
}

Json Json::Map(std::vector<Member> members) {
  Json map;
  map._value = std::move(members);
  return map;
}

std::string Json::Write(int indent) const {
  std::string out;
  WriteValue(out, *this, indent, 0);
  return out;
}

const char* Json::KindName() const {
  constexpr const char* names[] = {"nothing", "true or false", "a whole number", "a number",
                                   "a text",  "a list",        "an object"};
  return names[int(GetKind())];
}

int64_t Json::AsInt(int64_t fallback) const {
  if (const int64_t* whole = std::get_if<int64_t>(&_value)) return *whole;
  const double* number = std::get_if<double>(&_value);
  return number && std::fabs(*number) < 9.2e18 ? int64_t(*number) : fallback;
}

double Json::AsFloat(double fallback) const {
  if (const int64_t* whole = std::get_if<int64_t>(&_value)) return double(*whole);
  const double* number = std::get_if<double>(&_value);
  return number ? *number : fallback;
}

const std::string& Json::AsText() const {
  static const std::string none;
  const std::string* text = std::get_if<std::string>(&_value);
  return text ? *text : none;
}

std::string Json::TakeText() {
  std::string* text = std::get_if<std::string>(&_value);
  return text ? std::exchange(*text, {}) : std::string();
}

const std::vector<Json>& Json::Items() const {
  static const std::vector<Json> none;
  if (IsUnread()) {
    std::vector<Json> items;
    items.reserve(ItemCount());
    ForEachItem([&](const Json& item) { items.push_back(item); });
    _value = std::move(items);
  }
  const std::vector<Json>* items = std::get_if<std::vector<Json>>(&_value);
  return items ? *items : none;
}

std::span<Json> Json::Items() {
  std::as_const(*this).Items();  // reads them
  std::vector<Json>* items = std::get_if<std::vector<Json>>(&_value);
  return items ? std::span(*items) : std::span<Json>();
}

size_t Json::ItemCount() const {
  const UnreadList* unread = std::get_if<UnreadList>(&_value);
  return unread ? unread->count : Items().size();
}

void Json::ForEachItem(const std::function<void(const Json&)>& work) const {
  if (const UnreadList* unread = std::get_if<UnreadList>(&_value))
    return JsonReader::ReadUnread(*unread, work);
  for (const Json& item : Items()) work(item);
}

const std::vector<Json::Member>& Json::Members() const {
  static const std::vector<Member> none;
  const std::vector<Member>* members = std::get_if<std::vector<Member>>(&_value);
  return members ? *members : none;
}

std::span<Json::Member> Json::Members() {
  std::vector<Member>* members = std::get_if<std::vector<Member>>(&_value);
  return members ? std::span(*members) : std::span<Member>();
}

const Json* Json::Find(std::string_view name) const {
  for (const Member& member : Members()) {
    if (member.first == name) return &member.second;
  }
  return nullptr;
}

const Json& Json::operator[](std::string_view name) const {
  const Json* found = Find(name);
  return found ? *found : kNull;
}

void Json::Set(std::string name, Json value) {
  if (!IsMap()) *this = Map();
  for (Member& member : Members()) {
    if (member.first == name) {
      member.second = std::move(value);
      return;
    }
  }
  std::get<std::vector<Member>>(_value).emplace_back(std::move(name), std::move(value));
}

void Json::Add(Json value) {
  if (!IsList()) *this = List();
  Items();  // reads them
  std::get<std::vector<Json>>(_value).push_back(std::move(value));
}

}  // namespace engine
