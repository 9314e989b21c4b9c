// The skills of a pack: a section for each profession, sorted by the professions' names, with two skills in a
// row.
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Icons/Assets.h"
#include "Vq/Ui/Icons/UiIcon.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/StoreFiles.h"
#include "Vq/Ui/Store/StorePages.h"

namespace {

constexpr uint32_t CORE_CHAPTER = 0;

struct Pack {
    EStoreItem item;
    uint32_t chapter, lastProfession;
    bool hasCore = false;  // includes the core skills, and has a section even for an empty profession
};
constexpr Pack PACKS[] = {
    {STORE_ITEM_PATTERN_BOOK_1, 1, 6, true},
    {STORE_ITEM_PATTERN_BOOK_2, 2, 8, true},
    {STORE_ITEM_PATTERN_BOOK_3, 3, 10, true},
    {STORE_ITEM_SKILLS_CORE, CORE_CHAPTER, 6},
    {STORE_ITEM_SKILLS_1, 1, 6},
    {STORE_ITEM_SKILLS_2, 2, 8},
    {STORE_ITEM_SKILLS_3, 3, 10},
    {STORE_ITEM_SKILLS_SEQUEL, 4, 10},
};

class CSkillsHeader final : public CStorePanel {
    enum : uint32_t { NAME, DIVIDER };

public:
    void OnFrameCreate(uint32_t profession) {
        AddText(NAME, profession ? ConstCharGetProfessionName(profession) : TEXT_SKILLS_OF_ALL.id,
                {.textStyle = TEXT_STYLE_HEADER2});
        Create(DIVIDER, StoreDivider());
    }
    void Arrange(CFrameMargins& margins) override {
        const float gap = GetHalfLine();
        margins.Shrink(2 * gap, FRAME_MARGINS_TOP);
        margins.PlaceCenteredRow(Child(NAME));
        margins.Shrink(gap, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        margins.Shrink(4 * gap - margins.PlaceRow(Child(DIVIDER)).Height(), FRAME_MARGINS_TOP);
    }
};
constinit const TFrameProc<uint32_t> StoreSkillListHeaderProc =
    FrameProcOf<CSkillsHeader>("StoreSkillListHeader");

// Skill 0 leaves its half of the row empty.
using SkillPair = std::array<uint32_t, 2>;
constexpr TFrameMsg<SkillPair> ROW_MSG_SET;

// A row with two skills. The child code of a skill's name is 0 or 1, for the left or right half.
class CRow final : public CStorePanel {
    static constexpr float ICON_SIZE = 32;

public:
    void OnFrameCreate() {
        for (const uint32_t half : {0u, 1u}) AddText(half, TEXT_ID_EMPTY, {.styles = CTLTEXT_STYLE_VCENTER});
        FrameRegisterMsg(m_frame, STORE_MSG_FILE_READY);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        float height = ICON_SIZE;
        for (const uint32_t half : {0u, 1u})
            height = std::max(height, FrameMeasure(Child(half), {GetNameWidth(available.x), 0}).y);
        desired = {available.x, height + GetHalfLine()};
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float gap = GetHalfLine();
        for (const uint32_t half : {0u, 1u})
            FrameSetPosSize(Child(half), {GetLeft(half, layout.size.x) + ICON_SIZE + gap, gap},
                            {GetNameWidth(layout.size.x), layout.size.y - gap});
    }

    // Downloads and composes icons only for visible rows.
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_IMAGE)) return;
        for (const uint32_t half : {0u, 1u}) {
            if (!m_skills[half] || !StoreFileRequest(UiGetSkillIconFileId(m_skills[half], false))) continue;
            if (!m_icons) m_icons = UiIconCreateOverlay(2, UI_ICON_LIST_COLOR);
            UiIconBuildOverlayModel(m_icons, half, m_skills[half], 0);
            const float x = GetLeft(half, update.size.x), y = GetHalfLine();
            FrameAddImage(m_frame, {x, y, x + ICON_SIZE, y + ICON_SIZE}, m_icons, half, FRAME_CONTENT_IMAGE);
        }
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(ROW_MSG_SET, [&](const SkillPair& skills) { Set(skills); });
        msg.On(STORE_MSG_FILE_READY, [&](FileId file) {
            for (const uint32_t skill : m_skills)
                if (skill && file == UiGetSkillIconFileId(skill, false)) FrameClearContent(m_frame);
        });
    }

private:
    static float GetLeft(uint32_t half, float width) { return half ? width / 2 : 0; }
    float GetNameWidth(float width) const { return std::max(1.f, width / 2 - ICON_SIZE - GetHalfLine()); }

    void Set(const SkillPair& skills) {
        constexpr uint32_t eliteGold = 0xFFE6B932;
        m_skills = skills;
        for (const uint32_t half : {0u, 1u}) {
            if (!skills[half]) continue;
            const SkillData& skill = ConstSkillGetData(skills[half]);
            CtlTextSetCodedText(Child(half), TextEncodeId(skill.name));
            CtlTextSetColor(Child(half), skill.flags & SKILLFLAG_ELITE ? eliteGold : UI_COLOR_TEXT);
        }
        FrameClearContent(m_frame);
    }

    SkillPair m_skills = {};
    HFrameImageList m_icons;
};
constinit const TFrameProc<> StoreSkillRowProc = FrameProcOf<CRow>("StoreSkillRow");

