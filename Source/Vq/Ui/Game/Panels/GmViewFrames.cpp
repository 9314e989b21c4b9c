#include "Vq/Ui/Game/Panels/GmViewFrames.h"

#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"

FrameId CGmViewFrames::Create(GmChildCode code, const GmChild& child, const GmChildDesc& desc) {
    const bool isUnasked = desc.styles & FRAME_STYLE_MODAL && !FrameIsInputHandled();
    const FrameId frame =
        GmCreate(m_view, code, child, desc.styles | (isUnasked ? FRAME_STYLE_LEAVES_KEYS : 0), desc.name);
    if (frame && desc.layer) FrameSetLayer(frame, desc.layer);
    if (frame && code < m_hidden.size() && IsHidden(code)) FrameShow(frame, false);
    return frame;
}

FrameId CGmViewFrames::Replace(GmChildCode code, const GmChild& child, const GmChildDesc& desc) {
    Destroy(code);
    return Create(code, child, desc);
}

FrameId CGmViewFrames::ReplaceWithWindow(GmChildCode code, const GmChild& child, uint32_t styles,
                                         uint32_t windowFlags) {
    const FrameId frame = Replace(code, child, {styles});
    FrameAddClass(frame, UiCtlDlgProc().WithFlags(windowFlags));
    return frame;
}

void CGmViewFrames::Destroy(GmChildCode code) const {
    for (FrameId child = Get(code); child && !FrameIsDestroying(child); child = Get(code))
        FrameDestroy(child);
}

void CGmViewFrames::SetShown(GmChildCode code, EGmShowType type, bool show) {
    ASSERT(code < m_hidden.size() && type < SHOW_TYPES);
    const uint32_t bit = 1u << type;
    m_hidden[code] = static_cast<uint8_t>(show ? m_hidden[code] & ~bit : m_hidden[code] | bit);
    if (const FrameId child = Get(code)) FrameShow(child, !m_hidden[code]);
}

void CGmViewFrames::ShowHud(EGmShowType type, bool show) {
    ASSERT(type == SHOW_CINEMATIC || type == SHOW_WORLD_MAP);
    const uint32_t first = type == SHOW_CINEMATIC ? CONTROL_BOOK : CONTROL_BUNDLE;
    const uint32_t end = type == SHOW_CINEMATIC ? CONTROL_DIRECTLY_MAPPED_TERM : CONTROL_WORLD_MAP;
    for (uint32_t code = first; code < end; ++code) SetShown(code, type, show);
    for (uint32_t dialog = 0; dialog < DLGS; ++dialog) SetShown(EGmDialog{dialog}, type, show);
    ShowSpawnedParties();
}

void CGmViewFrames::ShowSpawnedParties() const {
    for (const FrameId child : CtlGetChildren(m_view))
        if (FrameGetChildCode(child) == CONTROL_PARTY_SPAWNED)
            FrameShow(child, !IsHidden(CONTROL_PARTY_MAIN));
}
