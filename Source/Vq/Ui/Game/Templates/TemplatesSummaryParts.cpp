#include "Vq/Ui/Game/Templates/TemplatesSummaryParts.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstSealedDeck.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/Skills/GmTipSkill.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"

namespace {

constexpr float LINE_GAP = 2;

CodedView NameProfession(uint32_t profession, bool isWarning) {
    const CodedView name = TemplatesGetProfessionText(profession);
    return isWarning ? TextEncodeId(TEXT_IN_WARNING_COLOR, name) : name;
}

uint32_t GetShown(uint32_t skill) {
    const bool isSealed = ConstSealedDeckIsSealedMission(MissionCliGetMissionId());
    return isSealed && skill == SKILL_WITH_SEALED_TWIN ? uint32_t{SKILL_SEALED_TWIN} : GmSkGetShown(skill);
}

// Lists the ranks, the lowest first.
CodedString ListRanks(TArray<AccountTemplateAttrib> attribs) {
    std::ranges::reverse(attribs);
    std::ranges::stable_sort(attribs, {}, &AccountTemplateAttrib::rank);
    CodedString line;
    for (const auto [attrib, rank] : attribs) {
        if (!line.IsEmpty()) TextAppendId(line, TEXT_ID_SEPARATOR);
        TextAppendId(line, TEXT_TEMPLATES_RANK, rank, TextEncodeId(ConstAttribGetName(attrib)));
    }
    return line;
}

class CPart : public CUiPanel {
protected:
    // A compact part has small images, and leaves the mouse alone.
    bool IsCompact() const {
        return HasStyle(TEMPLATES_SUMMARY_STYLE_CODE_BUTTON | TEMPLATES_SUMMARY_STYLE_PASSIVE);
    }
    FrameId Prepare(FrameId frame) const {
        if (IsCompact()) FrameIgnoreMouse(frame);
        return frame;
    }
    void PlaceLine(CFrameMargins& margins, uint32_t code) const {
        if (!Child(code)) return;
        margins.PlaceRow(Child(code));
        margins.Shrink(LINE_GAP, FRAME_MARGINS_TOP);
    }
};

class CSkillPart final : public CPart {
    enum : uint32_t { SLOTS = 8, RANKS = 9, PROFESSIONS };

public:
    void OnFrameCreate(const TTemplatesPart<AccountTemplateDataSkill>& part) {
        m_part = part;
        Prepare(m_frame);
        Prepare(AddMarkup(PROFESSIONS, NameProfessions()));
        if (!part.data.attribs.IsEmpty()) Prepare(AddMarkup(RANKS, ListRanks(part.data.attribs)));
        for (uint32_t slot = 0; slot < SLOTS; ++slot) CreateSlot(slot);
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_PROFESSION_MASK);
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float compactSide = 32;
        const float share = std::floor(margins.GetRect().Width() / float{SLOTS});
        const FrameLength side = FrameExactly(IsCompact() ? std::min(share, compactSide) : share);
        PlaceLine(margins, PROFESSIONS);
        PlaceLine(margins, RANKS);
        for (uint32_t slot = 0; slot < SLOTS; ++slot)
            margins.Place(Child(slot), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X,
                          {side, side});
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_CHAR_PROFESSION_MASK, [&](const UiAgentValue& mask) {
            if (mask.agent == m_part.agent) CtlTextMlSetCodedText(Child(PROFESSIONS), NameProfessions());
        });
    }

