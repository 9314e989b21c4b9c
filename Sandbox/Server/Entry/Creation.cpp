#include "Sandbox/Server/Entry/Creation.h"

#include "Base/Rtl/Random.h"
#include "Sandbox/Server/Items/Items.h"
#include "Vq/Char/CharData.h"
#include "Vq/Const/ConstItemColor.h"
#include "Vq/Const/ConstOutfit.h"
#include "Vq/Mission/MsnSummary.h"
#include "Vq/Protocol/CharAttribMsg.h"

namespace {

constexpr uint32_t INVENTORY = 1, EQUIPMENT_BAG = 1;

// The request has the two rules the other way round.
constexpr uint8_t GetBadges(uint32_t playMode) {
    return static_cast<uint8_t>((playMode >> 1 & 1) | (playMode & 1) << 1);
}

constexpr EOutfitPiece PIECES[] = {OUTFIT_CHEST, OUTFIT_LEGS, OUTFIT_HEAD, OUTFIT_FEET, OUTFIT_HANDS};

// Kept for a connection, from when creation opens until the character is made.
struct Draft {
    bool isOpen = false, isMade = false;
    ECharProfession profession = {};  // none until he has chosen
    PlayerProfile profile;
    Worn worn = {};  // as the client has been told
};

Draft* FindDraft(CGamePlayer& connection) {
    Draft* draft = connection.FindState<Draft>();
    return draft && draft->isOpen && !draft->isMade ? draft : nullptr;
}

// A client that has asked for something waits to hear of an item, so this one is replaced even by its like.
void Wear(IMsgConn& conn, Draft& draft, uint32_t slot) {
    const ItemId item = slot + 1;
    const Ware ware = StarterGetWorn(draft.profession, draft.profile.starterColors)[slot];
    if (std::exchange(draft.worn[slot], ware)) {
        MsgConnSend(conn, ItemMsgRemoved{INVENTORY, item});
        MsgConnSend(conn, ItemMsgReplace{0, item});
    }
    if (!ware) return;
    WareDescribe(conn, item, ware);
    MsgConnSend(conn, ItemMsgPlaced{{INVENTORY, item, EQUIPMENT_BAG, static_cast<uint8_t>(slot)}});
    MsgConnSend(conn, ItemMsgReplace{item, 0});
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
        .isPvp = profile.isPvp,
        .playModes = {(profile.playModes & 1) != 0, (profile.playModes & 2) != 0},
    };
    const Worn worn = StarterGetWorn(profile.GetProfession(), profile.starterColors);
    for (const EOutfitPiece piece : PIECES) {
        const ItemData data = WareGetData(worn[ItemTypeGetEquipSlot(ITEM_OUTFIT_TYPES[piece])]);
        summary.items.Add({static_cast<uint16_t>(data.fileId), data.dye, data.material});
    }
    return summary;
}

}  // namespace

PlayerProfile CreationDrawProfile(uint32_t index) {
    constexpr uint32_t HEIGHTS = 16, EXPERIENCE_MAX = 40'000;
    constexpr uint8_t BRIGHT_DYES[] = {2, 3, 4, 13, 6, 8, 11, 5};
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
    std::ranges::fill(profile.starterColors, BRIGHT_DYES[draw(std::size(BRIGHT_DYES))]);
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
    draft->profession = message.profession;
    draft->profile.isPvp = !message.chapter;
    SendProfession(connection, *draft);
    for (uint32_t slot = 0; slot < ITEM_EQUIP_SLOTS; ++slot) Wear(connection, *draft, slot);
}

void CCreation::OnColor(CGamePlayer& connection, const ItemMsgEquipColor& message) {
    Draft* draft = FindDraft(connection);
    if (!draft || *message.equipSlot >= ITEM_EQUIP_SLOTS || message.color >= ITEM_COLORS) return;
    draft->profile.starterColors[*message.equipSlot] = static_cast<uint8_t>(message.color);
    if (draft->profession) Wear(connection, *draft, *message.equipSlot);
}

void CCreation::OnCreate(CGamePlayer& connection, const MissionMsgCreate& message) {
    Draft* draft = FindDraft(connection);
    if (!draft) return;
    draft->profile.appearance = message.appearance;
    if (draft->profile.isPvp) draft->profile.MakeForMatches();
    draft->profile.playModes = draft->profile.isPvp ? 0 : GetBadges(message.playMode);
    const Result<Character> made =
        CreationMakeCharacter(m_accounts, connection.GetSeat().account, message.name, draft->profile);
    if (!made) return MsgConnSend(connection, MissionMsgCreateFailed{NetGetError(made)});
    draft->isMade = true;
    const NetCharacterInfo& info = made->info;
    MsgConnSend(connection, MissionMsgCreated{info.id, info.name, draft->profile.lastOutpost,
                                              std::span<const std::byte>(info.summary)});
}
