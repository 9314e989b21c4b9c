#include "Vq/Ui/Pregame/Create/CrContext.h"

#include "Base/Rtl/Random.h"
#include "Base/Rtl/Time.h"
#include "Engine/Sound/Snd.h"
#include "Engine/Text/Text.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstComposite.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Icons/UiIcon.h"

namespace {

constexpr uint32_t PROFESSION_INTERVAL_MS = 50, COLOR_INTERVAL_MS = 500, ANSWER_MS = 10'000;

bool HasPassed(uint32_t intervalMs, uint32_t sinceMs) { return TimeGetMs() - sinceMs >= intervalMs; }

}  // namespace

TArray<uint32_t> CrGetStarterColors() {
    TArray<uint32_t> colors;
    for (uint32_t index = 0; const uint32_t color = ConstCompositeGetTypeComponent(index); ++index)
        colors.Add(color);
    return colors;
}

CrContext::CrContext(FrameId pregame, bool isPvp)
    : m_pregame(pregame),
      m_flags(isPvp ? uint32_t{CREATE_FLAG_PVP} : 0),
      m_sex(ECharSex(RandomGetUnsigned() % CHAR_APPEARANCE_SEXES)),
      m_lastProfessionMs(TimeGetMs() - PROFESSION_INTERVAL_MS),
      m_lastColorMs(TimeGetMs() - COLOR_INTERVAL_MS) {
    PrefSetFlag(PREF_FLAG_WEAPON_SET_1, true);
    PrefSetFlag(PREF_FLAG_WEAPON_SET_2, isPvp);
    PrefSetFlag(PREF_FLAG_WEAPON_SET_3, false);
    PrefSetFlag(PREF_FLAG_WEAPON_SET_4, false);
    TextSetGender(m_sex ? TEXT_GENDER_FEMININE : TEXT_GENDER_MASCULINE);

    for (uint32_t race = 0; race < CHAR_APPEARANCE_CHAPTERS; ++race)
        for (const ECharSex sex : {CHAR_SEX_MALE, CHAR_SEX_FEMALE})
            for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession)
                m_appearance[race][sex][profession] = CrRandomAppearance(race, profession, sex);
    const TArray<uint32_t> colors = CrGetStarterColors();
    const uint32_t color = colors[RandomGetUnsigned() % colors.Count()];
    for (Slot& slot : m_slots) slot.color = color;
}

void CrContext::Tick() {
    // Asks again if the server hasn't answered, or the player could never finish. A profession request
    // includes all colours.
    if (m_isRequestPending && !m_isFinished && HasPassed(ANSWER_MS, m_lastProfessionMs) &&
        HasPassed(ANSWER_MS, m_lastColorMs))
        return SendProfession();
    if (!MaySend()) return;
    if (m_isProfessionPending && HasPassed(PROFESSION_INTERVAL_MS, m_lastProfessionMs))
        return SendProfession();
    if (!HasPassed(COLOR_INTERVAL_MS, m_lastColorMs)) return;
    for (const EItemEquipSlot slot : CREATE_SLOTS)
        if (m_slots[slot].isPending) return SendColor(slot);
}

void CrContext::SetState(ECreateState state) {
    ASSERT(state < CREATE_STATES);
    if (std::exchange(m_state, state) == state) return;
    FrameBroadcastMsg(CR_MSG_STATE_CHANGED);
    PlayMusic();
}

void CrContext::SetChapter(uint32_t chapter) {
    ASSERT(chapter >= 1 && chapter <= CHAR_APPEARANCE_CHAPTERS);
    m_chapter = chapter;
    if (chapter != 1) m_flags &= ~CREATE_FLAG_SECOND_RULE;
    const bool staysWithChapter = ConstCharGetProfessionChapter(m_wantedProfession) == chapter;
    RequestProfession(staysWithChapter ? m_wantedProfession : CHAR_PROFESSION_MASON);
    FrameBroadcastMsg(CR_MSG_CHAPTER_CHANGED);
}

void CrContext::SetSex(ECharSex sex) {
    if (std::exchange(m_sex, sex) == sex) return;
    TextSetGender(sex ? TEXT_GENDER_FEMININE : TEXT_GENDER_MASCULINE);
    FrameBroadcastMsg(CR_MSG_SEX_CHANGED);
}

// Profession

bool CrContext::IsProfessionAllowed(uint32_t profession) const {
    const uint32_t chapter = ConstCharGetProfessionChapter(profession);
    return !chapter || chapter == m_chapter;
}

void CrContext::RequestProfession(ECharProfession profession) {
    m_wantedProfession = profession;
    if (MaySend() && HasPassed(PROFESSION_INTERVAL_MS, m_lastProfessionMs)) return SendProfession();
    m_isProfessionPending = true;
    m_lastProfessionMs = TimeGetMs();
    AnnounceCanCreate();
}

void CrContext::SendProfession() {
    m_isProfessionPending = false;
    m_isRequestPending = true;
    m_lastProfessionMs = TimeGetMs();
    CharCliSendCreationProfession(IsPvp() ? 0 : m_chapter, m_wantedProfession);
    for (const EItemEquipSlot slot : CREATE_SLOTS) ItemCliSendEquipColor(slot, m_slots[slot].color);
    AnnounceCanCreate();
}

