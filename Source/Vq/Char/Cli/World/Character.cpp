#include "Vq/Char/Cli/World/Character.h"

#include "Engine/Map/Map.h"
#include "Engine/Model/Model.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Char/Cli/CharContext.h"
#include "Vq/Const/ConstCostume.h"
#include "Vq/Const/ConstEffect.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Protocol/AgentDefs.h"

namespace {

std::optional<uint32_t> FindAura(uint32_t slot, uint32_t item) {
    if (!ItemCliValidate(item)) return std::nullopt;
    const FileId model = ItemCliGetData(item).fileId;
    const bool isHat = slot == ITEM_EQUIP_COSTUME_HAT;
    const uint32_t set = isHat ? ConstCostumeFindHatSet(model, 0) : ConstCostumeFindBodySet(model, 0);
    if (!set) return std::nullopt;
    const uint32_t aura = isHat ? ConstCostumeGetHatAura(set) : ConstCostumeGetBodyAura(set);
    return aura == COSTUME_AURA_NONE ? std::nullopt : std::optional(aura);
}

}  // namespace

CCharacter* CharFind(AgentId agent) {
    const AgentDefObject found = AgentGetDef(agent);
    return found.def == VQ_AGENTDEF_CHAR ? static_cast<CCharacter*>(found.object) : nullptr;
}

void CCharacter::Transform(uint32_t classId) {
    m_transform = classId;
    if (classId)
        AvCharTransform(m_agent, classId);
    else
        AvCharRevert(m_agent);
}

void CCharacter::Equip(uint32_t slot, uint32_t item) {
    const bool isNew = std::exchange(m_items[slot], item) != item;
    if (slot == ITEM_EQUIP_PRIMARY_HAND && isNew) {
        const bool isBundle = ItemCliValidate(item) && ItemCliGetData(item).type == ITEM_TYPE_BUNDLE;
        const bool heldBundle = std::exchange(m_holdsBundle, isBundle);
        if (isBundle)
            FrameBroadcastMsg(UI_MSG_CHAR_BUNDLE_TAKEN, {m_agent, item});
        else if (heldBundle)
            FrameBroadcastMsg(UI_MSG_CHAR_BUNDLE_DROPPED, m_agent);
    }
    if (slot >= ITEM_EQUIP_COSTUME) {
        std::optional<uint32_t>& aura = m_auras[slot - ITEM_EQUIP_COSTUME];
        if (aura) AvCharSetAura(m_agent, *aura, false);
        aura = FindAura(slot, item);
        // Loads the aura's file early, since the view doesn't wait for it.
        if (aura && MapIsCreated()) ModelPreload(ConstAuraGet(*aura).file);
        if (aura) AvCharSetAura(m_agent, *aura, true);
    }
    if (item)
        AvCharQueueEquip(m_agent, slot, item);
    else
        AvCharQueueUnequip(m_agent, slot);
}

void CCharacter::OnAgentNotify(const AgentNotify& notify) {
    CharContext* chars = CharContextFind();
    if (!chars) return;
    switch (notify.code) {
        case NOTIFY_CREATE: return OnCreate(*chars);
        case NOTIFY_DESTROY: return OnDestroy(*chars);
        case NOTIFY_VALUE: return OnControl(*chars, notify.cookie);
        case NOTIFY_TEAM_TOKEN: return AvCharSetAllegiance(m_agent, chars->roster.GetAllegiance(m_agent));
        case NOTIFY_MOVE_STOPPED: return walker.OnMoveStopped(notify.cookie);
        case NOTIFY_MOVE_DONE: return walker.OnMoveDone(notify.cookie);
        case NOTIFY_ROTATE_STOPPED:
        case NOTIFY_ROTATE_DONE: return;
    }
}

void CCharacter::OnCreate(CharContext& chars) {
    walker.OnCreate();
    const CharClassData* data = chars.roster.FindClassData(m_classId);
    if (!data) return CharRefuse("Agent %u is of the unknown class %#x", m_agent, m_classId);
    chars.liveAgents.Add(m_agent);

    if (CharClassIsPlayer(m_classId)) {
        m_isContestant = true;
        const uint32_t player = CharClassGetIndex(m_classId);
        if (player && player == chars.localPlayer) TakeControl(chars);
        AvCreateCharPlayer(m_agent, m_classId, player);
    } else {
        m_isHenchman = data->flags & CHAR_CLASS_FLAG_HENCHMAN;
        m_isContestant = m_isHenchman || (data->flags & CHAR_CLASS_FLAG_HERO) ||
                         (chars.IsInGameMap() && chars.roster.IsAlly(m_agent));
        if (data->flags & CHAR_CLASS_FLAG_NO_TURN) walker.ForbidTurning();
        AvCreateChar(m_agent, m_classId);
    }
}

void CCharacter::OnDestroy(CharContext& chars) {
    if (chars.GetControlled() == this) chars.SetControlled(nullptr);
    if (const auto found = std::ranges::find(chars.liveAgents, m_agent); found != chars.liveAgents.end())
        chars.liveAgents.RemoveAt(static_cast<size_t>(found - chars.liveAgents.begin()));

    // Keeps the data of characters that panels still show while they are out of sight.
    if (CharClassIsPlayer(m_classId)) {
        if (AgentGetTeamToken(m_agent) != chars.roster.GetTeamToken()) AvCharDataReset(m_agent);
    } else if (!(m_isHenchman && chars.IsInOutpost()) && !chars.roster.IsAlly(m_agent)) {
        chars.roster.ForgetTraits(m_agent);
    }
    AvDestroyChar(m_agent);
}

void CCharacter::OnControl(CharContext& chars, uint32_t bits) {
    const CharClassData* data = chars.roster.FindClassData(m_classId);
    if (bits & (CHAR_CONTROL_TAKE | CHAR_CONTROL_NEW_PLAYER)) {
        if (!data || !CharClassIsPlayer(m_classId) ||
            AgentGetTeamToken(m_agent) != chars.roster.GetTeamToken())
            return CharRefuse("Agent %u is no player of this team, and can't be controlled", m_agent);
    }
    if (bits & CHAR_CONTROL_NEW_PLAYER) {
        const bool isWoman = CharDataAppearanceGet(CHAR_APPEARANCE_SEX, data->appearance) == CHAR_SEX_FEMALE;
        TextSetGender(isWoman ? TEXT_GENDER_FEMININE : TEXT_GENDER_MASCULINE);
        chars.Restart();
    }
    if ((bits & CHAR_CONTROL_TAKE) && TakeControl(chars))
        FrameBroadcastMsg(UI_MSG_LOCAL_PLAYER_CHANGED, chars.localPlayer);
    AvSetControlledAgent(m_agent);
}

bool CCharacter::TakeControl(CharContext& chars) {
    if (AgentGetTeamToken(m_agent) != chars.roster.GetTeamToken()) return false;
    chars.localPlayer = CharClassGetIndex(m_classId);
    chars.SetControlled(this);
    return true;
}
