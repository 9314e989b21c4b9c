#include "Vq/Ui/Game/Map/GmMapInfo.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Text/Assets.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Map/Assets.h"
#include "Vq/Ui/Game/Map/GmMapWedge.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Icons/UiTabard.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"
#include "Vq/Ui/Widgets/Assets.h"
#include "Vq/Ui/Widgets/UiCtlDistrict.h"
#include "Vq/Ui/Widgets/UiMissionImage.h"

namespace {

CodedView DescribeHolder(const GuildLocation* holder) {
    if (!holder) return TextEncodeId(TEXT_MAP_HELD_BY_NOBODY);
    const CodedString guild(TextEncodeId(
        TEXT_MAP_HELD_BY, TextEncodeId(TEXT_GUILD_WITH_TAG, holder->name.View(), holder->tag.View())));
    const uint32_t faction = holder->faction.faction;
    const TextId factionText = faction < 2 ? ConstCharGetFactionText(faction) : TEXT_ID_UNKNOWN;
    return TextConcatId(TextConcatId(guild, TEXT_ID_LINE_BREAK), TEXT_MAP_HOLDER_POINTS,
                        TextEncodeId(factionText), holder->faction.points);
}

// The holder's cape in a frame.
class CHolder final : public CFrameClass {
public:
    static FrameRecipe Base() { return UiTabardProc(); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArtFrameThirds(m_frame, update.frameRect, PICTURE_MAP_HOLDER_FRAME,
                                   FRAME_CONTENT_BACKGROUND);
    }
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {8, 8, 8, 5}; }
};
constinit const TFrameProc<> HolderProc = FrameProcOf<CHolder>("GmMapHolder");

class CPortRow final : public CGmListRow {
    enum { NAME };
    void Build() override {
        GmCtlRowSetTitle(m_frame, AddText(NAME, ConstMissionGetClientData(GetId()).name));
    }
    void Refresh() override {}
    void Arrange(CFrameMargins& margins) override { margins.PlaceRow(Child(NAME)); }
};
constinit const TFrameProc<uint32_t> PortRowProc = FrameProcOf<CPortRow>("GmMapPort");

class CMapInfo final : public CUiPanel {
    enum { CANCEL, TRAVEL, DISTRICT, RULE, PORTS, PICTURE, HOLDER, DESCRIPTION, PORTS_LABEL, TITLE };

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_POPUP | FRAME_STYLE_EPHEMERAL;
        return UiCtlDlgProc();
    }

    void OnFrameCreate(const GmMapInfo& info) {
        m_anchor = info.anchor;
        const MissionClientData& data = ConstMissionGetClientData(info.mission);
        const bool isQuay = data.flags & MISSION_FLAG_BY_PORT, isHall = data.type == MISSION_TYPE_GUILD_HALL;

        AddText(TITLE, TEXT_ID_EMPTY,
                {.textStyle = TEXT_STYLE_HEADER2,
                 .styles = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_SINGLE_LINE,
                 .name = u"TxtTitle"});
        Create(PICTURE, UiMissionImageProc(MISSIONS), 0, u"ImgThumb");
        FrameSetLayer(Create(HOLDER, HolderProc(), FRAME_STYLE_HIDDEN, u"TabardAlliance"), 1);
        Create(DESCRIPTION, UiCtlViewProc({0, CtlTextMlProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT, u"TxtDesc");
        if (isQuay) AddPorts(data.world);
        if (!isHall) Create(DISTRICT, UiCtlDistrictProc(), UI_CTL_DISTRICT_STYLE_FULL_WIDTH, u"District");
        AddButton(CANCEL, TEXT_CANCEL, {.styles = CTL_BTN_STYLE_CANCEL, .name = u"BtnCancel"});
        AddButton(TRAVEL, TEXT_TRAVEL, {.styles = CTL_BTN_STYLE_DEFAULT, .name = u"BtnTravel"});
        FrameSetForm(m_frame, isQuay   ? u"GmMapInfo-UsingPortList"
                              : isHall ? u"GmMapInfo-GuildHall"
                                       : u"GmMapInfo");

        const std::optional<uint32_t> port = isQuay ? GetPort() : std::nullopt;
        // A quay without a port to sail to is only described.
        FrameEnable(Child(TRAVEL), !isQuay || port);
        if (isQuay && !port) FrameEnable(Child(DISTRICT), false);
        SetTarget(port.value_or(info.mission));
        FrameRegisterMsg(m_frame, UI_MSG_FRONTIERS_CHANGED);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_SCOPE, 0);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_DECORATION))
            GmMapDrawWedge(m_frame, update.frameRect, m_anchor, FRAME_CONTENT_DECORATION);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });
        notify.On(TRAVEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, MAP_INFO_NOTIFY_TRAVEL); });
        notify.On(DISTRICT, UI_CTL_DISTRICT_NOTIFY_CHOSEN, [&](const UiDistrict& district) {
            m_target.territory = district.territory;
            m_target.language = district.language;
            m_target.number = district.number;
        });
        notify.On(PORTS, CTL_FRAMELIST_NOTIFY_SELECTED, [&](uint32_t port) { SetTarget(port); });
        notify.On(PORTS, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& row) {
            row.On(GM_CTL_ROW_NOTIFY_ACTIVATED, [&] { CtlBtnClick(Child(TRAVEL)); });
        });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(MAP_INFO_MSG_GET_TARGET, [&](UiDistrict& target) { target = m_target; });
        msg.On(UI_MSG_FRONTIERS_CHANGED, [&] { Refresh(); });
    }

