#pragma once
// The cabinet from inside: the list of games, the one that runs and how it ended. Its screen and its deck change, the
// window stays.

#include <memory>
#include <string>
#include <vector>

#include "engine/audio/audio.h"
#include "engine/scene/component.h"
#include "engine/ui/controls.h"
#include "game/core/base/forward.h"
#include "game/machines/arcade/cabinet.h"

namespace core {
class CountdownText;
class PriceButtonView;
}  // namespace core

namespace machines {

class ArcadeScreenHandler;
class IMiniGame;
class MiniGameConfig;
class WheelGame;

class ArcadeScreen : public engine::Component {
 public:
  // From where he closes a game: its card, the game, its end.
  static constexpr const char *InfoPlacement = "info", *GameplayPlacement = "gameplay",
                              *GameOverPlacement = "game_over";

  ArcadeScreen(ArcadeProvider* provider, ArcadeScreenHandler* news);
  ~ArcadeScreen() override;
  void OnCreated() override;
  void OnUpdate() override;

  IMiniGame* Game() const { return _game.get(); }

 private:
  struct Demo;
  static std::unique_ptr<IMiniGame> MakeGame(const MiniGameConfig& config, ArcadeProvider& provider);

  // --- what stands on the screen ---
  void Show(const cabinet::Look& look, const engine::make::Element& screen, const engine::make::Element& over,
            const std::string& title);
  void ShowList();
  void ShowGame();
  void ShowWheel();
  void ShowEnd(int score, int money, bool isRecord);
  engine::make::Element Card(const Demo& demo) const;
  engine::make::Element PriceOf(const char* name, core::WordIDs word, void (ArcadeScreen::*pressed)());
  void RefreshPrices();
  void RefreshWheel();
  cabinet::Stick Watch() const;

  // --- what he does ---
  void Choose(const MiniGameConfig& game);
  void Play();
  void Listen(WheelGame& wheel);
  void Restart();
  void Back();  // out of whatever is open
  void CloseGame(const char* placement);
  void BuySpins(int count);
  void SellTokens();  // he has too few
  void Steer();
  void PlayDemos(float seconds);

  void Begin();
  void OnScore(int score);
  void OnGameOver(int score);
  void Sound(const char* clip) const;
  void Tune(const std::string& clip);

  ArcadeProvider& _provider;
  ArcadeScreenHandler& _news;
  std::vector<std::unique_ptr<Demo>> _demos;
  const MiniGameConfig* _chosen = nullptr;
  bool _hasChosen = false;  // he, not the cabinet
  std::unique_ptr<IMiniGame> _game;
  WheelGame* _wheel = nullptr;  // the game, if it is one
  bool _isOver = false, _isRecord = false;
  int _score = 0, _spins = -1;
  float _calm = 0;    // seconds until a game's end takes his touches
  engine::Vec2 _way;  // what he steers

  engine::Ref<engine::Node> _stage, _balances;
  engine::Ref<engine::Box> _field;
  engine::Ref<engine::Button> _close;
  engine::Ref<engine::Label> _number;
  engine::Ref<engine::Node> _hint;
  engine::Ref<engine::Label> _won;  // what the wheel has brought
  std::vector<engine::Ref<engine::Node>> _hearts;
  engine::Ref<engine::HoldButton> _pads[4];                     // left, right, down, up
  engine::Ref<core::PriceButtonView> _start, _act, _one, _ten;  // a game, a spin, more spins
  engine::Ref<core::CountdownText> _time;                       // to the next free spin
  engine::Ref<engine::AudioSource> _tune;
};

}  // namespace machines
