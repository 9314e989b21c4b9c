#include "Engine/Frame/FrameForm.h"

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"
#include "Engine/Frame/IFrameHooks.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

Coord2i Round(Coord2f value) { return {MathRoundToInt(value.x), MathRoundToInt(value.y)}; }
Coord2f ToUnits(Coord2i value) { return {static_cast<float>(value.x), static_cast<float>(value.y)}; }

FrameFormRoom GetRoom(Coord2f parentSize, Coord2f parentCorner = {}) {
    return {Round(parentSize), Round(FrameGetScreenSize()), Round(parentCorner)};
}

void Apply(FrameId frameId, const FrameFormSpec& form) {
    Frame* frame = IFrameGetOrRoot(frameId);
    if (!frame) return;
    frame->input.form = &form;
    IFrameLayoutQueue(*frame);
    for (const FrameFormControl& control : form.controls) {
        Frame* child = control.name.empty() ? IFrameFindChild(*frame, control.childCode)
                                            : IFrameFindChild(*frame, control.name);
        if (!child) continue;
        child->input.parentForm = &form;
        child->input.formControl = &control;
        IFrameLayoutQueue(*child);
    }
}

}  // namespace

void FrameSetForm(FrameId frame, std::u16string_view formName) {
    if (const FrameFormSpec* form = IFrameFormFind(formName)) return Apply(frame, *form);
    LogPrintf(LOG_ERROR, "Frame: There is no form '%s' for %s", formName,
              frame ? FrameGetPath(frame) : "the screen");
}

void FrameRegisterForm(FrameId frame, std::u16string_view formName, Coord2i size,
                       std::span<const FrameFormControl> controls) {
    ASSERT(!formName.empty() && !controls.empty());
    Apply(frame, IFrameFormAdd(formName, {.size = size, .controls = TArray<FrameFormControl>(controls)}));
}

Coord2f IFrameFormGetDefaultSize(const Frame& frame) {
    return frame.input.form ? ToUnits(frame.input.form->size) : Coord2f{};
}

Coord2f IFrameFormGetSize(const Frame& frame, Coord2f parentSize) {
    if (!frame.input.formControl) return {};
    return ToUnits(IFrameFormGetSize(*frame.input.parentForm, *frame.input.formControl, GetRoom(parentSize)));
}

std::optional<Coord2f> IFrameFormGetPosition(const Frame& frame, Coord2f parentCorner, Coord2f parentSize,
                                             Coord2f size) {
    if (!frame.input.formControl) return {};
    return ToUnits(IFrameFormGetPosition(*frame.input.parentForm, *frame.input.formControl,
                                         GetRoom(parentSize, parentCorner), Round(size)));
}

Coord2f IFrameFormGetMaxSize(const Frame& frame) {
    return frame.input.formControl ? ToUnits(frame.input.formControl->maxSize) : Coord2f{};
}
