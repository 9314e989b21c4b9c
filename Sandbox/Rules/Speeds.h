// How fast people go, in units a second. The server moves them so, and their strides are made for it.
#pragma once

constexpr float MOVE_RUN_SPEED = 300, MOVE_STROLL_SPEED = 110;
constexpr float MOVE_BACKWARD_SPEED = 0.66f * MOVE_RUN_SPEED;
