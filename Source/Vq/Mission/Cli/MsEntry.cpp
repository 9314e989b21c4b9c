// Entering a map, and making a character.
#include "Base/File/Archive.h"
#include "Base/Rtl/Math.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Map/Map.h"
#include "Net/FileCli/FileIndex.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Lang/Lang.h"
#include "Vq/Mission/Cli/MsContext.h"
#include "Vq/Pref/Pref.h"

namespace {

void SetPlace(const MissionMsgPlace& place) {
    MissionCliContext& context = MsGetContext();
    MsGame& game = context.game;
    context.player = place.player;
    game.mission = place.mission;
    game.map = place.map;
    game.district = place.district;
    game.districtLanguage = place.districtLanguage;
    if (place.isObserver)
        game.isObserver = true;
    else
        context.ownMission = place.mission;
}

// Deletes a map's file, so that it is downloaded again. The lowest ids are the client's own files, which no
// server may delete.
void DeleteMapFile(FileId file) {
    const std::optional<FileLinkRange> links = FileGetLinkRange({}, file);
    if (!links || file < FILE_ID_SERVED_FIRST) return;
    for (const FileId linked : {links->lowest, links->highest})
        if (linked >= FILE_ID_SERVED_FIRST) (void)FileDelete(linked);
}

bool Offer(const MissionMsgMap& map, uint64_t serverFileTime) {
    MsGame& game = MsGetGame();
    game.serverTimeOffset = serverFileTime - TimeGetFileTime();
    const std::optional<bool> isAccepted =
        FrameBroadcastMsg(UI_MSG_MISSION_MAP_FILE, {map.file,
                                                    game.mission,
                                                    game.map,
                                                    {map.start.x, map.start.y, map.plane},
                                                    map.facing * 2 * MATH_PI / UINT8_MAX,
                                                    map.connectFlags});
    if (isAccepted == true) return true;
    if (isAccepted == false) DeleteMapFile(map.file);
    MsSend(MissionMsgOfferRefused{});
    return false;
}

void OnEnter(const MissionMsgEnter& message) {
    SetPlace(message.place);
    MsGetGame().isEntered = true;
    MsJoin();
}

void OnOffer(const MissionMsgOffer& message) {
    if (MissionCliGetMap() == MISSION_MAPS) return MsRefuse("A map was offered before its mission was named");
    if (Offer(message.map, message.serverFileTime))
        MsSend(MissionMsgOfferAccepted{NetGameClientGetSessionGuid()});
}

void OnChangeMap(const MissionMsgChangeMap& message) {
    // The interface takes a map only behind a loading screen.
    if (MapIsCreated()) {
        MsGetGame().isChangingMap = true;
        FrameBroadcastMsg(UI_MSG_MISSION_GAME_CONNECTING, {message.place.mission, false, true});
        MsGetGame().isChangingMap = false;
    }
    SetPlace(message.place);
    MissionCliSetCharacterName(message.characterName);
    Offer(message.map, message.serverFileTime);
}

void OnCharacterName(const MissionMsgCharacterName& message) { MissionCliSetCharacterName(message.name); }

void OnPlayerFlags(const MissionMsgPlayerFlags& message) {
    MsGetGame().playerFlags = message.flags;
    if (MapIsCreated() && !MapPathIsSynced()) {
        LogPrintf(LOG_ERROR,
                  "Client pathing data out of sync with server.  You may observe your character 'warping' "
                  "during movement.");
        AgentDisableSyncWarning();
    }
    FrameBroadcastMsg(UI_MSG_MISSION_PLAYER_FLAGS);
}

void OnMapValue(const MissionMsgMapValue& message) {
    MsGetGame().mapValue = message.value;
    ItemCliFileTableSetNotify();
}

void OnEntered(const MissionMsgEntered&) {
    if (MissionCliIsInOutpost() && !MissionCliIsObserver()) MsManifestsContinue();
    MsKeepReconnectRecord();
}

void OnDistrict(const MissionMsgDistrict& message) {
    MsGetGame().district = message.district;
    FrameBroadcastMsg(UI_MSG_MISSION_DISTRICT, message.district);
}

void OnLocation(const MissionMsgLocation& message) {
    FrameBroadcastMsg(UI_MSG_MISSION_LOCATION, {message.mission, message.map, message.mapValue});
}

void OnCreationEnter(const MissionMsgCreationEnter&) {
    MsGame& game = MsGetGame();
    game.isCreation = game.isEntered = true;
    MsJoin();
}

void OnCreationOpen(const MissionMsgCreationOpen&) {
    MsSend(MissionMsgCreationOpened{});
    FrameBroadcastMsg(UI_MSG_MISSION_MAP_READY);
}

void OnCreated(const MissionMsgCreated& message) {
    const std::span<const std::byte> summary = message.summary;
    FrameBroadcastMsg(UI_MSG_MISSION_CHAR_CREATED,
                      {message.character, message.name, message.mission,
                       summary.first(std::min(summary.size(), NET_CHARACTER_SUMMARY_MAX))});
}

void OnCreateFailed(const MissionMsgCreateFailed& message) {
    FrameBroadcastMsg(UI_MSG_MISSION_CHAR_CREATE_FAILED, message.reason);
}

// For messages to which the server waits for an answer. If a message is refused there is no answer, so the
// connection is ended: otherwise the loading screen would stay for ever.
template <auto HANDLER>
bool CallStep(void* object, void* sender, const std::byte* fields) {
    const bool isAccepted = TMsgCall<HANDLER>::Call(object, sender, fields);
    if (!isAccepted && !MapIsCreated()) MsGiveUp(NET_ERR_PROTOCOL);
    return isAccepted;
}

template <auto... HANDLERS>
constexpr auto StepHandlers() {
    auto table = MsgHandlers<HANDLERS...>();
    for (size_t i = 0; const auto call : {CallStep<HANDLERS>...}) table.handlers[i++].call = call;
    return table;
}

}  // namespace

void MsEntryListen() {
    MsgChannelRegister(StepHandlers<OnEnter, OnOffer, OnChangeMap>());
    MsgChannelRegister(MsgHandlers<OnCharacterName, OnPlayerFlags, OnMapValue, OnEntered, OnDistrict,
                                   OnLocation, OnCreationEnter, OnCreationOpen, OnCreated, OnCreateFailed>());
}

void MsJoin() {
    const MsGame& game = MsGetGame();
    if (!game.mayJoin || !game.isEntered) return;
    if (game.isCreation) return MsSend(MissionMsgCreationJoin{});
    const uint32_t text = PrefGetValue(PREF_VALUE_LANGUAGE), audio = PrefGetValue(PREF_VALUE_LANGUAGE_AUDIO);
    const bool hasText = text < NET_LANGUAGES && text != TEXT_LANGUAGE_CHINESE_SIMPLIFIED;
    MsSend(MissionMsgJoin{static_cast<uint8_t>(hasText ? text : TEXT_LANGUAGE_ENGLISH),
                          static_cast<uint8_t>(LangIsValid(audio) ? audio : TEXT_LANGUAGE_ENGLISH)});
}

void MissionCliSendCharCreateInfo(std::u16string_view name, uint32_t appearance, uint32_t playMode) {
    MsSend(MissionMsgCreate{.name = name, .appearance = appearance, .playMode = playMode});
}
