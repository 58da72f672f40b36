#pragma once
// What the arcade's window is made of. All of it is a cabinet: its light has the colour of the game, its joystick watches,
// and whatever is pressed lies on the deck, under the thumbs.

#include <functional>
#include <string>
#include <vector>

#include "engine/ui/make.h"
#include "game/core/screens/pen_face.h"

namespace machines {

struct SectorContent;

namespace cabinet {

using engine::make::Element;

constexpr float kDeck = 196, kButton = 128;  // units high

struct Stick {
  core::Mood mood;
  float lean = 0;  // degrees, to the right
};
struct Look {
  engine::Color light;
  std::vector<Element> left, right;  // on the deck
  std::function<Stick()> stick;
};
Element Cabinet(const Look& look, const Element& screen);

// Held or tapped, without waiting for the finger's end; yellow if it is the one thing to press. Keep its HoldButton.
Element Pad(std::string name, const std::string& icon, bool isMain = false);
// On a card: a look into the game.
Element GameCard(std::string name, const std::string& title, engine::Color light, const Element& inside,
                 const Element& note, bool isChosen);
engine::Color WordColor(bool isChosen);  // of what is written on it
Element Says(const std::string& text);   // the joystick
// Degrees by `turn`, counter-clockwise.
Element Wheel(const std::vector<SectorContent>& sectors, std::function<float()> turn, float scale);

}  // namespace cabinet
}  // namespace machines
