#include "Vq/Ui/Game/Looks/GmMercenaryRoster.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Text/Assets.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Dialog/Assets.h"
#include "Vq/Ui/Dialog/GmNameEdit.h"
#include "Vq/Ui/Game/Looks/Assets.h"
#include "Vq/Ui/Game/Looks/LooksDoll.h"
#include "Vq/Ui/Game/Looks/StylistPicker.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

namespace {

// The mercenaries' ways of talking.
constexpr TextId VOICES[] = {TEXT_MERCENARY_MERRY,   TEXT_MERCENARY_GRIM,    TEXT_MERCENARY_GENTLE,
                             TEXT_MERCENARY_BOASTER, TEXT_MERCENARY_SHY,     TEXT_MERCENARY_LEARNED,
                             TEXT_MERCENARY_HUNGRY,  TEXT_MERCENARY_GRUFF,   TEXT_MERCENARY_POET,
                             TEXT_MERCENARY_BOSSY,   TEXT_MERCENARY_SLEEPY,  TEXT_MERCENARY_FEARFUL,
                             TEXT_MERCENARY_THRIFTY, TEXT_MERCENARY_TACITURN};
constexpr uint32_t VOICE_COUNT = std::size(VOICES);

// Null if the account doesn't have the place.
const CharHeroData* FindPlace(uint32_t place) {
    return CharCliHeroFindByHero(ConstCharGetMercenaryHero(place));
}
// Null also for an empty place.
const CharHeroData* FindMercenary(uint32_t place) {
    const CharHeroData* data = FindPlace(place);
    return data && data->look.appearance ? data : nullptr;
}

// No appearance for null.
CpsSummary GetLook(const CharHeroData* mercenary) {
    if (!mercenary) return {};
    const CharHeroLook& look = mercenary->look;
    CpsSummary summary = {look.appearance, {}};
    for (size_t part = 0; part < look.models.size(); ++part) {
        const uint32_t composite = look.models[part] & 0xFFFF, material = look.models[part] >> 16;
        if (composite) summary.pieces.Add({composite, static_cast<uint16_t>(look.colors[part]), material});
    }
    return summary;
}

std::u16string_view GetOwnName() { return CharCliPlayerGetCharName(MissionCliGetPlayerId()); }

class CMercenaryRoster final : public CUiPanel {
    enum : uint32_t { DISMISS, CLOSE, HIRE, PREVIEW, VOICE_STEPS, VOICE, INFO, PICKER, CONFIRM };

public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate() {
        // An observer has no character, and the player's may not be built yet.
        if (!CpsGetSummary()) return FrameDestroy(m_frame);
        AddButton(DISMISS, TEXT_MERCENARY_DISMISS, {0, u"Apply"});
        AddButton(CLOSE, TEXT_CANCEL, {0, u"Cancel"});
        Create(VOICE_STEPS, UiCtlScrollProc(), CTL_SCROLL_STYLE_BUTTONS_ONLY, u"SpinnerChatter");
        CtlScrollSetRange(Child(VOICE_STEPS), {0, 1});
        AddButton(HIRE, TEXT_MERCENARY_HIRE, {0, u"Random"});
        Create(PREVIEW, LooksDollProc(CHAR_VISIBLE_IN_GAME), DOLL_STYLE_BACKGROUND, u"Preview");
        FrameSendMsg(Child(PREVIEW), DOLL_MSG_SET_BACKGROUND_COLOR, {LOOKS_BACKGROUND_COLOR});
        FrameSendMsg(Child(PREVIEW), DOLL_MSG_SET_INTERACTION,
                     {.hasCursor = true, .zoomPreset = DOLL_PRESET_BODY});
        FrameSendMsg(Child(PREVIEW), DOLL_MSG_SET_FRAMING, {DOLL_PRESET_BODY, true});
        AddMarkup(INFO, TEXT_ID_EMPTY, {.name = u"InfoText"});
        AddMarkup(VOICE, VOICES[0], {.name = u"CostText"});
        Create(PICKER, GmStylistPickerProc({DOLL_PRESET_SHOULDERS}), 0, u"RosterPicker");
        FrameSetForm(m_frame, u"GmView-MercenaryRoster");
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_HERO_DATA_ADDED, UI_MSG_HERO_DISABLED, UI_MSG_HERO_ENABLED,
                         UI_MSG_HERO_LOOK_CHANGED);
        Refresh();
    }

