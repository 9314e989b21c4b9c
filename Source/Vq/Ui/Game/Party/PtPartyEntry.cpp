#include "Vq/Ui/Game/Party/PtPartyEntry.h"

#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtUtil.h"
#include "Vq/Ui/Game/Status/GmAgentLabel.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

// The party's members: each player with his heroes behind him, then the henchmen.
class CMembersTip final : public UiTip {
public:
    explicit CMembersTip(uint32_t party) : m_party(party) {}

    CodedString GetText() override {
        CodedString text;
        const auto add = [&](TTextId<0, 2> line, AgentId agent, CodedView name) {
            if (!text.IsEmpty()) TextAppendId(text, TEXT_ID_LINE_BREAK);
            TextAppendCoded(text, TextEncodeId(line, CodedString(GmPosseAgentProfessionText(agent, true)),
                                               name.IsEmpty() ? TextEncodeId(TEXT_OUT_OF_SIGHT) : name));
        };
        for (const PartyPlayer& player : PartyCliGetPlayers(m_party)) {
            add(TEXT_PT_MEMBER, CharCliPlayerGetAgent(player.id), CharCliPlayerGetName(player.id));
            for (const PartyHero& hero : PartyCliGetHeroes(m_party))
                if (hero.owner == player.id)
                    add(TEXT_PT_MEMBER_HERO, hero.agent, CharCliAgentGetName(hero.agent));
        }
        for (const PartyHenchman& henchman : PartyCliGetHenchmen(m_party))
            add(TEXT_PT_MEMBER, henchman.agent, henchman.name);
        return text;
    }
    bool OnMessage(FrameMsg& msg) override { return PtIsMemberListMsg(msg.GetId()); }
    TArray<FrameMsgId> GetMessages() override {
        TArray<FrameMsgId> messages;
        messages.Append(PT_MEMBER_LIST_MSGS);
        return messages;
    }

private:
    const uint32_t m_party;
};

class CPartyEntry final : public CGmListRow {
    enum { LEADER, COUNT };

public:
    // The tip opens beside the entry, on the side with more room, and covers none of its neighbours.
    void OnFrameRect(const FrameMsgRectChanged&) override {
        GmCornerPlaceTip(m_frame, {.isRight = GmCornerOf(m_frame).isRight, .isLow = true, .isTall = true});
    }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT || !m_leader) return;
        const uint32_t flags = mouse.flags & FRAME_MOUSE_DOUBLE_CLICK
                                   ? UiMsgGameSelect::FLAG_DUE_TO_CLICK | UiMsgGameSelect::FLAG_DBL_CLICK
                                   : UiMsgGameSelect::FLAG_DUE_TO_CLICK | UiMsgGameSelect::FLAG_NO_INTERACT;
        FrameBroadcastMsg(UI_MSG_GAME_SELECT_PLAYER, {flags, m_leader});
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(4, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        margins.Shrink(2, FRAME_MARGINS_TOP | FRAME_MARGINS_BOTTOM);
        margins.Place(Child(COUNT), FRAME_MARGINS_RIGHT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
        margins.Place(Child(LEADER), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
    }

private:
    void Build() override {
        Create(LEADER, GmAgentDollLabelProc(), AGENT_LABEL_STYLE_CHARACTER | FRAME_STYLE_MEASURED);
        GmCtlRowSetTitle(m_frame, FrameIgnoreMouse(AddText(COUNT, TEXT_ID_EMPTY)));
        Tint(false);
        FrameRegisterMsg(m_frame, UI_MSG_TARGET_CHANGED);
        FollowTarget();
    }
    void Refresh() override {
        const uint32_t party = GetParty(), size = PtPartyGetSize(party);
        const std::span<const PartyPlayer> players = PartyCliGetPlayers(party);
        const uint32_t leader = players.empty() ? 0 : players[0].id;
        if (leader && std::exchange(m_leader, leader) != leader)
            FrameSendMsg(Child(LEADER), AGENT_LABEL_MSG_SET_PLAYER, leader);
        const bool isAlone = size < 2;
        CtlTextSetCodedText(Child(COUNT),
                            isAlone ? TextEncodeId(TEXT_ID_EMPTY) : TextEncodeId(TEXT_PT_COUNT, size));
        if (isAlone) return FrameClearTip(m_frame);
        if (!FrameHasTip(m_frame))
            FrameSetTip(m_frame, 0,
                        UiTipFactoryProc([party] { return std::make_unique<CMembersTip>(party); }));
    }
    void OnRowMessage(FrameMsg& msg) override {
        msg.On(CTL_ITEM_MSG_SELECT, [&] { Tint(true); });
        msg.On(CTL_ITEM_MSG_DESELECT, [&] { Tint(false); });
        msg.On(UI_MSG_TARGET_CHANGED, [&] { FollowTarget(); });
    }

    void FollowTarget() const {
        const uint32_t player = AvCharGetPlayerId(AvGetTarget());
        if (player && PartyCliFindPlayer(GetParty(), player))
            FrameNotify(m_frame, CTL_ITEM_NOTIFY_WANTS_SELECTION);
    }

    uint32_t GetParty() const { return PtGetRowMember(GetId()).id; }
    void Tint(bool isSelected) const {
        FrameSendMsg(Child(LEADER), AGENT_LABEL_MSG_SET_COLOR, isSelected ? UI_COLOR_GOLD : UI_COLOR_TEXT);
    }

    uint32_t m_leader = 0;
};

}  // namespace

constinit const TFrameProc<uint32_t> PtPartyEntryProc = FrameProcOf<CPartyEntry>("PtPartyEntry");
