#include "Base/File/File.h"
#include "Base/Rtl/Log.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Vq/Const/ConstEula.h"
#include "Vq/Ui/Account/ActLoginDialogs.h"
#include "Vq/Ui/Account/ActPanel.h"
#include "Vq/Ui/Controls/UiCtlList.h"

namespace {

// The file may start with a byte order mark.
std::u16string ReadUtf16(std::span<const std::byte> file) {
    std::u16string text(file.size() / sizeof(char16_t), 0);
    std::ranges::copy(file.first(text.size() * sizeof(char16_t)),
                      std::as_writable_bytes(std::span(text)).begin());
    return std::u16string(StrTrim(StrUntilZero(text), u"\uFEFF\r\n"));
}

class CActDlgEula final : public CActPanel {
    enum { TITLE, TEXT, ACCEPT, DECLINE };

public:
    void OnFrameCreate(ENetTerritory territory) {
        m_eula = ConstEulaGet(territory);
        AddText(TITLE, TEXT_EULA_TITLE, {.textStyle = TEXT_STYLE_HEADER2, .name = u"TxtTitle"});
        AddList(TEXT, 0, u"TxtEula");
        AddButton(ACCEPT, TEXT_EULA_ACCEPT, {.styles = CTL_BTN_STYLE_DEFAULT, .name = u"BtnAccept"});
        AddButton(DECLINE, TEXT_EULA_DECLINE, {.styles = CTL_BTN_STYLE_CANCEL, .name = u"BtnDecline"});
        FrameSetForm(m_frame, u"ActDlgEula");
        FrameRegisterMsg(m_frame, FRAME_MSG_LANGUAGE);
        Load(TextGetLanguage());
    }

    void OnFrameLanguage(const FrameMsgLanguage& change) override { Load(change.language); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ACCEPT, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameEnable(m_frame, false);
            FrameNotify(m_frame, ACT_EULA_NOTIFY_ACCEPTED, m_eula.version);
        });
        notify.On(DECLINE, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameEnable(m_frame, false);
            FrameNotify(m_frame, ACT_DIALOG_NOTIFY_CANCELED);
        });
    }

private:
    // The licence can't be accepted before its text is shown.
    void UpdateControls() override { Enable(ACCEPT, !CtlFrameListIsEmpty(Child(TEXT))); }

    void Load(uint32_t language) {
        CtlFrameListClear(Child(TEXT));
        if (const Result<ByteArray> file = FileRead(m_eula.GetFile(language)); !file)
            LogPrintf(LOG_PLAYER, "The licence agreement can't be read: %s", file.Error());
        else if (const std::u16string text = ReadUtf16(*file); !text.empty())
            AddPage(text);
        UpdateControls();
    }

    void AddPage(std::u16string_view text) const {
        const FrameId page = CtlFrameListAddItem(Child(TEXT), 0, 0, CtlTextProc());
        FrameSetTextStyle(page, TEXT_STYLE_BANNER_SUB);
        CtlTextSetText(page, text);
    }

    EulaData m_eula = {};
};

}  // namespace

constinit const TFrameProc<ENetTerritory> ActDlgEulaProc = FrameProcOf<CActDlgEula>("ActDlgEula");
