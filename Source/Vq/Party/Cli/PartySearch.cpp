// The entries of the party search, and their requests to join each other.
#include "Net/Msg/MsgChannel.h"
#include "Vq/Party/Cli/PartyState.h"

static PartySearchEntry* Find(uint32_t id) {
    auto& entries = PartyGetGame().searchEntries;
    const auto found = entries.find(id);
    return found == entries.end() ? nullptr : &found->second;
}

static void OnEntry(const PartyMsgSearchEntry& message) {
    // More than anybody reads, or than windows can list.
    constexpr size_t entriesMax = 1000;
    const uint32_t id = message.entry.id;
    auto& entries = PartyGetGame().searchEntries;
    if (!id || (entries.size() >= entriesMax && !Find(id)))
        return PartyRefuse("The party search has no room for the entry %u", id);
    const auto [place, isNew] = entries.insert_or_assign(id, message.entry);
    if (isNew)
        FrameBroadcastMsg(UI_MSG_PARTY_SEARCH_ENTRY_ADDED, &place->second);
    else
        FrameBroadcastMsg(UI_MSG_PARTY_SEARCH_ENTRY_CHANGED, {&place->second, PARTY_SEARCH_CHANGED_ALL});
}

static void OnSize(const PartyMsgSearchSize& message) {
    PartySearchEntry* entry = Find(message.id);
    if (!entry) return;
    entry->memberCount = message.memberCount;
    entry->heroCount = message.heroCount;
    FrameBroadcastMsg(UI_MSG_PARTY_SEARCH_ENTRY_CHANGED, {entry, PARTY_SEARCH_CHANGED_SIZE});
}

static void OnCategory(const PartyMsgSearchCategory& message) {
    PartySearchEntry* entry = Find(message.id);
    if (!entry) return;
    uint32_t changes = 0;
    if (*std::exchange(entry->category, message.category) != *message.category)
        changes |= PARTY_SEARCH_CHANGED_CATEGORY;
    if (std::exchange(entry->flags, message.flags) != message.flags) changes |= PARTY_SEARCH_CHANGED_FLAGS;
    if (changes) FrameBroadcastMsg(UI_MSG_PARTY_SEARCH_ENTRY_CHANGED, {entry, changes});
}

static void OnRemove(const PartyMsgSearchRemove& message) {
    const uint32_t id = message.id;
    if (!Find(id)) return PartyRefuse("The party search has no entry %u", id);
    PartyState& state = PartyGetState();
    if (state.requestsOut.Test(id) || state.requestsIn.Test(id)) {
        state.requestsOut.Clear(id);
        state.requestsIn.Clear(id);
        FrameBroadcastMsg(UI_MSG_PARTY_SEARCH_REQUEST_CLEARED, id);
    }
    state.game.searchEntries.erase(id);
    FrameBroadcastMsg(UI_MSG_PARTY_SEARCH_ENTRY_REMOVED, id);
}

static void OnOwn(const PartyMsgSearchOwn& message) {
    PartyState& state = PartyGetState();
    state.ownSearchId = message.id;
    state.requestsOut.ClearAll();
    state.requestsIn.ClearAll();
    FrameBroadcastMsg(UI_MSG_PARTY_SEARCH_OWN_ENTRY, message.id);
}

static void SetRequest(uint32_t from, uint32_t to, bool isMade) {
    PartyState& state = PartyGetState();
    const bool isOutgoing = from == state.ownSearchId;
    if (!Find(from) || !Find(to) || (!isOutgoing && to != state.ownSearchId)) return;
    CBitArray& requests = isOutgoing ? state.requestsOut : state.requestsIn;
    const uint32_t other = isOutgoing ? to : from;
    if (isMade) {
        requests.Set(other);
        FrameBroadcastMsg(isOutgoing ? UI_MSG_PARTY_SEARCH_REQUEST_OUT : UI_MSG_PARTY_SEARCH_REQUEST_IN,
                          other);
    } else {
        requests.Clear(other);
        FrameBroadcastMsg(UI_MSG_PARTY_SEARCH_REQUEST_CLEARED, other);
    }
}

static void OnRequestAdd(const PartyMsgSearchRequestAdd& message) {
    SetRequest(message.from, message.to, true);
}
static void OnRequestRemove(const PartyMsgSearchRequestRemove& message) {
    SetRequest(message.from, message.to, false);
}

void PartySearchRegister() {
    MsgChannelRegister(
        MsgHandlers<OnEntry, OnSize, OnCategory, OnRemove, OnOwn, OnRequestAdd, OnRequestRemove>());
}

uint32_t PartyCliSearchGetOwnId() { return PartyGetState().ownSearchId; }
const PartySearchEntry* PartyCliSearchGet(uint32_t id) { return Find(id); }
bool PartyCliSearchTestOutgoing(uint32_t id) { return PartyGetState().requestsOut.Test(id); }
bool PartyCliSearchTestIncoming(uint32_t id) { return PartyGetState().requestsIn.Test(id); }

const PartySearchEntry* PartyCliSearchEnum(uint32_t& cursor) {
    const auto& entries = PartyGetGame().searchEntries;
    const auto next = entries.lower_bound(cursor);
    if (next == entries.end()) return nullptr;
    cursor = next->first + 1;
    return &next->second;
}

void PartyCliSearchPublish(EPartySearchCategory category, std::u16string_view description,
                           uint32_t requestTo) {
    if (PartyCliIsLeader())
        PartySend(PartyMsgSearchPublish{category, description, Find(requestTo) ? requestTo : 0});
}

void PartyCliSearchUnpublish() {
    if (PartyCliIsLeader()) PartySend(PartyMsgSearchUnpublish{});
}

void PartyCliSearchSetCategory(EPartySearchCategory category) {
    if (PartyCliSearchGetOwnId()) PartySend(PartyMsgSearchSetCategory{category});
}

void PartyCliSearchRequestSend(uint32_t id) {
    if (Find(id)) PartySend(PartyMsgSearchRequest{id});
}

void PartyCliSearchRequestDrop(uint32_t id) {
    if (Find(id)) PartySend(PartyMsgSearchDropRequest{id});
}
