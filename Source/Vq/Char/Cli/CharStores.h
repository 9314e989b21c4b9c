// The character client's copy of the server's data about the player and his party. Each store handles its own
// messages, checks them against what it knows, and broadcasts changes (UiMsgChar.h).
//
//     CharStores stores(host);
//     stores.Listen(MsgChannelGet());
//     stores.attribs.Increase(agent, ATTRIB_SWORDPLAY);
#pragma once

#include "Vq/Char/Cli/CharAttribs.h"
#include "Vq/Char/Cli/CharBuffs.h"
#include "Vq/Char/Cli/CharCompanions.h"
#include "Vq/Char/Cli/CharMaps.h"
#include "Vq/Char/Cli/CharOwnedSkills.h"
#include "Vq/Char/Cli/CharQuests.h"
#include "Vq/Char/Cli/CharScores.h"
#include "Vq/Char/Cli/CharStats.h"

struct CharStores {
    // The host must outlive the stores, and the stores the channel's use of them.
    explicit CharStores(ICharHost& host) : attribs(host), bars(host), quests(host), stats(host) {}
    CharStores(const CharStores&) = delete;
    CharStores& operator=(const CharStores&) = delete;

    void Listen(CMsgChannel& channel);
    // Call it when the player leaves a game. Broadcasts nothing.
    void Reset();

    CCharAttribs attribs;
    CCharBuffs buffs;
    CCharSkillBars bars;
    CCharOwnedSkills ownedSkills{bars};
    CCharCompanions companions;
    CCharQuests quests;
    CCharMaps maps;
    CCharStats stats;
    CCharScores scores;

private:
    void OnForget(const CharMsgForget& message);
    void ForEach(auto visit);
};
