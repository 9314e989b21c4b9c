#include "Vq/AgentView/Anim/AvCharAnim.h"

#include "Base/Rtl/Random.h"
#include "Base/Rtl/Time.h"

namespace {

constexpr uint32_t PURGE_INTERVAL_MS = 15'000, KEEP_MS = 60'000;
constexpr size_t CLOSE_STYLES = 3;

}  // namespace

CAvCharAnim::CAvCharAnim(const HModel& model) {
    TArray<uint32_t> ids;
    ModelListSequences(model, ids);
    for (uint32_t index = 0; index < ids.Count(); ++index) {
        if (m_runs.IsEmpty() || m_runs.Top().id != ids[index]) m_runs.Add({ids[index], index, 0});
        ++m_runs.Top().count;
    }
    for (const uint32_t id : AV_IDLE_SEQUENCES)
        if (const Run* run = FindRun(id)) m_idles.Add(run);
    ModelListAttachKeys(model, m_attachKeys);
    std::ranges::sort(m_attachKeys);
}

AvSequence CAvCharAnim::Lookup(EAvStyle style, ECharAnim animation) {
    ASSERT(animation < CHAR_ANIMATIONS);
    std::optional<const Run*>& answer = m_answers[animation][style];
    if (!answer) answer = Search(style, AvAnimGet(animation));
    return Pick(*answer);
}

AvSequence CAvCharAnim::Find(EAvStyle style, uint32_t sequenceClass) const {
    const Run* run = FindInStyles(sequenceClass, AvStyleGetPreferences(style).substr(0, CLOSE_STYLES));
    if (!run) run = FindRun(AvSequenceId(sequenceClass, AV_STYLE_UNARMED));
    return run ? AvSequence{run->id, run->first} : AvSequence{};
}

AvSequence CAvCharAnim::PickIdle() const {
    return Pick(m_idles.IsEmpty() ? nullptr : m_idles[RandomGetUnsigned() % m_idles.Count()]);
}

AvSequence CAvCharAnim::Pick(const Run* run) {
    if (!run) return {};
    return {run->id, run->first + (run->count > 1 ? RandomGetUnsigned() % run->count : 0)};
}

const CAvCharAnim::Run* CAvCharAnim::FindRun(uint32_t id) const {
    const auto found = std::ranges::lower_bound(m_runs, id, {}, &Run::id);
    return found != m_runs.end() && found->id == id ? &*found : nullptr;
}

const CAvCharAnim::Run* CAvCharAnim::FindInStyles(uint32_t sequenceClass, std::string_view letters) const {
    for (const char letter : letters)
        if (const Run* run = FindRun(AvSequenceId(sequenceClass, AvStyleFromLetter(letter)))) return run;
    return nullptr;
}

const CAvCharAnim::Run* CAvCharAnim::Search(EAvStyle style, const CharAnimRow& row) const {
    const std::string_view preferred = AvStyleGetPreferences(style);
    for (const EAvClass wanted : {row.sequenceClass, row.secondClass}) {
        for (uint32_t attempt = 0; attempt <= SEQ_FALLBACKS; ++attempt) {
            const EAvClass candidate = AvSeqFallback(wanted, attempt);
            if (candidate == AV_CLASS_NONE) continue;
            const bool isPicky = !attempt && row.flags & ANIM_FLAG_OWN_STYLE;
            const Run* run = FindInStyles(candidate, isPicky ? preferred.substr(0, 1) : preferred);
            if (!run && !isPicky) run = FindInStyles(candidate, AV_STYLE_LETTERS);
            if (run) return run;
        }
    }
    return nullptr;
}

std::shared_ptr<CAvCharAnim> CAvCharAnimCache::Acquire(const HModel& model) {
    // Not cached, since the model's file may arrive later.
    if (!ModelIsLoaded(model)) return std::make_shared<CAvCharAnim>(model);
    Entry& entry = m_sets[ModelGetFileName(model).ToLower()];
    if (!entry.set) entry.set = std::make_shared<CAvCharAnim>(model);
    entry.lastUsedMs = TimeGetMs();
    return entry.set;
}

void CAvCharAnimCache::Purge() {
    const uint32_t now = TimeGetMs();
    for (auto& [name, entry] : m_sets)
        if (entry.set.use_count() > 1) entry.lastUsedMs = now;
    if (now - m_lastPurgeMs < PURGE_INTERVAL_MS) return;
    m_lastPurgeMs = now;
    std::erase_if(m_sets, [&](const auto& pair) { return now - pair.second.lastUsedMs > KEEP_MS; });
}
