#include "Vq/Ui/Game/Panels/GmViewFrames.h"

#include "Engine/Controls/Ctl.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Game/Panels/GmPanels.h"

FrameId CGmViewFrames::Create(GmChildCode code, const GmChild& child, const GmChildDesc& desc) {
    const uint32_t guard = desc.styles & FRAME_STYLE_MODAL ? UiCtlEditGetGuardStyle() : 0;
    const FrameId frame = GmCreate(m_view, code, child, desc.styles | guard, desc.name);
    if (frame && desc.layer) FrameSetLayer(frame, desc.layer);
    if (frame && IsHidden(code)) FrameShow(frame, false);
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
    const uint32_t bit = 1u << type;
    if (!show)
        m_hidden[code] |= bit;
    else if (const auto reasons = m_hidden.find(code);
             reasons != m_hidden.end() && !(reasons->second &= ~bit))
        m_hidden.erase(reasons);
    if (const FrameId child = Get(code)) FrameShow(child, !IsHidden(code));
}

bool CGmViewFrames::IsHiddenBy(GmChildCode code, EGmShowType type) const {
    const auto reasons = m_hidden.find(code);
    return reasons != m_hidden.end() && reasons->second >> type & 1;
}

void CGmViewFrames::ShowHud(EGmShowType type, bool show) {
    ASSERT(type == SHOW_CINEMATIC || type == SHOW_WORLD_MAP);
    const uint32_t first = type == SHOW_CINEMATIC ? CONTROL_BOOK : CONTROL_BUNDLE;
    const uint32_t end = type == SHOW_CINEMATIC ? CONTROL_HUD_TERM : CONTROL_WORLD_MAP;
    for (uint32_t code = first; code < end; ++code) SetShown(code, type, show);
    for (const GmDialogRow& row : GmPanelsGet().dialogs) SetShown(*row.dialog, type, show);
    for (uint32_t place = 0; place < GM_MENU_PLACES; ++place)
        SetShown(CONTROL_START_MENU_ICON_FIRST + place, type, show);
    ShowSpawnedParties();
}

void CGmViewFrames::ShowSpawnedParties() const {
    for (const FrameId child : CtlGetChildren(m_view))
        if (FrameGetChildCode(child) == CONTROL_PARTY_SPAWNED)
            FrameShow(child, !IsHidden(CONTROL_PARTY_MAIN));
}

// A dialog that tests leave out has no child.
GmChildCode::GmChildCode(const GmDialogBase& dialog) {
    const TArray<GmDialogRow>& rows = GmPanelsGet().dialogs;
    const auto row = std::ranges::find(rows, &dialog, &GmDialogRow::dialog);
    code = CONTROL_DIALOG_FIRST + static_cast<uint32_t>(row - rows.begin());
}
