#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/Ui/Game/Item/GmNameEdit.h"
#include "Vq/Ui/Pregame/Select/Assets.h"
#include "Vq/Ui/Pregame/Select/IUiCharSelect.h"

namespace {

class CUiChDelete final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate(const std::u16string& name) {
        m_name = name;
        GmNameEditCreate(m_frame, TextEncodeId(TEXT_DELETE_PROMPT, name), TextEncodeId(TEXT_SELECT_DELETE));
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override { GmNameEditValidate(m_frame, m_name, notify); }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(10, FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_RIGHT);
        GmNameEditLayout(m_frame, margins);
    }

private:
    std::u16string m_name;
};

}  // namespace

constinit const TFrameProc<std::u16string> UiChDeleteProc = FrameProcOf<CUiChDelete>("UiChDelete");
