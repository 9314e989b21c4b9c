#include "Sandbox/Server/Entry/Creation.h"

#include "Base/Rtl/Find.h"
#include "Base/Rtl/Random.h"
#include "Sandbox/Server/Entry/Assets.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Char/CharData.h"
#include "Vq/Const/ConstOutfit.h"
#include "Vq/Mission/MsnSummary.h"
#include "Vq/Protocol/CharAttribMsg.h"

namespace {

constexpr uint32_t INVENTORY = 1, EQUIPMENT_BAG = 1;

struct Piece {
    EItemEquipSlot slot;
    EOutfitPiece piece;
    EItemType type;

    uint32_t GetItem() const { return slot + 1u; }
};
constexpr Piece PIECES[] = {
    {ITEM_EQUIP_CHEST, OUTFIT_CHEST, ITEM_TYPE_CHEST},   {ITEM_EQUIP_LEGS, OUTFIT_LEGS, ITEM_TYPE_LEGS},
    {ITEM_EQUIP_HELM, OUTFIT_HEAD, ITEM_TYPE_HELM},      {ITEM_EQUIP_BOOTS, OUTFIT_FEET, ITEM_TYPE_BOOTS},
    {ITEM_EQUIP_GLOVES, OUTFIT_HANDS, ITEM_TYPE_GLOVES},
};

// Of a connection, from when creation opens until the character is made.
struct Draft {
    bool isOpen = false, isMade = false;
    ECharProfession profession = {};  // none until he has chosen
    PlayerProfile profile;
};

Draft* FindDraft(CGamePlayer& connection) {
    Draft* draft = connection.FindState<Draft>();
    return draft && draft->isOpen && !draft->isMade ? draft : nullptr;
}

void PutOn(IMsgConn& conn, const Draft& draft, const Piece& piece) {
    const ItemMsgGeneral general = {
        .file = ConstOutfitGetPiece(draft.profession, OUTFIT_STARTER, piece.piece),
        .type = piece.type,
        .material = 0,
        .dye = draft.profile.starterColors[piece.slot],
        .formulaPlusOne = 0,
        .formulaArg = 0,
        .flags = ITEM_FLAG_ARMOR | ITEM_FLAG_COMPOSITE | ITEM_FLAG_DYED,
        .value = 0};
    MsgConnSend(conn, ItemMsgCreate{piece.GetItem(), general, {0, 1, Words(TEXT_ENTRY_FIRST_ARMOR), {}}});
    MsgConnSend(conn, ItemMsgPlaced{{INVENTORY, piece.GetItem(), EQUIPMENT_BAG, piece.slot}});
}

void TakeOff(IMsgConn& conn, const Piece& piece) {
    MsgConnSend(conn, ItemMsgRemoved{INVENTORY, piece.GetItem()});
}

void SendProfession(IMsgConn& conn, const Draft& draft) {
    MsgConnSend(conn, CharMsgProfessions{0, draft.profession, {}, false});
}

CharacterSummary Summarize(const PlayerProfile& profile) {
    CharacterSummary summary = {
        .appearance = profile.appearance,
        .chapter = CharDataAppearanceGet(CHAR_APPEARANCE_RACE, profile.appearance) + 1,
        .level = profile.GetLevel(),
        .mission = profile.lastOutpost,
    };
    for (const Piece& piece : PIECES) {
        const uint32_t id = ConstOutfitGetPiece(profile.GetProfession(), OUTFIT_STARTER, piece.piece);
        summary.items.Add({static_cast<uint16_t>(id), profile.starterColors[piece.slot]});
    }
    return summary;
}

}  // namespace

PlayerProfile CreationDrawProfile(uint32_t index) {
    constexpr uint32_t HEIGHTS = 16, FIRST_DYE = 2, DYES = 12, EXPERIENCE_MAX = 40'000;
    CRandom random(index + 1);
    const auto draw = [&](uint32_t count) { return count ? (random.GetUnsigned() >> 8) % count : 0; };
    const uint32_t profession = 1 + index % (CHAR_PROFESSIONS - 1);
    const auto sex = ECharSex(draw(2));
    uint32_t chapter = 0;
    while (!ConstCharGetAppearanceCount(CHAR_APPEARANCE_FACE, chapter, profession, sex)) ++chapter;

    PlayerProfile profile = {.experience = draw(EXPERIENCE_MAX)};
    const auto set = [&](ECharAppearance slot, uint32_t value) {
        profile.appearance |= CharDataAppearanceSet(slot, value);
    };
    set(CHAR_APPEARANCE_PROFESSION, profession);
    set(CHAR_APPEARANCE_SEX, sex);
    set(CHAR_APPEARANCE_RACE, chapter);
    set(CHAR_APPEARANCE_HEIGHT, draw(HEIGHTS));
    for (const ECharAppearance slot :
         {CHAR_APPEARANCE_FACE, CHAR_APPEARANCE_HAIR, CHAR_APPEARANCE_HAIR_COLOR, CHAR_APPEARANCE_SKIN_COLOR})
        set(slot, draw(ConstCharGetAppearanceCount(slot, chapter, profession, sex)));
    std::ranges::fill(profile.starterColors, static_cast<uint8_t>(FIRST_DYE + draw(DYES)));
    return profile;
}

