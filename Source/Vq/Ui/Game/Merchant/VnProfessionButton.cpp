#include "Vq/Ui/Game/Merchant/VnProfessionButton.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/Merchant/Assets.h"

namespace {

uint32_t GetCell(ECharProfession profession) {
    constexpr uint32_t cells[] = {20, 0, 2, 10, 8, 4, 6, 12, 14, 18, 16};
    return profession < std::size(cells) ? cells[profession] : cells[0];
}

class CProfessionButton final : public CFrameClass {
public:
    static FrameRecipe Base(const ECharProfession& profession) {
        const uint32_t cell = GetCell(profession);
        return GmCtlPictureBtnProc(
            {{.sheet = PICTURE_VN_PROFESSIONS, .pushed = 1, .checkedPushed = 1, .first = cell}});
    }

    void OnFrameCreate(ECharProfession profession) {
        const bool isAnybody = profession == CHAR_PROFESSION_NONE || profession == CHAR_PROFESSION_ANY;
        FrameSetTip(m_frame, 0,
                    UiTipTextProc(TextEncodeId(isAnybody ? TextId{TEXT_VN_ANYBODY}
                                                         : ConstCharGetProfessionName(profession))));
        FrameSetTipPlacement(m_frame, FRAME_TIP_TOP, FRAME_TIP_BOTTOM);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_TOP) && CtlBtnIsChecked(m_frame))
            FrameAddArt(m_frame, update.frameRect, PICTURE_VN_PROFESSION_CHECK, FRAME_CONTENT_TOP);
    }
};

}  // namespace

constinit const TFrameProc<ECharProfession> VnProfessionButtonProc =
    FrameProcOf<CProfessionButton>("VnProfessionButton");
