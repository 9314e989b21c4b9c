#include "Engine/Map/Vis/MapHorizon.h"

#include <cmath>

namespace {

constexpr MapVisBlock RIM = {-INFINITY, -INFINITY};
constexpr uint8_t SEEN = 1 << MAP_VIS_NORMAL, MIRRORED = 1 << MAP_VIS_REFLECTION;
constexpr int32_t NEAR_STEPS = 10;

int32_t GetSign(int32_t value) { return (value > 0) - (value < 0); }

// From a corner that a ray has reached to the cell that it has crossed: after a step along its longer axis,
// and after one along the other.
struct Probes {
    Coord2i ahead, aside;
};
Probes GetProbes(Coord2i sign, bool isAlongX) {
    const int32_t x = isAlongX, y = !isAlongX;
    if (sign.x > 0 && sign.y >= 0) return {{-x, -y}, {-1, 0}};
    if (sign.y > 0) return {{-y, -y}, {-1, -1}};
    if (sign.x < 0) return {{-y, -x}, {0, -1}};
    return {{-x, -x}, {0, 0}};
}

// Clockwise.
Coord2i GetNextOnRim(Coord2i cell) {
    constexpr int32_t LAST = CMapHorizon::SIDE - 1;
    if (cell.x == LAST && cell.y < LAST) return cell + Coord2i{0, 1};
    if (cell.y == LAST && cell.x > 0) return cell - Coord2i{1, 0};
    if (cell.x == 0 && cell.y > 0) return cell - Coord2i{0, 1};
    return cell + Coord2i{1, 0};
}

}  // namespace

CMapHorizon::CMapHorizon() {
    m_blocks.SetCountRaw(SIDE * STRIDE);
    m_marks.SetCountRaw(SIDE * STRIDE);
    for (TArray<uint32_t>& words : m_seen) words.SetCount(SIDE * ROW_WORDS);
}

void CMapHorizon::Close(float peakZ) {
    m_peakZ = peakZ;
    for (const int32_t y : {0, SIDE - 1}) std::ranges::fill(GetRow(y), RIM);
    for (int32_t y = 0; y < SIDE; ++y) GetRow(y).front() = GetRow(y).back() = RIM;
}

void CMapHorizon::Walk(Coord2i eyeCell, float eyeZ, float waterZ) {
    std::ranges::fill(m_marks, 0);
    const Coord2i first = {SIDE - 1, eyeCell.y}, one = {1, 1};
    Coord2i rim = first;
    bool wasHiddenNear = false;
    do {
        // The two rays cross, so that together they reach all that one sees from anywhere in the eye's cell.
        const Coord2i corner = {rim.y < eyeCell.y || (rim.y == eyeCell.y && rim.x < eyeCell.x),
                                eyeCell.x < rim.x || (rim.x == eyeCell.x && rim.y < eyeCell.y)};
        const bool isHiddenNear = Cast(eyeCell + one - corner, rim + corner, eyeZ, waterZ);
        if (std::exchange(wasHiddenNear, isHiddenNear) || isHiddenNear)
            Cast(eyeCell + corner, rim + one - corner, eyeZ, waterZ);
        rim = GetNextOnRim(rim);
    } while (rim != first);
    m_marks[eyeCell.y * STRIDE + eyeCell.x] |= SEEN | (Get(eyeCell).bottom >= waterZ ? MIRRORED : 0);
    PackMarks();
}

// Each cell that is tested touches the one before it, so no ray gets past the rim.
bool CMapHorizon::Cast(Coord2i from, Coord2i to, float eyeZ, float waterZ) {
    const Coord2i way = to - from, sign = {GetSign(way.x), GetSign(way.y)};
    const bool isAlongX = std::abs(way.x) >= std::abs(way.y);
    const int32_t major = std::abs(isAlongX ? way.x : way.y), minor = std::abs(isAlongX ? way.y : way.x);
    const auto getOffset = [](Coord2i step) { return ptrdiff_t{step.y} * STRIDE + step.x; };
    const Probes probes = GetProbes(sign, isAlongX);
    const ptrdiff_t ahead = getOffset(probes.ahead), aside = getOffset(probes.aside);
    const ptrdiff_t majorStep = isAlongX ? sign.x : sign.y * STRIDE, minorStep = getOffset(sign) - majorStep;
    const MapVisBlock* const blocks = m_blocks.data();
    uint8_t* const marks = m_marks.data();
    const float stopZ = std::min(eyeZ, m_peakZ - 1);  // above this there is nothing left to see

    float z = eyeZ, slope = INFINITY;
    int32_t steps = 0;
    uint8_t mark = SEEN;
    bool isHiddenNear = false;
    // False at the ray's end.
    const auto test = [&](ptrdiff_t cell) {
        const MapVisBlock block = blocks[cell];
        if (z <= block.top) {
            isHiddenNear |= steps < NEAR_STEPS;
            return true;
        }
        if (z > block.bottom) {
            if (block.bottom <= stopZ) {
                // Who looks down over the map's edge sees the water beyond it.
                if (block.bottom == WALL.bottom && slope > 0) marks[cell] |= MIRRORED;
                return false;
            }
            z = block.bottom;
            slope = (z - eyeZ) / float(steps);
        }
        if (z >= waterZ) mark |= MIRRORED;
        marks[cell] |= mark;
        return true;
    };

    ptrdiff_t corner = getOffset(from);
    for (int32_t error = 0;;) {
        corner += majorStep;
        z += slope;
        ++steps;
        if (!(z > stopZ) || !test(corner + ahead)) break;
        error += minor;
        if (error < major) continue;
        error -= major;
        corner += minorStep;
        if (!test(corner + aside)) break;
    }
    return isHiddenNear;
}

void CMapHorizon::PackMarks() {
    // The product gathers the lowest bits of eight bytes in its highest byte.
    constexpr uint64_t LOWEST_BITS = 0x0101010101010101, GATHER = 0x0102040810204080;
    for (const EMapVisType type : {MAP_VIS_NORMAL, MAP_VIS_REFLECTION}) {
        const uint8_t* marks = m_marks.data();
        for (std::byte& bits : std::as_writable_bytes(std::span(m_seen[type]))) {
            uint64_t eight;
            std::memcpy(&eight, marks, sizeof(eight));
            marks += sizeof(eight);
            bits = std::byte((eight >> type & LOWEST_BITS) * GATHER >> 56);
        }
    }
}
