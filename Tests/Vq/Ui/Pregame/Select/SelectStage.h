// The whole client, with an account whose characters a test describes.
#pragma once

#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Char/CharData.h"
#include "Vq/Const/ConstComposite.h"
#include "Vq/Const/ConstOutfit.h"
#include "Vq/Mission/MsnSummary.h"
#include "Vq/Ui/Pregame/Cards/UiCardSelect.h"
#include "Vq/Ui/Pregame/Select/UiCharSelect.h"

// Somebody who looks unlike those with other numbers.
inline CharacterSummary MakeSummary(uint32_t number) {
    constexpr uint32_t missions[] = {MISSION_TOWN, MISSION_COUNTRY, MISSION_ARENA, MISSION_RUIN, 0};
    const uint32_t profession = 1 + number * 5 / 2 % 6;
    CharacterSummary summary = {.level = 20 - number % 20,
                                .secondaryProfession = number % 2 ? 0 : 7 - profession,
                                .mission = missions[number % 5],
                                .playModes = {number == 0, number == 0}};
    for (const auto& [slot, value] : {std::pair{CHAR_APPEARANCE_PROFESSION, profession},
                                      {CHAR_APPEARANCE_SEX, 1 - number % 2},
                                      {CHAR_APPEARANCE_FACE, number % 3},
                                      {CHAR_APPEARANCE_HAIR, number % 4},
                                      {CHAR_APPEARANCE_HAIR_COLOR, number * 3 % 7},
                                      {CHAR_APPEARANCE_SKIN_COLOR, number * 2 % 5}})
        summary.appearance |= CharDataAppearanceSet(slot, value);
    for (const EOutfitPiece piece : {OUTFIT_FEET, OUTFIT_LEGS, OUTFIT_HANDS, OUTFIT_CHEST})
        summary.items.Add(
            {uint16_t(ConstOutfitGetPiece(profession, number % 3 ? OUTFIT_STARTER : OUTFIT_GRAND, piece)),
             uint16_t(ConstCompositeGetTypeComponent(number % 8)), 43});
    return summary;
}

struct SelectStage {
    explicit SelectStage(const ClientStageDesc& desc = {}) : client(desc) {}

    // The first is the one who was played last.
    Character Add(std::u16string_view name, const CharacterSummary& summary) {
        const ByteArray bytes = MissionCliEncodeCharacterSummary(summary);
        if (m_count >= 2) Buy(NET_ACCOUNT_ITEM_CHARACTER_SLOT);
        const Character character =
            *accounts.CreateCharacter(account.id, name, std::span<const std::byte>(bytes));
        if (!m_count++)
            ASSERT(accounts.Change(account.id, [&](Account& own) { own.lastCharacter = character.info.id; }));
        return character;
    }
    Character Add(std::u16string_view name) { return Add(name, MakeSummary(m_count)); }
    void AddCrowd(uint32_t count) {
        for (char16_t letter = u'a'; count--; ++letter) Add(std::u16string(u"Maren Thal") + letter);
    }
    void Buy(uint32_t kind) { ASSERT(accounts.AddItems(account.id, kind, 1)); }

    void LogIn() {
        client.Choose({account.id});
        for (int step = 0; step < 8; ++step) ui.Step(500);
    }
    UiTarget Card(uint32_t index) {
        const UiTarget cards = ui.Find("Selector/0");
        return cards.At(FrameSendMsg(cards, UI_CARD_MSG_GET_POINT, index));
    }

    CClientStage client;
    UiTest& ui = client.ui;
    CAccounts& accounts = *client.sandbox->accounts;
    const Account account = client.AddAccount(u"ada@example.com");

private:
    uint32_t m_count = 0;
};
