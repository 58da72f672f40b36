// The letters of shop signs: strokes on a grid of 0..6 across and 0..10 up, one string a stroke, two characters a point.

#include <array>

#include "engine/model/mesh_builder.h"

namespace engine {
namespace {

struct Letter {
  char sign;
  int width;
  std::vector<const char*> strokes;  // "xy xy ...": hexadecimal digits, a = 10
};

const std::vector<Letter>& Alphabet() {
  static const std::vector<Letter> letters = {
      {'A', 6, {"00 3a 60", "14 54"}},
      {'B', 6, {"00 0a 4a 59 56 45 05", "45 64 61 50 00"}},
      {'C', 6, {"62 50 10 01 09 1a 5a 68"}},
      {'D', 6, {"00 0a 4a 68 62 40 00"}},
      {'E', 6, {"60 00 0a 6a", "05 55"}},
      {'F', 6, {"00 0a 6a", "05 45"}},
      {'G', 6, {"68 5a 1a 09 01 10 50 61 64 44"}},
      {'H', 6, {"00 0a", "60 6a", "05 65"}},
      {'I', 1, {"00 0a"}},
      {'J', 5, {"02 10 40 52 5a"}},
      {'K', 6, {"00 0a", "6a 04", "26 60"}},
      {'L', 5, {"50 00 0a"}},
      {'M', 7, {"00 0a 34 7a 70"}},
      {'N', 6, {"00 0a 60 6a"}},
      {'O', 6, {"10 50 62 68 5a 1a 08 02 10"}},
      {'P', 6, {"00 0a 4a 69 66 45 05"}},
      {'Q', 6, {"10 50 62 68 5a 1a 08 02 10", "43 60"}},
      {'R', 6, {"00 0a 4a 69 66 45 05", "35 60"}},
      {'S', 6, {"01 10 50 61 64 55 15 06 09 1a 5a 69"}},
      {'T', 6, {"30 3a", "0a 6a"}},
      {'U', 6, {"0a 02 10 50 62 6a"}},
      {'V', 6, {"0a 30 6a"}},
      {'W', 8, {"0a 20 47 60 8a"}},
      {'X', 6, {"00 6a", "0a 60"}},
      {'Y', 6, {"0a 35 6a", "35 30"}},
      {'Z', 6, {"0a 6a 00 60"}},
      {'0', 6, {"10 50 62 68 5a 1a 08 02 10"}},
      {'1', 3, {"07 3a 30"}},
      {'2', 6, {"08 1a 5a 68 66 00 60"}},
      {'3', 6, {"0a 6a 36 55 63 61 50 10 01"}},
      {'4', 6, {"50 5a 03 63"}},
      {'5', 6, {"6a 0a 06 46 64 62 40 00"}},
      {'6', 6, {"5a 1a 08 02 10 50 62 64 56 06"}},
      {'7', 6, {"0a 6a 20"}},
      {'8', 6, {"15 06 09 1a 5a 69 66 55 15 04 01 10 50 61 64 55"}},
      {'9', 6, {"10 50 62 68 5a 1a 08 06 15 65"}},
      {'-', 4, {"05 45"}},
      {'+', 4, {"05 45", "23 27"}},
      {'.', 1, {"00 01"}},
      {'!', 1, {"00 01", "03 0a"}},
      {'&', 7, {"70 18 1a 4a 48 04 01 10 40 74"}},
      {'\'', 1, {"08 0a"}},
      {'/', 4, {"00 4a"}},
      {'$', 6, {"01 10 50 61 64 55 15 06 09 1a 5a 69", "30 3a"}},
  };
  return letters;
}

const Letter* Find(char sign) {
  if (sign >= 'a' && sign <= 'z') sign = char(sign - 'a' + 'A');
  for (const Letter& letter : Alphabet()) {
    if (letter.sign == sign) return &letter;
  }
  return nullptr;
}

constexpr float kGap = 2.5f, kSpace = 3.0f;

float Advance(char sign) {
  const Letter* letter = Find(sign);
  return letter ? float(letter->width) + kGap : kSpace;
}

}  // namespace

float MeshBuilder::LettersWidth(std::string_view text, float height) {
  float width = text.empty() ? 0 : -kGap;
  for (char sign : text) width += Advance(sign);
  return width * height * 0.1f;
}

void MeshBuilder::Letters(std::string_view text, float height, float strokeRadius, int segments) {
  float unit = height * 0.1f, left = LettersWidth(text, height) * 0.5f;
  auto digit = [](char c) { return float(c >= 'a' ? c - 'a' + 10 : c - '0'); };
  for (char sign : text) {
    if (const Letter* letter = Find(sign)) {
      for (std::string_view stroke : letter->strokes) {
        std::vector<Vec3> points;
        for (size_t i = 0; i + 1 < stroke.size(); i += 3) {
          points.push_back({left - digit(stroke[i]) * unit, digit(stroke[i + 1]) * unit, 0});
        }
        if (segments >= 3) {
          // The ends stick out a little, so that strokes join.
          Vec3 first = (points[0] - points[1]).Normalized(),
               last = (points.back() - points[points.size() - 2]).Normalized();
          points.front() += first * (strokeRadius * 0.7f), points.back() += last * (strokeRadius * 0.7f);
          Tube(points, {strokeRadius}, segments, false);
          continue;
        }
        for (size_t i = 0; i + 1 < points.size(); ++i) {
          Vec3 way = (points[i + 1] - points[i]).Normalized() * strokeRadius, side(way.y, -way.x, 0);
          Panel(points[i] - way * 0.7f - side, points[i + 1] - points[i] + way * 1.4f, side * 2, {0, 0, 1});
        }
      }
    }
    left -= Advance(sign) * unit;
  }
}

}  // namespace engine
