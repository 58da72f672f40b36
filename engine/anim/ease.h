#pragma once
// Curves that shape a motion: from 0 at t = 0 to 1 at t = 1.

namespace engine {

using Ease = float (*)(float t);

namespace ease {
float Linear(float t);
float In(float t);
float InStrong(float t);
float Out(float t);
float OutStrong(float t);
float InOut(float t);
float InOutStrong(float t);
float InBack(float t);   // draws back first
float OutBack(float t);  // shoots over and settles
float InOutBack(float t);
float Spring(float t);  // swings around the end
float Bounce(float t);  // falls on the end and bounces
float Wobble(float t);  // swings about the start, less and less, and ends there: at 0
}  // namespace ease

}  // namespace engine
