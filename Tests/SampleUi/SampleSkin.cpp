#include "Tests/SampleUi/SampleSkin.h"

#include "Sandbox/Content/Sample/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"

namespace {

class CMessageBox final : public CFrameClass {
public:
    static FrameRecipe Base(const CodedString& text) { return UiCtlDlgMsgProc(text); }
    void OnFrameCreate() { FrameAddClass(m_frame, UiCtlDlgProc()); }
};

struct Icons {
    HFrameImageList list = UiArtCreateImageList(PICTURE_SAMPLE_ICONS);
};

}  // namespace

constinit const TFrameProc<CodedString> SampleMsgProc = FrameProcOf<CMessageBox>("SampleMsg");

void SampleSkinApply(FrameId frame) {
    const std::pair<const FrameProc*, FrameRecipe> skins[] = {
        {&CtlBtnProc, UiCtlBtnProc()},
        {&CtlScrollProc, UiCtlScrollProc()},
        {&CtlTextSelectableProc, UiCtlAutoListItemProc()},
        {&CtlViewProc, UiCtlViewProc()},
        {&CtlEditAutoCompleteProc, UiCtlEditAutoProc()},
        {&CtlEditProc, UiCtlEditBoxProc()},
        {&CtlListProc, UiCtlListProc()},
        {&CtlDropListProc, UiCtlDropListProc()},
        {&CtlSliderProc, UiCtlSliderProc()},
        {&CtlProgressProc, UiCtlProgressStatProc()},
        {&CtlPageProc, UiCtlTabPageProc()},
    };
    for (const auto& [kind, skin] : skins)
        if (FrameHasClass(frame, *kind) && !FrameHasClass(frame, *skin.GetProc()) &&
            !FrameHasClass(frame, UiCtlTabBtnProc))
            FrameAddClass(frame, skin);
    if (FrameHasClass(frame, CtlProgressProc)) UiCtlProgressStatSetSkin(frame, UI_STAT_SKIN_EXPERIENCE);
    for (const FrameId child : CtlGetChildren(frame)) SampleSkinApply(child);
}

const HFrameImageList& SampleSkinGetIcons() { return FrameGetShared<Icons>().list; }