// Counts a pack's skills when it is filled, but creates the rows when it is shown.
class CSkillList final : public CStorePanel {
    enum : uint32_t { LIST, TITLE };

public:
    void OnFrameCreate() {
        AddText(TITLE, TEXT_STORE_SKILLS, {TEXT_STYLE_HEADER2, UI_COLOR_GOLD, GR_FONT_FLAG_SHADOW});
        AddList(LIST);
        FrameRegisterMsg(m_frame, FRAME_MSG_LANGUAGE);
    }

    void Arrange(CFrameMargins& margins) override {
        margins.Place(Child(TITLE), STORE_TOP_LEFT);
        margins.Shrink(GetHalfLine(), FRAME_MARGINS_TOP);
        margins.Place(Child(LIST), FRAME_MARGINS_FILL);
    }

    // An opaque ground, since the window's texture would let the description show through.
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        constexpr uint32_t slate = 0xFF1B2A44;
        if (update.HasLayer(FRAME_CONTENT_DECORATION))
            FrameAddColor(m_frame, UiRectGrow(update.frameRect, -2), slate, FRAME_CONTENT_DECORATION);
    }

    void OnFrameShow(bool) override { Rebuild(); }
    void OnFrameLanguage(const FrameMsgLanguage&) override { Rebuild(); }

    void OnFrameTextDecoded(const FrameMsgTextDecoded& decoded) override {
        const uint32_t index = decoded.code >> SECTION_SHIFT,
                       skill = decoded.code & ((1 << SECTION_SHIFT) - 1);
        if (index >= m_sections.Count() || CtlFrameListIsEmpty(Child(LIST))) return;
        Section& section = m_sections[index];
        const auto entry = std::ranges::find(section.skills, skill, &Skill::id);
        if (entry == section.skills.end()) return;
        entry->name = decoded.text;
        if (std::ranges::all_of(section.skills, [](const Skill& each) { return !each.name.empty(); }))
            FillRows(section);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(STORE_SKILL_LIST_MSG_FILL, [&](uint32_t item, StoreSkillCounts& counts) {
            m_sections.Clear();
            if (const auto pack = std::ranges::find(PACKS, item, &Pack::item); pack != std::end(PACKS))
                counts = Collect(*pack);
            Rebuild();
        });
    }

private:
    // The code of a name's decoding has the section's index in its upper bits, and the skill's id below.
    static constexpr uint32_t SECTION_SHIFT = 16;

    struct Skill {
        uint32_t id;
        std::u16string name = {};  // empty until it is decoded
    };
    struct Section {
        uint32_t profession;
        TArray<Skill> skills = {};
        uint32_t firstRow = 0;  // the first row's code in the list
    };

    static uint32_t AddSkills(Section& section, uint32_t chapter) {
        const size_t before = section.skills.Count();
        for (const uint32_t skill : CharCliSkillList(chapter, section.profession))
            if (!(ConstSkillGetData(skill).flags & (SKILLFLAG_LIMITED | SKILLFLAG_NOT_IN_MATCHES)))
                section.skills.Add({skill});
        return static_cast<uint32_t>(section.skills.Count() - before);
    }

    StoreSkillCounts Collect(const Pack& pack) {
        StoreSkillCounts counts = {};
        for (uint32_t profession = 0; profession <= pack.lastProfession; ++profession) {
            Section section = {profession};
            if (pack.hasCore) counts.core += AddSkills(section, CORE_CHAPTER);
            counts.own += AddSkills(section, pack.chapter);
            if (pack.hasCore || !section.skills.IsEmpty()) m_sections.Add(std::move(section));
        }
        return counts;
    }

    void Rebuild() {
        const FrameId list = Child(LIST);
        CtlFrameListClear(list);
        if (!FrameIsShown(m_frame)) return;
        uint32_t code = 0;
        for (Section& section : m_sections) {
            CtlFrameListAddItem(list, 0, code++, StoreSkillListHeaderProc(section.profession));
            section.firstRow = code;
            for (size_t at = 0; at < section.skills.Count(); at += 2)
                CtlFrameListAddItem(list, 0, code++, StoreSkillRowProc());
            for (Skill& skill : section.skills) skill.name.clear();
        }
        for (uint32_t index = 0; index < m_sections.Count(); ++index)
            for (const Skill& skill : m_sections[index].skills)
                FrameDecodeText(m_frame, TextEncodeId(ConstSkillGetData(skill.id).name),
                                index << SECTION_SHIFT | skill.id);
    }

    void FillRows(const Section& section) const {
        TArray<Skill> skills = section.skills;
        std::ranges::sort(skills, [](const Skill& a, const Skill& b) { return StrCmp(a.name, b.name) < 0; });
        for (uint32_t at = 0; at < skills.Count(); at += 2)
            FrameSendMsg(CtlFrameListGetItemFrameId(Child(LIST), section.firstRow + at / 2), ROW_MSG_SET,
                         {skills[at].id, at + 1 < skills.Count() ? skills[at + 1].id : 0});
    }

    TArray<Section> m_sections;
};

}  // namespace

constinit const TFrameProc<> StoreSkillListProc = FrameProcOf<CSkillList>("StoreSkillList");
