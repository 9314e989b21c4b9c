// Layout anchors put a frame's children, by their codes, into the corners, sides and centre of its client
// area, or next to each other. They are followed whenever the frame is laid out, and measure it where its
// classes don't.
//
//     FrameAddLayoutAnchor(m_frame, ICON, FRAME_ANCHOR_LEFT | FRAME_ANCHOR_TOP);
//     FrameAddLayoutAnchor(m_frame, TEXT, FRAME_ANCHOR_RIGHT_OF | FRAME_ANCHOR_TOP | FRAME_ANCHOR_SPACING);
#pragma once

#include "Engine/Frame/Msg/FrameId.h"

// Next to the sibling
constexpr uint32_t FRAME_ANCHOR_ABOVE = 0x1;
constexpr uint32_t FRAME_ANCHOR_RIGHT_OF = 0x2;
constexpr uint32_t FRAME_ANCHOR_LEFT_OF = 0x4;
constexpr uint32_t FRAME_ANCHOR_BELOW = 0x8;
constexpr uint32_t FRAME_ANCHOR_CELL_EDGES = 0x10;  // to all that stands in its column or row
constexpr uint32_t FRAME_ANCHOR_SPACING = 0x20;     // a line of text away
// Aligned with the sibling, or in the area
constexpr uint32_t FRAME_ANCHOR_BOTTOM = 0x40;
constexpr uint32_t FRAME_ANCHOR_CENTER = 0x80;
constexpr uint32_t FRAME_ANCHOR_LEFT = 0x100;
constexpr uint32_t FRAME_ANCHOR_RIGHT = 0x200;
constexpr uint32_t FRAME_ANCHOR_TOP = 0x400;
constexpr uint32_t FRAME_ANCHOR_AREA = 0x800;  // as the first anchor always is
// The frame's size
constexpr uint32_t FRAME_ANCHOR_FILL_X = 0x1'0000;
constexpr uint32_t FRAME_ANCHOR_FILL_Y = 0x2'0000;
constexpr uint32_t FRAME_ANCHOR_IGNORE_HEIGHT = 0x4'0000;  // when the frame is measured
constexpr uint32_t FRAME_ANCHOR_IGNORE_WIDTH = 0x8'0000;
// Along the edge that it shares with the sibling
constexpr uint32_t FRAME_ANCHOR_MATCH_SIBLING = 0x10'0000;
constexpr uint32_t FRAME_ANCHOR_LIMIT_SIBLING = 0x20'0000;
constexpr uint32_t FRAME_ANCHOR_AT_LEAST_SIBLING = 0x40'0000;
constexpr uint32_t FRAME_ANCHOR_SKIP_HIDDEN = 0x400'0000;

// The sibling is the child of an earlier anchor.
constexpr uint32_t FRAME_ANCHOR_PREVIOUS = ~0u;
void FrameAddLayoutAnchor(FrameId frame, uint32_t childCode, uint32_t flags,
                          uint32_t siblingCode = FRAME_ANCHOR_PREVIOUS);
