#include "Vq/Ui/Game/Help/GmHelpEntries.h"

#include "Base/Rtl/Log.h"
#include "Engine/Text/Text.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlUrl.h"
#include "Vq/Ui/Game/Help/Assets.h"
#include "Vq/Ui/Game/Help/GmHelpRecent.h"
#include "Vq/Ui/Msg/UiMsgHud.h"

namespace {

constexpr uint32_t SLOTS = 8;

template <class Subject>
HelpEntry Link(CodedView text, const TFrameMsg<Subject>& message,
               const std::type_identity_t<Subject>& subject) {
    return {CodedString(text), [&message, subject](FrameId link) { FrameSendMsg(link, message, subject); }};
}

HelpEntry LinkToSkill(uint32_t skill) {
    return Link(TextEncodeId(ConstSkillGetData(skill).name), UI_CTL_WEB_LINK_MSG_SET_SKILL, skill);
}

// The kinds of places, by a mission's type: the outpost's, and the game map's.
constexpr auto PLACE_KINDS = [] {
    std::array<std::array<TextId, MISSION_MAPS>, MISSION_TYPES> kinds;
    kinds.fill({TEXT_ID_UNKNOWN, TEXT_ID_UNKNOWN});
    kinds[MISSION_TYPE_COMPETITIVE] = {TEXT_HELP_PLACE_BATTLE_CAMP, TEXT_HELP_PLACE_BATTLEFIELD};
    for (const EMissionType arena : {MISSION_TYPE_ARENA, MISSION_TYPE_TEAM_ARENA})
        kinds[arena] = {TEXT_HELP_PLACE_ARENA_CAMP, TEXT_HELP_PLACE_ARENA};
    kinds[MISSION_TYPE_COUNTRY][MISSION_MAP_GAME] = TEXT_HELP_PLACE_COUNTRY;
    kinds[MISSION_TYPE_GUILD_BATTLE][MISSION_MAP_GAME] = TEXT_HELP_PLACE_GUILD_BATTLE;
    kinds[MISSION_TYPE_GUILD_HALL][MISSION_MAP_OUTPOST] = TEXT_HELP_PLACE_GUILD_HALL;
    for (uint32_t type = MISSION_TYPE_STORY; type <= MISSION_TYPE_TRIAL; ++type)
        kinds[type] = {TEXT_HELP_PLACE_MISSION_CAMP, TEXT_HELP_PLACE_MISSION};
    kinds[MISSION_TYPE_OUTPOST][MISSION_MAP_OUTPOST] = TEXT_HELP_PLACE_OUTPOST;
    kinds[MISSION_TYPE_CHALLENGE] = {TEXT_HELP_PLACE_CHALLENGE_CAMP, TEXT_HELP_PLACE_CHALLENGE};
    kinds[MISSION_TYPE_TOWN][MISSION_MAP_OUTPOST] = TEXT_HELP_PLACE_TOWN;
    kinds[MISSION_TYPE_DUEL_HALL][MISSION_MAP_OUTPOST] = TEXT_HELP_PLACE_DUEL_HALL;
    kinds[MISSION_TYPE_DUEL] = {TEXT_HELP_PLACE_DUEL_CAMP, TEXT_HELP_PLACE_DUEL};
    kinds[MISSION_TYPE_DUNGEON][MISSION_MAP_GAME] = TEXT_HELP_PLACE_DUNGEON;
    kinds[MISSION_TYPE_INTERNATIONAL][MISSION_MAP_OUTPOST] = TEXT_HELP_PLACE_INTERNATIONAL;
    return kinds;
}();

HelpEntry LinkToMission(const GmHelpMission& place) {
    const MissionClientData& mission = ConstMissionGetClientData(place.mission);
    const TextId kind = PLACE_KINDS[mission.type][place.map];
    if (kind == TEXT_ID_UNKNOWN)
        LogPrintfThrottled(LOG_ERROR,
                           "CHelpEntryGroupFrame::CreateEntryForWikiMission() ERROR: There's no type string "
                           "for missionId %u and missionMap (%u)",
                           place.mission, place.map);
    return Link(TextEncodeId(TEXT_HELP_PLACE, TextEncodeId(mission.name), TextEncodeId(kind)),
                UI_CTL_WEB_LINK_MSG_SET_MISSION, {place.mission, place.map == MISSION_MAP_OUTPOST});
}

TArray<HelpEntry> LinkToQuests() {
    TArray<HelpEntry> entries;
    for (const CharQuest& quest : CharCliGetQuests())
        entries.Add(Link(quest.name, UI_CTL_WEB_LINK_MSG_SET_QUEST, quest.id));
    if (!CharCliGetObjectives().empty() && MissionCliGetMap() < MISSION_MAPS)
        entries.Add(LinkToMission({MissionCliGetMissionId(), MissionCliGetMap()}));
    return entries;
}

TArray<HelpEntry> LinkToGuilds() {
    TArray<std::u16string> names;
    const auto add = [&](std::u16string_view name) {
        if (!name.empty() && std::ranges::find(names, name) == names.end()) names.Add(std::u16string(name));
    };
    for (const GuildAllianceEntry* entry = nullptr; (entry = GuildCliAllianceNext(entry));)
        if (entry->guild) add(GuildCliGetName(entry->guild));
    uint32_t cursor = 0;
    while (const GuildInvite* invite = GuildCliInviteNext(cursor)) add(invite->name);

    TArray<HelpEntry> entries;
    for (const std::u16string& name : names)
        entries.Add({CodedString(TextEncodeId(TEXT_ID_LITERAL, name)),
                     [name](FrameId link) { FrameSendMsg(link, UI_CTL_WEB_LINK_MSG_SET_GUILD, name); }});
    return entries;
}

TArray<uint32_t> GetBar() {
    TArray<uint32_t> skills;
    for (uint32_t slot = 0; slot < SLOTS; ++slot)
        if (const uint32_t skill = CharCliSkillbarGetSlot(CharCliAgentGetControlled(), slot).skill.skill)
            skills.Add(skill);
    return skills;
}

TArray<HelpEntry> LinkToMetSkills() {
    constexpr size_t countMax = 10;
    const TArray<uint32_t> bar = GetBar();
    TArray<HelpEntry> entries;
    for (const uint32_t skill : GmHelpGetSkills())
        if (entries.Count() < countMax && std::ranges::find(bar, skill) == bar.end())
            entries.Add(LinkToSkill(skill));
    return entries;
}

TArray<HelpEntry> LinkToCharacter() {
    const AgentId own = CharCliAgentGetControlled();
    TArray<HelpEntry> entries;
    for (const uint32_t profession :
         {CharCliAgentGetPrimaryProfession(own), CharCliAgentGetSecondaryProfession(own)})
        if (profession && profession < CHAR_PROFESSIONS)
            entries.Add(
                Link(TextEncodeId(TEXT_HELP_PROFESSION, TextEncodeId(ConstCharGetProfessionName(profession))),
                     UI_CTL_WEB_LINK_MSG_SET_PROFESSION, profession));
    for (const uint32_t skill : GetBar()) entries.Add(LinkToSkill(skill));
    return entries;
}

TArray<HelpEntry> LinkToPages() {
    constexpr std::pair<TextId, uint32_t> pages[] = {{TEXT_HELP_START, 4},
                                                     {TEXT_HELP_FIGHTS, 5},
                                                     {TEXT_HELP_THINGS, 19},
                                                     {TEXT_HELP_MATCHES, 3},
                                                     {TEXT_HELP_COMPANY, 39}};
    TArray<HelpEntry> entries;
    for (const auto& [text, urlId] : pages)
        entries.Add(Link(TextEncodeId(text), UI_CTL_WEB_LINK_MSG_SET_URL, urlId));
    return entries;
}

}  // namespace

