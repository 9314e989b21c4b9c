#include "Vq/Chat/ChatLog.h"

#include <deque>

#include "Base/Rtl/Time.h"
#include "Engine/Text/Text.h"
#include "Vq/Chat/ChatDump.h"
#include "Vq/Chat/ChatEdit.h"
#include "Vq/Chat/ChatWhispers.h"
#include "Vq/Pref/Pref.h"

// The friend table must handle the event first.
static constexpr int NAMES_PRIORITY = -1;

namespace {
struct Dump {
    std::deque<CodedString> linesLeft;
    std::u16string text;
    CTextDecoding decoding;
};

struct Log {
    std::deque<ChatLine> lines;
    CChatWhispers whispers;
    Dump dump;
    EventHandler onFriend = EventRegister(NET_EVENT_FRIEND, ChatEditRebuildNames, NAMES_PRIORITY);
    EventHandler onFriendStatus =
        EventRegister(NET_EVENT_FRIEND_STATUS, ChatEditRebuildNames, NAMES_PRIORITY);
};
}  // namespace
static std::unique_ptr<Log> s_log;

void ChatInit() {
    if (!s_log) s_log = std::make_unique<Log>();
    ChatEditClear();
}

void ChatReset() {
    s_log.reset();
    ChatEditClear();
}

void ChatLogAdd(CodedView text, ECommType type) {
    if (!s_log || !ChatLogIsLogged(type)) return;
    s_log->lines.push_back({type, TimeGetFileTime(), CodedString(text)});
    if (s_log->lines.size() > CHAT_LOG_SIZE) s_log->lines.pop_front();
}

const ChatLine* ChatLogGetNext(uint32_t& cursor) {
    return s_log && cursor < s_log->lines.size() ? &s_log->lines[cursor++] : nullptr;
}

EPrefFlag ChatLogGetChannelPrefId(ECommType type) {
    ASSERT(type < COMM_TYPES);
    switch (type) {
        case COMM_TYPE_ALLIANCE: return PREF_FLAG_CHAT_HIDE_0;
        case COMM_TYPE_ALLIES:
        case COMM_TYPE_PARTY: return PREF_FLAG_CHAT_HIDE_11;
        case COMM_TYPE_LOCAL: return PREF_FLAG_CHAT_HIDE_3;
        case COMM_TYPE_EMOTE: return PREF_FLAG_CHAT_HIDE_6;
        case COMM_TYPE_GUILD: return PREF_FLAG_CHAT_HIDE_9;
        case COMM_TYPE_TRADE: return PREF_FLAG_CHAT_HIDE_12;
        default: return PREF_FLAGS;
    }
}

bool ChatLogGetChannelPref(ECommType type) {
    const EPrefFlag pref = ChatLogGetChannelPrefId(type);
    return pref != PREF_FLAGS && PrefGetFlag(pref);
}

void ChatLogSetReady() {
    if (s_log) s_log->whispers.SetReady(true);
}

void ChatLogClearReady() {
    if (s_log) s_log->whispers.SetReady(false);
}

// The line without tags. After "<quote>" there is only a player's own text, which stays as it is.
static std::u16string GetPlainLine(std::u16string_view line) {
    constexpr std::u16string_view quote = u"<quote>";
    const size_t end = std::min(line.find(quote), line.size());
    std::u16string plain(line.substr(0, end));
    for (size_t open; (open = plain.find(u'<')) != plain.npos;)
        plain.erase(open, std::min(plain.find(u'>', open), plain.size()) - open + 1);
    if (end < line.size()) plain += line.substr(end + quote.size());
    std::ranges::replace(plain, TEXT_LESS_THAN, u'<');
    return plain;
}

// One line at a time, since a full log is too long for a single decode.
static void GoOnDumping(Dump& dump) {
    if (dump.linesLeft.empty()) return ChatDumpWrite(std::exchange(dump.text, {}));
    const CodedString line = std::move(dump.linesLeft.front());
    dump.linesLeft.pop_front();
    const auto onText = [&dump](std::u16string_view text) {
        dump.text.append(GetPlainLine(text)).append(u"\n\n");
        GoOnDumping(dump);
    };
    dump.decoding.Decode(line, onText, TEXT_FORM_MARKUP);
}

void ChatLogDump() {
    std::deque<CodedString> shown;
    for (uint32_t cursor = 0; const ChatLine* line = ChatLogGetNext(cursor);)
        if (!line->text.IsEmpty() && !ChatLogGetChannelPref(line->type)) shown.push_back(line->text);
    if (shown.empty()) return;
    s_log->dump.linesLeft = std::move(shown);
    s_log->dump.text.clear();
    GoOnDumping(s_log->dump);
}
