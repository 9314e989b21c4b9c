#include "Vq/Ui/Game/PvpItem/PvpItemRows.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Game/PvpItem/Assets.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

struct Colors {
    uint32_t name = UI_COLOR_GOLD, description = UI_COLOR_TEXT;
};
constexpr Colors UNMET = {UI_COLOR_GOLD, 0xFFACACAC}, LOCKED = {UI_COLOR_TITLE_DISABLED, UI_COLOR_DISABLED};

class CRow : public CUiPanel {
    enum : uint32_t { IMAGE, NAME, DESCRIPTION };

public:
    static FrameRecipe Base() { return GmCtlRowProc(); }

    void Arrange(CFrameMargins& margins) override {
        constexpr Coord2f picture = {29.25f, 36};
        margins.Shrink(4, FRAME_MARGINS_EDGES);
        if (FrameIsShown(Child(IMAGE))) {
            margins.Place(Child(IMAGE), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                          {FrameExactly(picture.x), FrameExactly(picture.y)});
            margins.Shrink(6, FRAME_MARGINS_LEFT);
        }
        margins.PlaceRow(Child(NAME));
        margins.PlaceRow(Child(DESCRIPTION));
    }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT) UiPlaySound(SOUND_CARD_SELECT);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_CTL_ROW_MSG_REFRESH, [&] { Refresh(); });
    }

protected:
    virtual void Refresh() = 0;

    void Build() {
        // For its tip alone: a press goes through to the row.
        FrameSetMouseFlags(Create(IMAGE, GmCtlItemImageProc()), 0, FRAME_MOUSE_FLAG_LEFT);
        for (const uint32_t text : {NAME, DESCRIPTION}) FrameIgnoreMouse(AddMarkup(text, TEXT_ID_EMPTY));
        Refresh();
    }
    void Show(const GmCtlItem& item, const ItemTexts& texts, const Colors& colors) const {
        const uint32_t icon = colors.name == LOCKED.name ? GM_CTL_ITEM_STYLE_PLACEHOLDER_ICON : 0u;
        FrameSendMsg(Child(IMAGE), GM_CTL_ITEM_MSG_SET_STYLE, icon | GM_CTL_ITEM_STYLE_NO_BACKGROUND);
        FrameSendMsg(Child(IMAGE), GM_CTL_ITEM_MSG_SET_ITEM, item);
        FrameShow(Child(IMAGE), item.id);
        CtlTextMlSetColor(Child(NAME), colors.name);
        CtlTextMlSetColor(Child(DESCRIPTION), colors.description);
        CtlTextMlSetCodedText(Child(NAME), texts.name);
        CtlTextMlSetCodedText(Child(DESCRIPTION),
                              texts.tooltip.IsEmpty() ? TextEncodeId(TEXT_ID_EMPTY) : texts.tooltip);
    }
    void ShowNothing() const { Show({}, {TextEncodeId(TEXT_PVP_ITEM_NONE), {}}, {}); }
};

class CPiece final : public CRow {
public:
    void OnFrameCreate(const PvpItemPiece& piece) {
        m_piece = piece;
        Build();
        if (!piece.row)
            FrameRegisterMsg(m_frame, UI_MSG_ITEM_EQUIPPED, UI_MSG_ITEM_UNEQUIPPED, UI_MSG_ITEM_CHANGED);
    }
    void OnMessage(FrameMsg& msg) override {
        CRow::OnMessage(msg);
        for (const auto* news : {&UI_MSG_ITEM_EQUIPPED, &UI_MSG_ITEM_UNEQUIPPED})
            msg.On(*news, [&] { Refresh(); });
        msg.On(UI_MSG_ITEM_CHANGED, [&] { Refresh(); });
    }

private:
    void Refresh() override {
        const auto [agent, page, row] = m_piece;
        if (!row) return ShowWorn();
        const bool isMet = PvpItemMeetsRequirement(row, agent);
        Show({row, GM_CTL_ITEM_TYPE_PVP},
             ItemCliPvpItemGetName(row, isMet ? 0u : uint32_t{ITEM_NAME_REQUIREMENT_UNMET}),
             isMet ? Colors() : UNMET);
    }

    // The worn piece can be made again with other upgrades, unless it is fixed or a hero's armour.
    void ShowWorn() const {
        const ItemId item =
            ItemCliInventoryGetEquipped(GmItemGetAgentInventory(m_piece.agent), PvpItemGetSlot(m_piece.page))
                .item;
        if (item)
            Show({item}, ItemCliGetTexts(item, ITEM_NAME_WITHOUT_UPGRADES), {});
        else
            ShowNothing();
        FrameEnable(m_frame, !PvpItemIsFixed(item) &&
                                 !(CharCliHeroFind(m_piece.agent) && PvpItemIsArmorPage(m_piece.page)));
    }

    PvpItemPiece m_piece = {};
};

class CUpgrade final : public CRow {
public:
    void OnFrameCreate(uint32_t unlock) {
        m_unlock = unlock;
        Build();
    }

private:
    void Refresh() override {
        if (!m_unlock) return ShowNothing();
        const bool isLocked = PvpItemIsLocked(m_unlock);
        Show({m_unlock, GM_CTL_ITEM_TYPE_UNLOCK}, AccountCliUnlockGetDescription(m_unlock, 0),
             isLocked ? LOCKED : Colors());
        FrameEnable(m_frame, !isLocked);
    }

    uint32_t m_unlock = 0;
};

}  // namespace

constinit const TFrameProc<PvpItemPiece> PvpItemPieceProc = FrameProcOf<CPiece>("PvpItemPiece");
constinit const TFrameProc<uint32_t> PvpItemUpgradeProc = FrameProcOf<CUpgrade>("PvpItemUpgrade");
