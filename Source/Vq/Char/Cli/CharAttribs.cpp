#include "Vq/Char/Cli/CharAttribs.h"

#include "Vq/Char/CharData.h"

bool CharProfessions::Allows(ECharAttrib attribute) const {
    const ECharProfession owner = ConstAttribGetProfession(attribute);
    return owner != CHAR_PROFESSION_ANY &&
           (owner == primary || (owner == secondary && !ConstAttribIsPrimary(attribute)));
}

// A change that would lead below 0 is shortened permanently, so that undoing it restores the old rank.
void CCharAttribs::State::ApplyRank(Change& change) {
    Rank& rank = ranks[change.attribute];
    change.delta = std::max(change.delta, -rank.base);
    rank = {rank.base + change.delta, rank.value + change.delta};
}

void CCharAttribs::State::ApplyPoints(Change& change) {
    change.pointsDelta = std::max(change.pointsDelta, -pointsAvail);
    pointsAvail += change.pointsDelta;
}

void CCharAttribs::State::TakeBackFirst() {
    const Change change = pending[0];
    pending.RemoveAt(0);
    freeSequences.Add(change.sequence);
    Rank& rank = ranks[change.attribute];
    rank = {std::max(rank.base - change.delta, 0), std::max(rank.value - change.delta, 0)};
    pointsAvail = std::max(pointsAvail - change.pointsDelta, 0);
}

void CCharAttribs::Listen(CMsgChannel& channel) {
    using Self = CCharAttribs;
    channel.Register(
        MsgHandlers<&Self::OnProfessions, &Self::OnSecondaryChoices, &Self::OnCreate, &Self::OnConfirm,
                    &Self::OnPointsAvail, &Self::OnPointsTotal, &Self::OnList, &Self::OnSet>(),
        *this);
}

void CCharAttribs::Forget(AgentId agent) {
    m_states.Remove(agent);
    m_professions.Remove(agent);
}

void CCharAttribs::Reset() {
    m_states.Clear();
    m_professions.Clear();
}

CharProfessions CCharAttribs::GetProfessions(AgentId agent) const {
    const CharProfessions* professions = m_professions.Find(agent);
    return professions ? *professions : CharProfessions{agent};
}

CharAttrib CCharAttribs::Get(AgentId agent, ECharAttrib attribute) const {
    ASSERT(attribute < CHAR_ATTRIBS);
    const State* state = m_states.Find(agent);
    if (!state) return {attribute};
    const auto [base, value] = state->ranks[attribute];
    const auto rank = static_cast<uint32_t>(base);
    return {attribute, base, value, CharDataAttribGetRankCost(rank),
            GetProfessions(agent).Allows(attribute) ? CharDataAttribGetNextRankCost(rank) : std::nullopt};
}

TArray<CharAttrib> CCharAttribs::GetListed(AgentId agent) const {
    TArray<CharAttrib> listed;
    const State* state = m_states.Find(agent);
    for (uint8_t attribute = 0; state && attribute < CHAR_ATTRIBS; ++attribute)
        if (state->listed[attribute]) listed.Add(Get(agent, ECharAttrib(attribute)));
    return listed;
}

uint32_t CCharAttribs::GetPointsAvail(AgentId agent) const {
    const State* state = m_states.Find(agent);
    return state ? static_cast<uint32_t>(state->pointsAvail) : 0;
}

uint32_t CCharAttribs::GetPointsTotal(AgentId agent) const {
    const State* state = m_states.Find(agent);
    return state ? state->pointsTotal : 0;
}

void CCharAttribs::Increase(AgentId agent, ECharAttrib attribute) {
    const std::optional<uint32_t> cost = Get(agent, attribute).costIncrease;
    if (!cost || *cost > GetPointsAvail(agent)) return;
    const uint32_t sequence = Begin(*m_states.Find(agent), attribute, 1, -static_cast<int32_t>(*cost));
    MsgConnSend(m_host.GetConn(), CharMsgAttribIncrease{agent, sequence, attribute});
    TellPoints(agent);
    TellRank(agent, attribute);
}

void CCharAttribs::Decrease(AgentId agent, ECharAttrib attribute) {
    const CharAttrib before = Get(agent, attribute);
    if (!before.baseValue) return;
    const uint32_t sequence = Begin(*m_states.Find(agent), attribute, -1, static_cast<int32_t>(before.cost));
    MsgConnSend(m_host.GetConn(), CharMsgAttribDecrease{agent, sequence, attribute});
    TellPoints(agent);
    TellRank(agent, attribute);
}

uint32_t CCharAttribs::Begin(State& state, ECharAttrib attribute, int32_t delta, int32_t pointsDelta) {
    const uint32_t sequence =
        state.freeSequences.IsEmpty() ? state.nextSequence++ : state.freeSequences.Pop();
    Change& change = state.pending.Emplace(Change{sequence, attribute, delta, pointsDelta});
    state.ApplyRank(change);
    state.ApplyPoints(change);
    return sequence;
}

void CCharAttribs::Load(AgentId agent, std::span<const std::pair<ECharAttrib, uint32_t>> ranks) {
    CharMsgAttribLoad load = {agent, {}, {}};
    for (const auto& [attribute, rank] : ranks.first(std::min(ranks.size(), load.ranks.CAPACITY))) {
        load.attributes.Add(attribute);
        load.ranks.Add(rank);
    }
    MsgConnSend(m_host.GetConn(), load);
}