private:
    CodedView NameProfessions() const {
        const AccountTemplateDataSkill& data = m_part.data;
        // A wrong code is shown as a build without professions, which has nothing to mark.
        const uint32_t errors = data.profPrimary ? TemplatesSkillsCanApply(m_part.agent, data).errors : 0;
        const CodedView primary = NameProfession(data.profPrimary, errors & TEMPLATES_APPLY_ERROR_PROFESSION);
        if (!AccountTemplateUsesSecondary(data)) return primary;
        return TextEncodeId(TEXT_PROFESSIONS, primary,
                            NameProfession(data.profSecondary, errors & TEMPLATES_APPLY_ERROR_SECONDARY));
    }

    uint32_t GetRank(uint32_t skill) const {
        const auto& attribs = m_part.data.attribs;
        const auto found =
            std::ranges::find(attribs, ConstSkillGetData(skill).attribute, &AccountTemplateAttrib::attrib);
        return found == attribs.end() ? 0 : found->rank;
    }

    void CreateSlot(uint32_t slot) const {
        const uint32_t skill = GetShown(m_part.data.skills[slot]);
        const FrameId image = Prepare(Create(slot, GmCtlSkImageProc()));
        FrameSendMsg(image, GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, skill);
        if (IsCompact() || skill == SKILL_EMPTY) return;
        FrameSetMouseFlags(image, FRAME_MOUSE_FLAG_HOVER, 0);
        FrameSetTip(image, 0, GmTipSkillProc({.skill = skill, .rank = GetRank(skill)}));
    }

    TTemplatesPart<AccountTemplateDataSkill> m_part;
};

// A column for each item, with its upgrades below it.
class CEquipPart final : public CPart {
    enum : uint32_t { PROFESSION, FIRST_IMAGE };

public:
    void OnFrameCreate(const TTemplatesPart<AccountTemplateDataEquip>& part) {
        Prepare(m_frame);
        const TemplatesVerdict verdict =
            TemplatesEquipmentCanApply(part.agent ? part.agent : CharCliAgentGetControlled(), part.data);
        if (verdict.primary != CHAR_PROFESSION_ANY)
            Prepare(AddMarkup(PROFESSION, NameProfession(verdict.primary,
                                                         verdict.errors & TEMPLATES_APPLY_ERROR_PROFESSION)));
        for (const AccountTemplateItem& item : part.data.items)
            if (item.pvpItemIndex && item.slot < ITEM_EQUIP_COSTUME) AddColumn(item);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float widthPerItem = 36;
        CPart::OnFrameMeasure(available, desired);
        desired.x = std::max(desired.x, widthPerItem * static_cast<float>(m_columnCount));
        desired.y += CELL.y * static_cast<float>(m_rowCount);
    }

    void Arrange(CFrameMargins& margins) override {
        PlaceLine(margins, PROFESSION);
        if (margins.IsMeasuring()) return;
        const Coord2f topLeft = {margins.GetRect().x0, margins.GetRect().y1};
        for (const auto& [image, column, row] : m_cells)
            FrameSetPosSize(
                image,
                topLeft + Coord2f{CELL.x * static_cast<float>(column), -CELL.y * static_cast<float>(row + 1)},
                CELL);
    }

private:
    static constexpr Coord2f CELL = {29.25f, 36};  // the shape of items' images
    struct Cell {
        FrameId image;
        uint32_t column, row;
    };

    void AddColumn(const AccountTemplateItem& item) {
        uint32_t row = 0;
        const auto add = [&](const GmCtlItem& shown) {
            const uint32_t code = FIRST_IMAGE + static_cast<uint32_t>(m_cells.Count());
            m_cells.Add({Prepare(Create(code, GmCtlItemImageProc({.item = shown}))), m_columnCount, row++});
        };
        add({item.pvpItemIndex, GM_CTL_ITEM_TYPE_PVP, static_cast<uint16_t>(item.color)});
        for (const uint32_t unlock : item.unlocks) add({unlock, GM_CTL_ITEM_TYPE_UNLOCK});
        m_rowCount = std::max(m_rowCount, row);
        ++m_columnCount;
    }

    TArray<Cell> m_cells;
    uint32_t m_columnCount = 0, m_rowCount = 0;
};

}  // namespace

constinit const TFrameProc<TTemplatesPart<AccountTemplateDataSkill>> TemplatesSummarySkillProc =
    FrameProcOf<CSkillPart>("TemplatesSummarySkill");
constinit const TFrameProc<TTemplatesPart<AccountTemplateDataEquip>> TemplatesSummaryEquipProc =
    FrameProcOf<CEquipPart>("TemplatesSummaryEquip");
