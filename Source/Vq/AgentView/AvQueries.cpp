// The interface's questions about single views.
#include "Engine/Sound/Snd.h"
#include "Vq/AgentView/Av.h"
#include "Vq/AgentView/AvCharSound.h"
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvRunning.h"
#include "Vq/AgentView/Things/AvGadget.h"
#include "Vq/AgentView/Things/AvItem.h"

namespace {

CAvAgent* Find(AgentId agent) { return AvGetScene() ? AvGetScene()->manager.Find(agent) : nullptr; }
CAvChar* FindChar(AgentId agent) { return AvGetScene() ? AvGetScene()->manager.FindChar(agent) : nullptr; }

// Returns the view's answer, or zero without a view.
template <class View, class Question>
auto Ask(const View* view, Question question) {
    using Answer = std::remove_cvref_t<std::invoke_result_t<Question, const View&>>;
    return view ? Answer(std::invoke(question, *view)) : Answer{};
}

const AvCharData* FindReported(AgentId agent) {
    return AvGetScene() ? AvGetScene()->charData.Find(agent) : nullptr;
}

// The data as shown by the view, or else as last reported.
const AvCharData& GetData(AgentId agent) {
    static const AvCharData s_unknown;
    if (const CAvChar* view = FindChar(agent)) return view->GetShownData();
    const AvCharData* reported = FindReported(agent);
    return reported ? *reported : s_unknown;
}

AvStat GetStat(AgentId agent, EAvCharStat which) {
    if (!FindReported(agent)) return {};
    AvStat stat = GetData(agent).GetStat(which);
    if (FindChar(agent) && GetData(agent).IsDead()) stat.current = 1;
    return stat;
}

}  // namespace

EAvType AvGetType(AgentId agent) { return Ask(Find(agent), &CAvAgent::GetType); }
Coord2f AvGetDirection(AgentId agent) { return Ask(Find(agent), &CAvAgent::GetDirection); }
Coord3f AvGetVelocity(AgentId agent) { return Ask(Find(agent), &CAvAgent::GetVelocity); }

bool AvFilterTest(AgentId agent, uint32_t filter) {
    const CAvAgent* view = Find(agent);
    return view && view->FilterTest(filter);
}

void AvSetOpacity(AgentId agent, uint8_t opacity) {
    if (CAvAgent* view = Find(agent)) view->SetOpacity(opacity);
}

void AvCharPlaySound(AgentId agent, FileId file, uint32_t soundType) {
    if (CAvChar* view = FindChar(agent)) view->On(Av::PlayVoice{file, soundType});
}

void AvCharSetNearNameTagHidden(AgentId agent, bool isHidden) {
    if (CAvChar* view = FindChar(agent)) view->SetFlag(AV_VIEW_NAMED_IF_NEAR, !isHidden);
}

AvStat AvCharGetHealth(AgentId agent) { return GetStat(agent, AV_CHAR_STAT_HEALTH); }
AvStat AvCharGetEnergy(AgentId agent) { return GetStat(agent, AV_CHAR_STAT_ENERGY); }
bool AvCharHasData(AgentId agent) { return FindChar(agent) || GetData(agent).level != AV_LEVEL_UNKNOWN; }
uint32_t AvCharGetFlags(AgentId agent) { return GetData(agent).status; }
bool AvCharIsDead(AgentId agent) { return GetData(agent).IsDead(); }
uint8_t AvCharGetLevel(AgentId agent) { return GetData(agent).level; }
uint8_t AvCharGetTeamColor(AgentId agent) { return Ask(FindReported(agent), &AvCharData::teamColor); }

AvProfessions AvCharGetProfessions(AgentId agent) {
    const CAvChar* view = FindChar(agent);
    return {view ? view->GetProfession() : GetData(agent).primary, GetData(agent).secondary};
}

uint32_t AvCharGetPlayerId(AgentId agent) { return Ask(FindChar(agent), &CAvChar::GetPlayerId); }
bool AvCharIsPlayer(AgentId agent) { return AvCharGetPlayerId(agent) != 0; }
uint8_t AvCharGetMarker(AgentId agent) { return Ask(FindChar(agent), &CAvChar::GetMarker); }
bool AvCharHasNpcMarker(AgentId agent) { return Ask(FindChar(agent), &CAvChar::HasNpcMarker); }
AvPreview AvCharBuildPreview(AgentId agent) { return Ask(FindChar(agent), &CAvChar::BuildPreview); }

bool AvCharIsHenchman(AgentId agent) {
    const CAvChar* view = FindChar(agent);
    return view && view->HasClassFlag(CHAR_CLASS_FLAG_HENCHMAN);
}

uint32_t AvCharGetAllegiance(AgentId agent) {
    const CAvChar* view = FindChar(agent);
    return view ? view->GetAllegiance() : CHAR_ALLEGIANCE_NONE;
}

uint32_t AvCharGetColor(AgentId agent, EAvColorVariant variant) {
    const CAvChar* view = FindChar(agent);
    return view ? view->GetColor(variant) : 0;
}

uint32_t AvGadgetGetKind(AgentId agent) {
    return AvGetScene() ? Ask(AvGetScene()->manager.FindGadget(agent), &CAvGadget::GetKind) : 0;
}

uint32_t AvItemGetItemId(AgentId agent) {
    return AvGetScene() ? Ask(AvGetScene()->manager.FindItem(agent), &CAvItem::GetItemId) : 0;
}