void CCharAttribs::OnProfessions(const CharMsgProfessions& message) {
    CharProfessions* professions = m_professions.FindOrAdd(message.agent);
    if (!professions) return CharRefuse("Too many agents have professions");
    *professions = {message.agent, message.primary, message.secondary, professions->secondaryBits,
                    message.flag};
    FrameBroadcastMsg(UI_MSG_PROFESSIONS_CHANGED, {message.agent, message.primary, message.secondary});
    if (State* state = m_states.Find(message.agent)) Relist(*state);
}

void CCharAttribs::OnSecondaryChoices(const CharMsgSecondaryChoices& message) {
    const auto [agent, bits] = message;
    CharProfessions* professions = m_professions.Find(agent);
    if (!professions)
        return CharRefuse(
            "OnProfessionSecondaryBits (agent %d, secondaryBits %d): Agent not found in sort array", agent,
            bits);
    professions->secondaryBits = bits;
    FrameBroadcastMsg(UI_MSG_CHAR_PROFESSION_MASK, {agent, bits});
}

CCharAttribs::State* CCharAttribs::FindForServer(AgentId agent) {
    State* state = m_states.Find(agent);
    if (!state) CharRefuse("Agent %u has no attributes", agent);
    return state;
}

void CCharAttribs::OnCreate(const CharMsgAttribCreate& message) {
    if (!m_states.Add(
            {.agent = message.agent, .pointsAvail = message.pointsAvail, .pointsTotal = message.pointsTotal}))
        CharRefuse("Agent %u can't be given attributes", message.agent);
}

void CCharAttribs::OnConfirm(const CharMsgAttribConfirm& message) {
    State* state = m_states.Find(message.agent);
    // A complete list may have come before the confirmation.
    if (!state || state->pending.IsEmpty()) return;
    if (state->pending[0].sequence != message.sequence)
        return CharRefuse("Attribute change %u is confirmed out of turn", message.sequence);
    state->TakeBackFirst();
    TellPoints(message.agent);
}

void CCharAttribs::OnPointsAvail(const CharMsgAttribPointsAvail& message) {
    State* state = FindForServer(message.agent);
    if (!state) return;
    state->pointsAvail = message.points;
    for (Change& change : state->pending) state->ApplyPoints(change);
    TellPoints(message.agent);
}

void CCharAttribs::OnPointsTotal(const CharMsgAttribPointsTotal& message) {
    State* state = FindForServer(message.agent);
    if (!state) return;
    state->pointsTotal = message.points;
    FrameBroadcastMsg(UI_MSG_CHAR_ATTRIB_TOTAL, {message.agent, message.points});
}

void CCharAttribs::OnList(const CharMsgAttribList& message) {
    State* state = FindForServer(message.agent);
    if (!state) return;
    const bool hadPending = !state->pending.IsEmpty();
    while (!state->pending.IsEmpty()) state->TakeBackFirst();
    state->ranks = {};
    const auto listedBefore = std::exchange(state->listed, {});
    const size_t count = message.GetCount();
    for (size_t i = 0; i < count; ++i) {
        const auto attribute = static_cast<size_t>(message.values[i]);
        state->ranks[attribute] = {message.values[count + i], message.values[2 * count + i]};
        state->listed.set(attribute);
    }
    if (hadPending) TellPoints(message.agent);
    for (size_t i = 0; i < count; ++i) TellRank(message.agent, static_cast<ECharAttrib>(message.values[i]));
    // Attributes of a profession that the character no longer has.
    for (uint8_t i = 0; i < CHAR_ATTRIBS; ++i)
        if (const auto attribute = ECharAttrib(i);
            listedBefore[i] && !state->listed[i] && !GetProfessions(message.agent).Allows(attribute))
            FrameBroadcastMsg(UI_MSG_ATTRIB_REMOVED, {message.agent, attribute});
    Relist(*state);
}

void CCharAttribs::OnSet(const CharMsgAttribSet& message) {
    State* state = FindForServer(message.agent);
    if (!state) return;
    state->listed.set(message.attribute);
    state->ranks[message.attribute] = {message.baseValue, message.value};
    for (Change& change : state->pending)
        if (change.attribute == message.attribute) state->ApplyRank(change);
    TellRank(message.agent, message.attribute);
    Relist(*state);
}

void CCharAttribs::Relist(State& state) {
    const CharProfessions professions = GetProfessions(state.agent);
    for (uint8_t i = CHAR_ATTRIBS; i--;) {
        const auto attribute = ECharAttrib(i);
        if (!state.listed[i] || professions.Allows(attribute) || state.ranks[i].base || state.ranks[i].value)
            continue;
        state.listed.reset(i);
        FrameBroadcastMsg(UI_MSG_ATTRIB_REMOVED, {state.agent, attribute});
    }
    for (const ECharProfession profession : {professions.primary, professions.secondary})
        for (const ECharAttrib attribute : ConstAttribGetOfProfession(profession)) {
            if (state.listed[attribute] || !professions.Allows(attribute)) continue;
            state.listed.set(attribute);
            TellRank(state.agent, attribute);
        }
}

void CCharAttribs::TellRank(AgentId agent, ECharAttrib attribute) const {
    const CharAttrib entry = Get(agent, attribute);
    FrameBroadcastMsg(UI_MSG_ATTRIB_CHANGED, {agent, &entry});
}

void CCharAttribs::TellPoints(AgentId agent) const {
    FrameBroadcastMsg(UI_MSG_ATTRIB_POINTS, {agent, GetPointsAvail(agent)});
}
