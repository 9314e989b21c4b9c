// Margins: a rectangle that is filled step by step. Each frame goes to an edge, into the centre or across all
// of it, and may take its room away from those that follow. The same steps place and measure:
//
//     void Arrange(CFrameMargins& margins) override {
//         margins.Shrink(8, FRAME_MARGINS_EDGES);
//         margins.PlaceRow(Child(TITLE));
//         margins.Place(Child(LIST), FRAME_MARGINS_FILL, {.height = FrameAtLeast(100)});
//     }
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Frame/Msg/FrameId.h"

// Each axis needs an edge, the centre or filling.
constexpr uint32_t FRAME_MARGINS_BOTTOM = 0x1;
constexpr uint32_t FRAME_MARGINS_CENTER = 0x2;
constexpr uint32_t FRAME_MARGINS_LEFT = 0x4;
constexpr uint32_t FRAME_MARGINS_RIGHT = 0x8;
constexpr uint32_t FRAME_MARGINS_TOP = 0x10;
constexpr uint32_t FRAME_MARGINS_FILL_X = 0x20;
constexpr uint32_t FRAME_MARGINS_FILL_Y = 0x40;
// The margins lose the frame's width or height at its edge.
constexpr uint32_t FRAME_MARGINS_CONSUME_X = 0x80;
constexpr uint32_t FRAME_MARGINS_CONSUME_Y = 0x100;

constexpr uint32_t FRAME_MARGINS_FILL = FRAME_MARGINS_FILL_X | FRAME_MARGINS_FILL_Y;
// With the top or the bottom.
constexpr uint32_t FRAME_MARGINS_ROW = FRAME_MARGINS_FILL_X | FRAME_MARGINS_CONSUME_Y;
constexpr uint32_t FRAME_MARGINS_EDGES =
    FRAME_MARGINS_BOTTOM | FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP;

// A width or height in place of the measured one, or a limit for it.
struct FrameLength {
    enum ERule : uint8_t { MEASURED, EXACTLY, AT_MOST, AT_LEAST };
    ERule rule = MEASURED;
    float length = 0;
};
constexpr FrameLength FrameExactly(float length) { return {FrameLength::EXACTLY, length}; }
constexpr FrameLength FrameAtMost(float length) { return {FrameLength::AT_MOST, length}; }
constexpr FrameLength FrameAtLeast(float length) { return {FrameLength::AT_LEAST, length}; }

struct FrameMarginsParams {
    FrameLength width = {};
    FrameLength height = {};
};

// Rectangles are in the coordinates of the frame's parent. The first two return where the frame belongs;
// measuring doesn't move it there, and adds the room that it needs to `occupied`.
RectF FrameMarginsPlace(FrameId frame, uint32_t flags, RectF& margins, const FrameMarginsParams& params = {});
RectF FrameMarginsMeasure(FrameId frame, uint32_t flags, RectF& margins, Coord2f& occupied,
                          const FrameMarginsParams& params = {});
// Moves edges inwards, as far as there is room.
void FrameMarginsShrink(float amount, uint32_t edges, RectF& margins);
void FrameMarginsConsume(float amount, uint32_t edges, RectF& margins, Coord2f& occupied);

// Places frames or measures them, for code that serves both.
class CFrameMargins {
public:
    static CFrameMargins ForPlacing(Coord2f size) { return {size, false}; }
    static CFrameMargins ForMeasuring(Coord2f available) { return {available, true}; }

    // A frame that doesn't exist takes no room.
    RectF Place(FrameId frame, uint32_t flags, const FrameMarginsParams& params = {});
    void Shrink(float amount, uint32_t edges);

    // Across the top or the bottom, or in the middle of the top. What follows gets the rest.
    RectF PlaceRow(FrameId frame, const FrameMarginsParams& params = {}) {
        return Place(frame, FRAME_MARGINS_TOP | FRAME_MARGINS_ROW, params);
    }
    RectF PlaceBottomRow(FrameId frame, const FrameMarginsParams& params = {}) {
        return Place(frame, FRAME_MARGINS_BOTTOM | FRAME_MARGINS_ROW, params);
    }
    RectF PlaceCenteredRow(FrameId frame, const FrameMarginsParams& params = {}) {
        return Place(frame, FRAME_MARGINS_TOP | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_Y, params);
    }

    bool IsMeasuring() const { return m_isMeasuring; }
    // What is still free.
    const RectF& GetRect() const { return m_rect; }
    // The size that all steps so far need.
    Coord2f GetOccupied() const { return m_needed; }

private:
    CFrameMargins(Coord2f size, bool isMeasuring)
        : m_rect{0, 0, size.x, size.y}, m_isMeasuring(isMeasuring) {}

    RectF m_rect;
    Coord2f m_consumed = {};
    Coord2f m_needed = {};
    bool m_isMeasuring;
};
