/*
 * Names keyboard keys, mouse buttons and pad buttons in one enum, so that a single table of states
 * serves them all. Other code computes with its order.
 */
#pragma once
// The keys of keyboard, mouse and gamepad, as the tables of bindings name them.

#include "engine/data/enum.h"

namespace engine {

// A to Z, Digit1 to Digit9 and F1 to F12 must stay unbroken runs, and the pad's keys must follow
// all others, since Take compares with PadSouth. Count sizes the table of states and stays last.
ENGINE_ENUM(Key, None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Digit0,
            Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Escape, Enter, Tab, Space,
            Backspace, Delete, Insert, Home, End, PageUp, PageDown, Left, Right, Up, Down, LeftShift,
            RightShift, LeftControl, RightControl, LeftAlt, RightAlt, Minus, Equals, Comma, Period, Slash,
            Semicolon, Quote, Backquote, LeftBracket, RightBracket, Backslash, F1, F2, F3, F4, F5, F6, F7, F8,
            F9, F10, F11, F12, MouseLeft, MouseRight, MouseMiddle, MouseBack, MouseForward, PadSouth, PadEast,
            PadWest, PadNorth, PadLeftShoulder, PadRightShoulder, PadLeftTrigger, PadRightTrigger,
            PadLeftStick, PadRightStick, PadUp, PadDown, PadLeft, PadRight, PadStart, PadBack, Count);

}  // namespace engine