TArray<HelpEntry> HelpEntriesMake(EHelpGroup group) {
    switch (group) {
        case HELP_GROUP_QUESTS: return LinkToQuests();
        case HELP_GROUP_GUILDS: return LinkToGuilds();
        case HELP_GROUP_SKILLS: return LinkToMetSkills();
        case HELP_GROUP_CHARACTER: return LinkToCharacter();
        case HELP_GROUP_PAGES: return LinkToPages();
        default: break;
    }
    TArray<HelpEntry> entries;
    for (const GmHelpMission& place : GmHelpGetMissions()) entries.Add(LinkToMission(place));
    return entries;
}

std::span<const FrameMsgId> HelpEntriesGetTriggers(EHelpGroup group) {
    static constexpr FrameMsgId quests[] = {&UI_MSG_CHAR_CHALLENGE_ADD, &UI_MSG_CHAR_CHALLENGE_REMOVE,
                                            &UI_MSG_CHAR_MISSION_OBJECTIVE_ADD};
    static constexpr FrameMsgId guilds[] = {&UI_MSG_GUILD_ALLIANCE_ADD,   &UI_MSG_GUILD_ALLIANCE_REMOVE,
                                            &UI_MSG_GUILD_ALLIANCE_CLEAR, &UI_MSG_GUILD_JOINED,
                                            &UI_MSG_GUILD_CLEARED,        &UI_MSG_GUILD_READY,
                                            &UI_MSG_GUILD_INVITE_ADD,     &UI_MSG_GUILD_INVITE_REMOVE};
    static constexpr FrameMsgId missions[] = {&UI_MSG_HELP_RECENT_MISSIONS};
    static constexpr FrameMsgId skills[] = {&UI_MSG_HELP_RECENT_SKILLS, &UI_MSG_SKILLBAR_CHANGED};
    static constexpr FrameMsgId character[] = {&UI_MSG_PROFESSIONS_CHANGED, &UI_MSG_SKILLBAR_CHANGED};
    static constexpr std::span<const FrameMsgId> triggers[HELP_GROUPS] = {quests, guilds,    missions,
                                                                          skills, character, {}};
    return triggers[group];
}
