#include "Vq/Ui/Widgets/UiMissionImage.h"

#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Download/Download.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

class CMissionImage final : public CUiPanel {
    enum { PICTURE, CAPTION };
    static constexpr Coord2f SIZE = {256, 256};
    static constexpr uint32_t CAPTION_COLOR = 0xFFE6E6E6;

public:
    void OnFrameCreate(uint32_t mission) {
        FrameIgnoreMouse(m_frame);
        FrameSetLayer(Create(PICTURE, CtlImgProc(), FRAME_STYLE_FILL_PARENT), 1);
        if (!HasStyle(UI_MISSION_IMAGE_STYLE_NO_FRAME))
            FrameAddClass(Child(PICTURE), UiCtlPanelProc().WithFlags(UI_CTL_PANEL_OUTLINE));
        // The text lies behind the picture, and is visible until that has been loaded.
        if (!HasStyle(UI_MISSION_IMAGE_STYLE_NO_CAPTION)) {
            AddText(CAPTION, TEXT_PICTURE_LOADING,
                    {.textStyle = TEXT_STYLE_HEADER2,
                     .color = CAPTION_COLOR,
                     .styles = FRAME_STYLE_FILL_PARENT | CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER |
                               CTLTEXT_STYLE_SINGLE_LINE});
        }
        Show(mission);
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired.x = desired.y = std::min(available.x, available.y);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MISSION_IMAGE_MSG_SET_MISSION, [&](uint32_t mission) { Show(mission); });
    }

private:
    void Show(uint32_t mission) {
        if (mission >= MISSIONS) return CtlImgSetTexture(Child(PICTURE), {});
        CtlImgSetTexture(Child(PICTURE),
                         {UiPictureMaterialCreate(ConstMissionGetClientData(mission).picture), SIZE});
    }
};

class CReauth final : public CUiPanel {
    enum { BUTTON, TEXT, BOX };

public:
    void OnFrameCreate() {
        AddButton(BUTTON, TEXT_REAUTH_BUTTON, {.styles = CTL_BTN_STYLE_DEFAULT | CTL_BTN_STYLE_WIDTH_6});
        AddText(TEXT, TEXT_REAUTH_NEEDED, {.styles = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER});
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const auto [width, height] = layout.size;
        FrameSetPosSize(Child(TEXT), {width / 8, height * 0.45f}, {width * 0.75f, height / 2});
        const Coord2f size = FrameMeasure(Child(BUTTON), layout.size);
        FrameSetPosSize(Child(BUTTON), {(width - size.x) / 2, height / 4}, size);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(BUTTON, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameEnable(Child(BUTTON), false);
            UiReauthBoxShow(m_frame, BOX);
        });
        notify.On(BOX, UI_MSG_BOX_NOTIFY_CLOSED, [&] { FrameEnable(Child(BUTTON), true); });
    }
};

}  // namespace

constinit const TFrameProc<uint32_t> UiMissionImageProc = FrameProcOf<CMissionImage>("UiMissionImage");
constinit const TFrameProc<> UiReauthProc = FrameProcOf<CReauth>("UiReauth");

HGrMaterial UiPictureMaterialCreate(FileId fileId) {
    constexpr uint32_t magenta = 0xFFFF00FF;
    if (!fileId) return GrBuildColorMaterial(magenta, GR_MATERIAL_INTERFACE);
    DownloadRequest(fileId, DOWNLOAD_FLAG_HIGH_PRIORITY);
    return UiArtCreateMaterial(GrTextureCreateFromFile(fileId), GR_TEXFLAG_FADED);
}
