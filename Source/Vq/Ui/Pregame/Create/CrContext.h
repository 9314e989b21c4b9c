// The state of character creation. The server keeps a preview of the character. Its profession and armour
// colours follow the choices here by requests: one at a time, with a pause in between. Each change is
// broadcast. The screen owns the context, and its panels get a pointer. On the interactive thread.
//
//     context->RequestProfession(CHAR_PROFESSION_WEAVER);
//     msg.On(CR_MSG_PROFESSION_CHANGED, [&] { Describe(context->GetProfession()); });
#pragma once

#include "Engine/Frame/Msg/FrameMsg.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Ui/Pregame/Create/CrAppearanceWord.h"

enum ECreateState : uint32_t {
    CREATE_STATE_CHAPTER,
    CREATE_STATE_PROFESSION,
    CREATE_STATE_SEX,
    CREATE_STATE_APPEARANCE,
    CREATE_STATE_BODY,
    CREATE_STATE_NAME,
    CREATE_STATES,
};

enum ECreateFlags : uint32_t {
    CREATE_FLAG_SHOW_HELM = 0x1,
    CREATE_FLAG_PVP = 0x2,
    CREATE_FLAG_FIRST_RULE = 0x4,
    CREATE_FLAG_SECOND_RULE = 0x8,  // only in the first chapter
};

// The slots that a new character's equipment fills, in the order in which their colours are sent.
constexpr EItemEquipSlot CREATE_SLOTS[] = {
    ITEM_EQUIP_HELM,  ITEM_EQUIP_CHEST,        ITEM_EQUIP_LEGS,          ITEM_EQUIP_GLOVES,
    ITEM_EQUIP_BOOTS, ITEM_EQUIP_PRIMARY_HAND, ITEM_EQUIP_SECONDARY_HAND};

inline constexpr TFrameMsg<ECharAppearance> CR_MSG_APPEARANCE_CHANGED;
inline constexpr TFrameMsg<> CR_MSG_SEX_CHANGED;
inline constexpr TFrameMsg<> CR_MSG_CHAPTER_CHANGED;
inline constexpr TFrameMsg<> CR_MSG_CAN_CREATE_CHANGED;
inline constexpr TFrameMsg<EItemEquipSlot> CR_MSG_ITEM_CHANGED;
inline constexpr TFrameMsg<> CR_MSG_FLAGS_CHANGED;
inline constexpr TFrameMsg<> CR_MSG_PROFESSION_CHANGED;  // also after a new chapter
inline constexpr TFrameMsg<> CR_MSG_STATE_CHANGED;

// The dyes that a new character's armour can have.
TArray<uint32_t> CrGetStarterColors();

class CrContext {
public:
    // Starts with a random sex, looks and colour. The first SetChapter sends them to the server.
    CrContext(FrameId pregame, bool isPvp);

    FrameId GetPregameFrame() const { return m_pregame; }
    // Sends waiting requests when their time has come. Call it in each frame.
    void Tick();

    ECreateState GetState() const { return m_state; }
    void SetState(ECreateState state);

    uint32_t GetChapter() const { return m_chapter; }  // from 1
    void SetChapter(uint32_t chapter);
    ECharSex GetSex() const { return m_sex; }
    void SetSex(ECharSex sex);

    // The profession that the server has confirmed, and the one that the player has last asked for.
    ECharProfession GetProfession() const { return m_profession; }
    ECharProfession GetWantedProfession() const { return m_wantedProfession; }
    bool IsProfessionAllowed(uint32_t profession) const;
    void RequestProfession(ECharProfession profession);
    void ConfirmProfession(uint32_t profession);

    // Each chapter, sex and profession has an appearance word of its own. It is 0 if the chapter lacks the
    // profession.
    uint32_t GetAppearanceWord() const { return GetAppearanceWordForSex(m_sex); }
    uint32_t GetAppearanceWordForSex(ECharSex sex) const {
        return m_appearance[m_chapter - 1][sex][m_profession];
    }
    // The value is one of CrAppearanceGetOptions, or a packed body scale.
    void SetAppearanceProperty(ECharAppearance property, uint32_t value);

    bool TestFlags(uint32_t mask) const { return m_flags & mask; }
    void SetFlags(uint32_t mask, bool set);
    bool IsPvp() const { return TestFlags(CREATE_FLAG_PVP); }
    // In the form that the server expects.
    uint32_t GetPlayMode() const {
        return 2u * TestFlags(CREATE_FLAG_FIRST_RULE) + TestFlags(CREATE_FLAG_SECOND_RULE);
    }

    ItemId GetSlotEquippedItem(EItemEquipSlot slot) const;
    uint32_t GetSlotColor(EItemEquipSlot slot) const { return m_slots[slot].color; }
    void SetSlotColor(EItemEquipSlot slot, uint32_t color);
    // Whether the slot's item is about to be replaced by one in the chosen colour.
    bool IsSlotBusy(EItemEquipSlot slot) const { return m_slots[slot].isPending || m_slots[slot].awaitsItem; }
    void ItemAdded(ItemId item);
    void ItemRemoved(ItemId item);

    void SetNameValid(bool isValid);
    // Whether the name is valid, and the server has all choices.
    bool CanCreate() const;
    // The character exists, so nothing is sent any more.
    void SetFinished() { m_isFinished = true; }

private:
    struct Slot {
        ItemId item = 0;
        uint32_t color = 0;
        bool isPending = false;  // the colour has yet to be sent
        bool awaitsItem = false;
    };

    bool MaySend() const { return !m_isFinished && !m_isRequestPending; }
    void SendProfession();
    void SendColor(EItemEquipSlot slot);
    void RequestDone();
    void AnnounceCanCreate();
    void PlayMusic() const;

    const FrameId m_pregame;
    uint32_t m_flags;
    ECreateState m_state = CREATE_STATE_CHAPTER;
    uint32_t m_chapter = 1;
    ECharSex m_sex;
    ECharProfession m_profession = CHAR_PROFESSION_MASON, m_wantedProfession = CHAR_PROFESSION_MASON;
    uint32_t m_appearance[CHAR_APPEARANCE_CHAPTERS][CHAR_APPEARANCE_SEXES][CHAR_PROFESSIONS] = {};
    Slot m_slots[ITEM_EQUIP_SLOTS];
    bool m_isNameValid = false, m_isFinished = false, m_announcedCanCreate = false;
    bool m_isRequestPending = false, m_isProfessionPending = false;
    // The time of the last request, or of the last change that has delayed one.
    uint32_t m_lastProfessionMs, m_lastColorMs;
};
