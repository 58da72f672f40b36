// What tells the player that he must not go on: at restricted yards and at the gates of guarded zones.

#include "game/world/models/draft.h"

namespace world {
namespace {

constexpr uint32_t kDanger = 0xE23D3D, kInk = 0x39435A;

// Four metres of slanted red and white paint across an opening.
void WarningLine(Prop& p) {
  if (p.IsFar()) return;
  for (int i = 0; i < 8; ++i) {
    p.b.Paint(i % 2 ? kTrim : kDanger);
    p.b.Panel({-2.25f + 0.5f * float(i), 0.03f, -0.45f}, {0.5f, 0, 0}, {0.5f, 0, 0.9f}, {0, 1, 0});
  }
}

void WarningSign(Prop& p) {
  p.b.Paint(kMetal);
  for (float x : {-0.8f, 0.8f}) p.Rod({x, 0, -0.07f}, {x, 2.9f, -0.07f}, 0.05f);
  p.b.Paint(kDanger, Surface::Paint);
  p.Box({0, 2.25f, 0}, {2.3f, 1.4f, 0.07f}, 0.03f);
  p.Touch({0, 1.45f, -0.04f}, {1.7f, 2.9f, 0.16f});
  p.Light({0, 2, 1}, kDanger, 0.6f, 4);
  if (p.IsFar()) return;
  p.b.Paint(kTrim);
  p.b.Bar({0, 1.87f, 0.04f}, {2.1f, 0.44f, 0.02f});
  {
    auto top = p.b.At(Vec3(0, 2.3f, 0.05f));
    p.b.Letters("STOP", 0.46f, 0.045f, 0);
  }
  p.b.Paint(kInk);
  auto bottom = p.b.At(Vec3(0, 1.75f, 0.06f));
  p.b.Letters("NO ENTRY", 0.23f, 0.024f, 0);
}

// Where a zone is sold, across the counter in its front.
void TicketBooth(Prop& p) {
  p.b.Paint(0xF2E3C6);
  p.Box({0, 1.25f, 0}, {2.6f, 2.5f, 2});
  p.b.Paint(0x3F7F7A);
  p.Box({0, 2.95f, 0.15f}, {3.1f, 0.9f, 2.7f}, 0.08f);
  p.Touch({0, 1.7f, 0}, {2.6f, 3.4f, 2});
  p.Light({0, 2.3f, 2}, kLampLight, 1, 5);
  if (p.IsFar()) return;
  p.Box({0, 1.05f, 1.15f}, {2.2f, 0.1f, 0.45f}, 0.03f);
  p.b.Paint(0x7FB2CF, Surface::Glass);
  p.b.Bar({0, 1.7f, 1.01f}, {2, 1.1f, 0.04f});
  p.b.Paint(0xFFC531, Surface::Neon);
  auto sign = p.b.At(Vec3(0, 2.74f, 1.53f));
  p.b.Letters("TICKETS", 0.4f, 0.04f, p.IsNear() ? 4 : 0);
}

}  // namespace

WORLD_SHAPED_PROP("TicketBooth", TicketBooth, 1);
WORLD_SHAPED_PROP("WarningLine", WarningLine, 1);
WORLD_SHAPED_PROP("WarningSign", WarningSign, 1);

}  // namespace world