Result<Character> CreationMakeCharacter(CAccounts& accounts, const NetGuid& account, std::u16string_view name,
                                        const PlayerProfile& profile) {
    const uint32_t profession = profile.GetProfession();
    if (!profession || profession >= CHAR_PROFESSIONS ||
        CharDataAppearanceGet(CHAR_APPEARANCE_RACE, profile.appearance) >= CHAR_APPEARANCE_CHAPTERS)
        return NetRefuse(NET_ERR_BAD_REQUEST);
    const ByteArray summary = MissionCliEncodeCharacterSummary(Summarize(profile));
    Character character;
    TRY(accounts.GetDatabase().Together([&]() -> Result<void> {
        character = TRY(accounts.CreateCharacter(account, name, std::span<const std::byte>(summary)));
        return KeepsakeSave(accounts.GetDatabase(), character.info.id, profile);
    }));
    return character;
}

CCreation::CCreation(CGameServer& server) : m_accounts(server.GetAccounts()) {
    server.GetChannel().Register(MsgHandlers<&CCreation::OnJoin, &CCreation::OnProfession,
                                             &CCreation::OnColor, &CCreation::OnCreate>(),
                                 *this);
}

void CCreation::OnEnter(CGamePlayer& connection) {
    if (connection.GetSeat().game.gameType != NET_GAME_TYPE_CHARACTER_CREATION) return;
    connection.GetState<Draft>();
    MsgConnSend(connection, MissionMsgCreationEnter{});
}

void CCreation::OnJoin(CGamePlayer& connection, const MissionMsgCreationJoin&) {
    Draft* draft = connection.FindState<Draft>();
    if (!draft || std::exchange(draft->isOpen, true)) return;
    MsgConnSend(connection, ItemMsgInventoryCreate{INVENTORY, false});
    MsgConnSend(connection,
                ItemMsgBagAdd{INVENTORY, ITEM_BAG_TYPE_EQUIP, 0, EQUIPMENT_BAG, ITEM_EQUIP_SLOTS, 0});
    MsgConnSend(connection, MissionMsgCreationOpen{});
}

void CCreation::OnProfession(CGamePlayer& connection, const CharMsgCreationProfession& message) {
    Draft* draft = FindDraft(connection);
    if (!draft || !message.profession) return;
    // The client would show the old armour on the new profession's body.
    if (std::exchange(draft->profession, message.profession))
        for (const Piece& piece : PIECES) TakeOff(connection, piece);
    SendProfession(connection, *draft);
    for (const Piece& piece : PIECES) PutOn(connection, *draft, piece);
}

void CCreation::OnColor(CGamePlayer& connection, const ItemMsgEquipColor& message) {
    Draft* draft = FindDraft(connection);
    const Piece* piece = FindBy(PIECES, &Piece::slot, *message.equipSlot);
    if (!draft || !piece) return;
    draft->profile.starterColors[piece->slot] = static_cast<uint8_t>(message.color);
    if (!draft->profession) return;
    TakeOff(connection, *piece);
    PutOn(connection, *draft, *piece);
}

void CCreation::OnCreate(CGamePlayer& connection, const MissionMsgCreate& message) {
    Draft* draft = FindDraft(connection);
    if (!draft) return;
    draft->profile.appearance = message.appearance;
    const Result<Character> made =
        CreationMakeCharacter(m_accounts, connection.GetSeat().account, message.name, draft->profile);
    if (!made) return MsgConnSend(connection, MissionMsgCreateFailed{NetGetError(made)});
    draft->isMade = true;
    const NetCharacterInfo& info = made->info;
    MsgConnSend(connection, MissionMsgCreated{info.id, info.name, draft->profile.lastOutpost,
                                              std::span<const std::byte>(info.summary)});
}
