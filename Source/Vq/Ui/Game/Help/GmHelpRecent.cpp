#include "Vq/Ui/Game/Help/GmHelpRecent.h"

#include "Vq/Const/ConstSkill.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Msg/UiMsgHud.h"

namespace {

template <class Entry, size_t CAPACITY>
class TRecent {
public:
    // Returns whether the list has changed.
    bool Add(const Entry& entry) {
        if (!m_entries.IsEmpty() && m_entries[0] == entry) return false;
        m_entries.RemoveIf([&](const Entry& known) { return known == entry; });
        if (m_entries.Count() == CAPACITY) m_entries.RemoveAt(CAPACITY - 1);
        m_entries.Insert(0, entry);
        return true;
    }
    const TArray<Entry>& GetAll() const { return m_entries; }

private:
    TArray<Entry> m_entries;
};

struct Recent;
Recent* s_recent = nullptr;

struct Recent {
    Recent() {
        ASSERT(!s_recent);
        s_recent = this;
    }
    ~Recent() { s_recent = nullptr; }

    TRecent<GmHelpMission, 5> missions;
    TRecent<uint32_t, 18> skills;
};

}  // namespace

std::shared_ptr<void> GmHelpRecentCreate() { return std::make_shared<Recent>(); }

void GmHelpRecentJoin(IGmView&) {
    if (MissionCliGetMissionType() != MISSION_TYPE_FRONTIER)
        GmHelpAddMission(MissionCliGetMissionId(), MissionCliGetMap());
}

void GmHelpAddMission(uint32_t mission, EMissionMap map) {
    if (s_recent && mission < MISSIONS && map < MISSION_MAPS && s_recent->missions.Add({mission, map}))
        FrameBroadcastMsg(UI_MSG_HELP_RECENT_MISSIONS);
}

void GmHelpAddSkill(uint32_t skill) {
    if (s_recent && skill < SKILLS && s_recent->skills.Add(skill))
        FrameBroadcastMsg(UI_MSG_HELP_RECENT_SKILLS);
}

TArray<GmHelpMission> GmHelpGetMissions() {
    return s_recent ? s_recent->missions.GetAll() : TArray<GmHelpMission>();
}
TArray<uint32_t> GmHelpGetSkills() { return s_recent ? s_recent->skills.GetAll() : TArray<uint32_t>(); }
