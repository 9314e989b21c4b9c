#include "Vq/Chat/ChatEdit.h"

#include <deque>

#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"

static constexpr size_t HISTORY_LINES = 50, WHISPER_PARTNERS = 8;

namespace {
struct Input {
    ChatFragment message, whisperName;
    std::deque<std::u16string> history;
    // Positions in `history`: the recalled line, and where the next recall begins.
    std::optional<size_t> recalled;
    size_t current = 0;
    TArray<NetCharacterName> partners;  // the last partner first
};
}  // namespace
static Input s_input;
static bool s_gathersNames;
static TArray<CodedString> s_names;

void ChatEditSetMessage(ChatFragment fragment) { s_input.message = std::move(fragment); }
void ChatEditSetWhisperName(ChatFragment fragment) { s_input.whisperName = std::move(fragment); }
const ChatFragment& ChatEditGetMessage() { return s_input.message; }
const ChatFragment& ChatEditGetWhisperName() { return s_input.whisperName; }

void ChatEditHistoryAdd(std::u16string_view line) {
    ASSERT(!line.empty());
    std::deque<std::u16string>& history = s_input.history;
    std::optional<size_t>& recalled = s_input.recalled;
    if (recalled > 0u && history[*recalled - 1] == line) {
        s_input.current = *recalled;
        return;
    }
    history.emplace_back(line);
    if (history.size() > HISTORY_LINES) {
        history.pop_front();
        if (recalled > 0u) --*recalled;
    }
    s_input.current = history.size();
}

std::optional<std::u16string_view> ChatEditHistoryOlder() {
    if (s_input.history.empty()) return std::nullopt;
    s_input.recalled = s_input.recalled ? std::max<size_t>(*s_input.recalled, 2) - 1 : s_input.current;
    return s_input.history[*s_input.recalled - 1];
}

std::optional<std::u16string_view> ChatEditHistoryNewer() {
    if (!s_input.recalled) s_input.recalled = s_input.current;
    if (*s_input.recalled == s_input.history.size()) return std::nullopt;
    return s_input.history[(*s_input.recalled)++];
}

void ChatEditHistoryReset() { s_input.recalled.reset(); }

void ChatEditEnableNames() {
    s_gathersNames = true;
    ChatEditRebuildNames();
}

void ChatEditDisableNames() { s_gathersNames = false; }

void ChatEditAddWhisperName(std::u16string_view name) {
    if (!s_gathersNames) return;
    const NetCharacterName partner = name;
    TArray<NetCharacterName>& partners = s_input.partners;
    partners.RemoveIf([&](const NetCharacterName& each) { return each == partner; });
    if (partners.Count() == WHISPER_PARTNERS) partners.Pop();
    partners.Insert(0, partner);
    ChatEditRebuildNames();
}

std::u16string_view ChatEditGetWhisperPartner() {
    return s_input.partners.IsEmpty() ? std::u16string_view() : s_input.partners[0].View();
}

std::span<const CodedString> ChatEditGetNameSet() { return s_names; }

void ChatEditRebuildNames() {
    if (!s_gathersNames) return;
    TArray<CodedString> names;
    const auto add = [&](std::u16string_view name) {
        if (!name.empty() && name != GuildCliGetCharacterName())
            names.Emplace(TextEncodeId(TEXT_ID_LITERAL, name));
    };
    for (const NetCharacterName& partner : s_input.partners) add(partner);
    for (const PartyPlayer& player : PartyCliGetPlayers(PARTY_OWN))
        if ((player.flags & PARTY_PLAYER_PRESENT) && player.id != MissionCliGetPlayerId())
            add(ChatCopyName(CharCliPlayerGetCharName(player.id)));
    for (uint32_t cursor = 0; const Friend* entry = FriendGetNext(cursor);)
        if (entry->status != FRIEND_STATUS_OFFLINE) add(entry->character);
    for (uint32_t cursor = 0; const GuildMember* member = GuildCliMemberNext(cursor);)
        if (member->status) add(member->character);

    if (names == s_names) return;
    s_names = std::move(names);
    FrameBroadcastMsg(UI_MSG_CHAT_NAME_SET, ChatEditGetNameSet());
}

void ChatEditClear() {
    s_input = {};
    ChatEditRebuildNames();
}

std::u16string_view ChatCopyName(std::u16string_view shown) {
    constexpr std::u16string_view BLANKS = u" \t\n\v\f\r", BRACKETS = u"([‹«";
    size_t end = 0;
    for (;;) {
        const size_t word = shown.find_first_not_of(BLANKS, end);
        if (word == shown.npos || BRACKETS.find(shown[word]) != BRACKETS.npos) return shown.substr(0, end);
        end = std::min(shown.find_first_of(BLANKS, word), shown.size());
    }
}