    void OnMessage(FrameMsg& msg) override {
        for (const auto* news : {&UI_MSG_CHAR_HERO_DATA_ADDED, &UI_MSG_HERO_DISABLED, &UI_MSG_HERO_ENABLED,
                                 &UI_MSG_HERO_LOOK_CHANGED})
            msg.On(*news, [&](const CharHeroData*) { Refresh(); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(PICKER, STYLIST_NOTIFY_CHOSEN, [&](uint32_t place) {
            m_place = place;
            Refresh();
        });
        notify.On(VOICE_STEPS, CTL_SCROLL_NOTIFY_LINE_BACK, [&] { StepVoice(1); });
        notify.On(VOICE_STEPS, CTL_SCROLL_NOTIFY_LINE_FORWARD, [&] { StepVoice(VOICE_COUNT - 1); });
        notify.On(CLOSE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });
        notify.On(HIRE, CTL_BTN_NOTIFY_CLICKED, [&] {
            CharCliHeroSetMercenary(ConstCharGetMercenaryHero(m_place), m_voice);
            Refresh();
        });
        notify.On(DISMISS, CTL_BTN_NOTIFY_CLICKED, [&] { AskToDismiss(); });
        notify.On(CONFIRM, NAME_EDIT_NOTIFY_ACCEPTED, [&](std::u16string_view name) {
            // The place may have another mercenary by now.
            const CharHeroData* mercenary = FindMercenary(m_place);
            if (mercenary && mercenary->name.View() == name) CharCliHeroClearMercenary(mercenary->hero);
        });
    }

private:
    void StepVoice(uint32_t steps) {
        m_voice = (m_voice + steps) % VOICE_COUNT;
        CtlTextMlSetCodedText(Child(VOICE), TextEncodeId(VOICES[m_voice]));
    }

    void AskToDismiss() const {
        const std::u16string name(FindMercenary(m_place)->name.View());
        FrameAddClass(Create(CONFIRM,
                             GmNameEditProc({name, CodedString(TextEncodeId(TEXT_MERCENARY_CONFIRM, name)),
                                             CodedString(TextEncodeId(TEXT_DELETE))}),
                             FRAME_STYLE_MODAL | FRAME_STYLE_POPUP),
                      UiCtlDlgProc());
    }

    void Refresh() const {
        TArray<CpsSummary> looks;
        bool isHired = false;
        for (uint32_t place = 0; place < HERO_MERCENARIES; ++place) {
            const CharHeroData* mercenary = FindMercenary(place);
            looks.Add(GetLook(mercenary));
            isHired |= mercenary && mercenary->name.View() == GetOwnName();
        }
        FrameSendMsg(Child(PICKER), STYLIST_PICKER_MSG_SHOW, looks);
        FrameSendMsg(Child(PICKER), STYLIST_PICKER_MSG_SELECT, m_place);
        ShowPreview(looks[m_place]);

        const CharHeroData* mercenary = FindMercenary(m_place);
        const bool canHire = FindPlace(m_place) && !mercenary && !isHired;
        CtlTextMlSetCodedText(Child(INFO), mercenary ? TextEncodeId(TEXT_ID_LITERAL, mercenary->name.View())
                                                     : TextEncodeId(GetHint(isHired)));
        for (const uint32_t control : {VOICE_STEPS, VOICE}) FrameShow(Child(control), canHire);
        FrameEnable(Child(HIRE), canHire);
        FrameEnable(Child(DISMISS), mercenary);
    }
    TextId GetHint(bool isHired) const {
        if (!FindPlace(m_place)) return TEXT_MERCENARY_NO_PLACE;
        return isHired ? TEXT_MERCENARY_IS_HIRED : TEXT_MERCENARY_FREE_PLACE;
    }

    // An empty look shows the player's character, as he would be copied.
    void ShowPreview(const CpsSummary& look) const {
        constexpr uint32_t MATERIAL_USUAL = 43;  // 0 would mean that the colour isn't a dye
        constexpr uint32_t all = (1u << ITEM_EQUIP_SLOTS) - 1,
                           hands = 1u << ITEM_EQUIP_PRIMARY_HAND | 1u << ITEM_EQUIP_SECONDARY_HAND;
        const FrameId doll = Child(PREVIEW);
        const std::optional<CpsSummary> own = CpsGetSummary();
        const uint32_t appearance = look.appearance ? look.appearance : own ? own->appearance : 0;
        FrameSendMsg(doll, DOLL_MSG_SET_COMPOSITE);
        FrameSendMsg(doll, LOOKS_DOLL_MSG_LEAVE_SLOTS, look.appearance ? all : hands);
        FrameSendMsg(doll, DOLL_MSG_SET_APPEARANCE, appearance);
        for (const CpsSummary::Piece& piece : look.pieces)
            FrameSendMsg(doll, DOLL_MSG_SET_COMPOSITE_ITEM,
                         {piece.compositeId, piece.material ? piece.material : MATERIAL_USUAL, piece.dye});
        FrameSendMsg(doll, DOLL_MSG_FADE_IN);
    }

    uint32_t m_place = 0, m_voice = 0;
};

}  // namespace

constinit const TFrameProc<> GmMercenaryRosterProc = FrameProcOf<CMercenaryRoster>("GmMercenaryRoster");
