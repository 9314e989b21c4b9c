// How far a player has come: experience and levels, titles, and the preferences that go with his character.
#pragma once

#include "Sandbox/Server/World/World.h"
#include "Vq/Const/ConstSkillPlan.h"
#include "Vq/Protocol/CharAccountMsg.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/CharStatMsg.h"

// The rank of SKILL_TITLE_HUNTER, at which its skills work.
uint32_t ProgressGetTitleRank(CPlayer& player);

// Whether others see that piece of his clothes, in outposts or where there is fighting.
bool ProgressShows(CPlayer& player, ECharVisibility piece, bool isOutpost);

// Whoever is so near when a foe falls has a share in it.
constexpr float PROGRESS_SHARING_DISTANCE = 3000;

void ProgressGainExperience(CPlayer& player, uint32_t experience);
// He has won a match, which counts for his whole account.
void ProgressRecordVictory(CPlayer& player);

// The points that he has earned and not spent yet.
uint32_t ProgressGetSkillPoints(CPlayer& player);
uint32_t ProgressGetSkillPointsSpent(CPlayer& player);
void ProgressGainSkillPoints(CPlayer& player, uint32_t count);
// Takes so many of his points, which he must have.
void ProgressSpendSkillPoints(CPlayer& player, uint32_t count);

class CProgress final : public CWorldRules {
public:
    explicit CProgress(CGameServer& server);

    void OnPlayerLoad(CPlayer& player) override;
    void OnActorShow(CActor& actor, CPlayer& viewer) override;
    void OnActorDeath(CActor& victim, CActor* killer) override;
    void OnGameTick(CGame& game) override;

private:
    void OnShowTitle(CPlayer& player, const CharMsgTitleShow& msg);
    void OnHideTitle(CPlayer& player, const CharMsgTitleHide& msg);
    void OnChooseVisibility(CPlayer& player, const CharMsgVisibilityChoose& msg);
    void OnStorePrefs(CPlayer& player, const CharMsgPrefStore& msg);
};
