#include "Vq/Ui/Account/ActMotd.h"

#include "Base/File/File.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Account/ActAnnouncements.h"
#include "Vq/Ui/Account/ActPanel.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Link/UiLink.h"

namespace {

constexpr uint32_t ITEM_STYLE_OPEN = 0x2000;

class CItem final : public CUiPanel {
    enum { EXPAND, HEADER, BODY };

public:
    void OnFrameCreate(const ActAnnouncement& announcement) {
        const bool isTraditional = TextGetLanguage() == TEXT_LANGUAGE_CHINESE_TRADITIONAL;
        FrameSetCursor(Create(EXPAND, UiCtlBtnExpandProc()), FRAME_CURSOR_HAND);
        FrameSetCursor(AddMarkup(HEADER, announcement.header,
                                 {.textStyle = isTraditional ? TEXT_STYLE_EMPHASIS : TEXT_STYLE_HEADER1,
                                  .color = isTraditional ? UI_COLOR_WHITE : UI_COLOR_TEXT}),
                       FRAME_CURSOR_HAND);
        FrameSetMouseFlags(AddMarkup(BODY, announcement.text), FRAME_MOUSE_FLAG_LEFT, 0);
        SetOpen(HasStyle(ITEM_STYLE_OPEN));
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float mark = 16, indent = 20, margin = 4, gap = 10, space = 20;
        margins.Place(Child(EXPAND), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT,
                      {FrameExactly(mark), FrameExactly(mark)});
        margins.Shrink(indent, FRAME_MARGINS_LEFT);
        margins.Shrink(margin, FRAME_MARGINS_RIGHT);
        margins.PlaceRow(Child(HEADER));
        if (FrameIsShown(Child(BODY))) {
            margins.Shrink(gap, FRAME_MARGINS_TOP);
            margins.PlaceRow(Child(BODY));
        }
        margins.Shrink(space, FRAME_MARGINS_TOP);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(EXPAND, CTL_BTN_NOTIFY_CLICKED, [&] { Toggle(); });
        notify.On(HEADER, FRAME_NOTIFY_MOUSE_DOWN, [&] { Toggle(); });
        notify.On(HEADER, CTL_TEXTML_NOTIFY_LINK, [&] { Toggle(); });
        notify.On(BODY, CTL_TEXTML_NOTIFY_LINK, [&](const CtlTextMlClick& click) {
            const std::u16string address = CtlTextMlGetLinkParam(Child(BODY), click.linkId);
            UiOpenUrlWide(address.empty() ? CtlTextMlGetLinkText(Child(BODY), click.linkId) : address);
        });
    }

private:
    void Toggle() const {
        UiPlaySound(SOUND_CARD_SELECT);
        SetOpen(!FrameIsShown(Child(BODY)));
    }
    void SetOpen(bool isOpen) const {
        FrameShow(Child(BODY), isOpen);
        CtlBtnSetChecked(Child(EXPAND), isOpen);
        FrameInvalidateSize(m_frame);
        FrameInvalidateLayout(m_frame);
    }
};
constinit const TFrameProc<ActAnnouncement> ItemProc = FrameProcOf<CItem>("ActMotdItem");

TArray<ActAnnouncement> Collect(ENetTerritory territory) {
    TArray<ActAnnouncement> list;
    CProfile file;
    if (FileExists(NET_ANNOUNCEMENTS_FILE) && file.AddFile(NET_ANNOUNCEMENTS_FILE))
        ActAnnouncementsAddFromFile(list, file, std::max(territory, TERRITORY_AMERICA), TextGetLanguage());
    ActAnnouncementsAddFeasts(list, TimeGetFileTime());
    ActAnnouncementsAddWeek(list, ConstCharGetWeeklyRotationA(), ConstCharGetWeeklyRotationB());
    return list;
}

class CMotd final : public CActPanel {
    enum { TITLE, LIST };

public:
    static FrameRecipe Base() { return UiCtlDlgProc(); }

    void OnFrameCreate() {
        AddText(TITLE, TEXT_MOTD_TITLE, {.textStyle = TEXT_STYLE_HEADER2, .name = u"Announce"});
        AddList(LIST, 0, u"List");
        FrameSetForm(m_frame, u"Motd");
        FrameSetOpacity(m_frame, 0);
        FrameRegisterMsg(m_frame, FRAME_MSG_LANGUAGE, FRAME_MSG_NET);
        Rebuild();
    }

    void OnFrameLanguage(const FrameMsgLanguage&) override { Rebuild(); }
    void OnFrameNet(const FrameMsgNet& net) override {
        net.On(NET_EVENT_TERRITORY, [&] { Rebuild(); });
        net.On(NET_EVENT_ANNOUNCEMENTS, [&] { Rebuild(); });
    }

private:
    void Rebuild() const {
        constexpr float fadeSeconds = 0.25f;
        constexpr uint32_t itemsMax = 100;  // whatever a server sends
        const std::optional<ENetTerritory> territory = NetGameClientGetLoginStatus();
        if (!territory) return FrameFadeOpacity(m_frame, 1, 0, fadeSeconds);

        CtlFrameListClear(Child(LIST));
        const TArray<ActAnnouncement> list = Collect(*territory);
        for (uint32_t i = 0; i < list.Count() && i < itemsMax; ++i)
            CtlFrameListAddItem(Child(LIST), i ? 0 : ITEM_STYLE_OPEN, i, ItemProc(list[i]));
        FrameFadeOpacity(m_frame, list.IsEmpty(), !list.IsEmpty(), fadeSeconds);
    }
};

}  // namespace

constinit const TFrameProc<> ActMotdProc = FrameProcOf<CMotd>("ActMotd");