void CrContext::ConfirmProfession(uint32_t profession) {
    if (!profession || profession >= CHAR_PROFESSIONS) {
        LogPrintf(LOG_ERROR, "The server gives the new character profession %u, which doesn't exist",
                  profession);
        return RequestDone();
    }
    m_profession = ECharProfession(profession);
    // The server may have chosen another profession.
    if (!m_isProfessionPending) m_wantedProfession = m_profession;
    FrameBroadcastMsg(CR_MSG_PROFESSION_CHANGED);
    FrameBroadcastMsg(CR_MSG_APPEARANCE_CHANGED, CHAR_APPEARANCE_PROFESSION);
    RequestDone();
    PlayMusic();
}

void CrContext::PlayMusic() const {
    constexpr int32_t MUSIC_EVENT_PROFESSION = 4;
    constexpr uint32_t KEYS[CHAR_PROFESSIONS] = {0,          0xBD8403A2, 0xBFC032E8, 0x84342CB6,
                                                 0x4362D1C8, 0xC7B94686, 0x57339EEC, 0xA068CDB1,
                                                 0xD22A5138, 0xBD6A64DC, 0xBEC4444D};
    if (m_state == CREATE_STATE_PROFESSION)
        SndSetMusicContext(MUSIC_EVENT_PROFESSION, static_cast<int32_t>(KEYS[m_profession]));
}

// Looks

void CrContext::SetAppearanceProperty(ECharAppearance property, uint32_t value) {
    ASSERT(property != CHAR_APPEARANCE_PROFESSION && property != CHAR_APPEARANCE_SEX &&
           property != CHAR_APPEARANCE_RACE);
    uint32_t& word = m_appearance[m_chapter - 1][m_sex][m_profession];
    if (!word) return;
    const uint32_t before = std::exchange(word, CrAppearanceChange(word, property, value));
    if (word != before) FrameBroadcastMsg(CR_MSG_APPEARANCE_CHANGED, property);
}

void CrContext::SetFlags(uint32_t mask, bool set) {
    const uint32_t before = std::exchange(m_flags, set ? m_flags | mask : m_flags & ~mask);
    if (m_flags != before) FrameBroadcastMsg(CR_MSG_FLAGS_CHANGED);
}

// Equipment

ItemId CrContext::GetSlotEquippedItem(EItemEquipSlot slot) const {
    return ItemCliInventoryGetEquipped(ItemCliGetPlayerInventoryId(), slot).item;
}

void CrContext::SetSlotColor(EItemEquipSlot slot, uint32_t color) {
    if (std::exchange(m_slots[slot].color, color) == color) return;
    // A PvP character lacks some pieces, and the server doesn't answer requests for them.
    m_slots[slot].isPending = !IsPvp() || m_slots[slot].item;
    if (!m_slots[slot].isPending) return AnnounceCanCreate();
    if (MaySend() && HasPassed(COLOR_INTERVAL_MS, m_lastColorMs)) return SendColor(slot);
    m_lastColorMs = TimeGetMs();
    AnnounceCanCreate();
}

void CrContext::SendColor(EItemEquipSlot slot) {
    m_slots[slot].isPending = false;
    m_slots[slot].awaitsItem = true;
    m_isRequestPending = true;
    m_lastColorMs = TimeGetMs();
    ItemCliSendEquipColor(slot, m_slots[slot].color);
    AnnounceCanCreate();
}

void CrContext::ItemAdded(ItemId item) {
    UiIconDropItem(item);
    if (const EItemEquipSlot slot = ItemCliGetEquipSlot(item); slot != ITEM_EQUIP_NONE) {
        m_slots[slot].item = item;
        m_slots[slot].awaitsItem = false;
        FrameBroadcastMsg(CR_MSG_ITEM_CHANGED, slot);
    }
    RequestDone();
}

void CrContext::ItemRemoved(ItemId item) {
    UiIconDropItem(item);
    for (const EItemEquipSlot slot : CREATE_SLOTS) {
        if (m_slots[slot].item != item) continue;
        m_slots[slot].item = 0;
        m_slots[slot].awaitsItem = false;
        FrameBroadcastMsg(CR_MSG_ITEM_CHANGED, slot);
    }
    RequestDone();
}

// Readiness

void CrContext::SetNameValid(bool isValid) {
    m_isNameValid = isValid;
    AnnounceCanCreate();
}

bool CrContext::CanCreate() const {
    return m_isNameValid && !m_isRequestPending && !m_isProfessionPending && GetAppearanceWord() &&
           std::ranges::none_of(m_slots, &Slot::isPending);
}

void CrContext::RequestDone() {
    m_isRequestPending = false;
    AnnounceCanCreate();
}

void CrContext::AnnounceCanCreate() {
    if (std::exchange(m_announcedCanCreate, CanCreate()) != CanCreate())
        FrameBroadcastMsg(CR_MSG_CAN_CREATE_CHANGED);
}