private:
    void AddPorts(uint32_t world) {
        Create(RULE, UiCtlSeparatorProc(), UI_CTL_SEPARATOR_STYLE_VERTICAL, u"GapPorts");
        const FrameId list =
            Create(PORTS, UiCtlViewProc({CTL_FRAMELIST_STYLE_SELECT_FIRST, CtlFrameListSelectProc()}),
                   CTL_VIEW_STYLE_SCROLL_ON_RIGHT, u"ListPorts");
        FrameAddClass(list, UiCtlPanelProc());
        for (const uint32_t port : GmMapGetPortList(world))
            if (ConstMissionGetClientData(port).world != world)
                CtlFrameListAddItem(list, 0, port, PortRowProc(port));
        AddText(PORTS_LABEL, GetPort() ? TEXT_MAP_PORTS : TEXT_MAP_NO_PORTS,
                {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_SINGLE_LINE, .name = u"TxtPorts"});
    }
    std::optional<uint32_t> GetPort() const {
        return FrameSendMsg(Child(PORTS), CTL_FRAMELIST_MSG_GET_SELECTION);
    }

    void SetTarget(uint32_t mission) {
        m_target = UiGetPreferredDistrict(mission);
        m_target.mission = mission;
        m_target.number = 0;
        Refresh();
    }

    void Refresh() const {
        const MissionClientData& data = ConstMissionGetClientData(m_target.mission);
        if (const FrameId district = Child(DISTRICT)) {
            UiDistrict shown = m_target;
            shown.mission = GmMapGetTravelTarget(m_target.mission);
            UiCtlDistrictSet(district, shown);
        }
        FrameSendMsg(Child(PICTURE), UI_MISSION_IMAGE_MSG_SET_MISSION, m_target.mission);
        CtlTextSetCodedText(Child(TITLE), TextEncodeId(data.name));

        const GuildLocation* holder =
            data.factionThreshold ? GuildCliLocationFind(m_target.mission) : nullptr;
        CodedString description;
        if (data.factionThreshold) description = TextConcatId(DescribeHolder(holder), TEXT_PARAGRAPH);
        CtlTextMlSetCodedText(CtlViewGetPage(Child(DESCRIPTION)),
                              TextConcatId(description, data.description));
        FrameShow(Child(HOLDER), holder);
        if (holder) FrameSendMsg(Child(HOLDER), UI_TABARD_MSG_SET, {.tabard = holder->tabard});
    }

    Coord2f m_anchor = {};
    UiDistrict m_target;
};

}  // namespace

constinit const TFrameProc<GmMapInfo> GmMapInfoProc = FrameProcOf<CMapInfo>("GmMapInfo");
