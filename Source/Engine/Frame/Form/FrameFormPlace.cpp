#include <algorithm>

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Form/FrameFormTable.h"

namespace {

// A control in its form, along x or y. Its lengths are wide enough for any sum of them.
struct Axis {
    int64_t position, length;  // as the form has them
    int64_t formLength, room;
    bool keepsNear, keepsFar, isCentered;
    float scale;

    int64_t Scale(int64_t value) const { return static_cast<int64_t>(scale * static_cast<float>(value)); }

    int64_t GetLength() const {
        if (scale != 1) return Scale(length);
        return length && keepsNear && keepsFar ? std::max<int64_t>(length + room - formLength, 1) : length;
    }
    int64_t GetPosition(int64_t ownLength) const {
        if (scale != 1) {
            const float spare = static_cast<float>(room) - scale * static_cast<float>(formLength);
            return static_cast<int64_t>(spare) / 2 + Scale(position);
        }
        if (keepsNear) return position;
        if (keepsFar) return position + room - formLength + length - ownLength;
        const int64_t centered = position + room / 2 - ownLength / 2;
        return isCentered ? centered : centered + length / 2 - formLength / 2;
    }
};

TCoord2<Axis> GetAxes(const FrameFormSpec& form, const FrameFormControl& control, const FrameFormRoom& room) {
    const auto has = [&](uint32_t flag) { return (control.flags & flag) != 0; };
    const Coord2i size = has(FRAME_FORM_SCREEN) ? room.screenSize : room.parentSize;
    float scale = 1;
    if (form.scale == FRAME_FORM_SCALE_CONTAIN && size != Coord2i{})
        scale = std::min(static_cast<float>(size.x) / static_cast<float>(form.size.x),
                         static_cast<float>(size.y) / static_cast<float>(form.size.y));
    return {{control.position.x, control.size.x, form.size.x, size.x, has(FRAME_FORM_LEFT),
             has(FRAME_FORM_RIGHT), has(FRAME_FORM_H_CENTER), scale},
            {control.position.y, control.size.y, form.size.y, size.y, has(FRAME_FORM_TOP),
             has(FRAME_FORM_BOTTOM), has(FRAME_FORM_V_CENTER), scale}};
}

int32_t Narrow(int64_t value) {
    return static_cast<int32_t>(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX));
}

}  // namespace

Coord2i IFrameFormGetSize(const FrameFormSpec& form, const FrameFormControl& control,
                          const FrameFormRoom& room) {
    const auto [x, y] = GetAxes(form, control, room);
    return {Narrow(x.GetLength()), Narrow(y.GetLength())};
}

Coord2i IFrameFormGetPosition(const FrameFormSpec& form, const FrameFormControl& control,
                              const FrameFormRoom& room, Coord2i size) {
    const auto [x, y] = GetAxes(form, control, room);
    const Coord2i origin = control.flags & FRAME_FORM_SCREEN ? room.parentCorner : Coord2i{};
    return {Narrow(x.GetPosition(size.x) - origin.x), Narrow(y.GetPosition(size.y) - origin.y)};
}
