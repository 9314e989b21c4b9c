#include "Vq/Ui/Game/Friends/GmPerson.h"

#include "Base/Rtl/Str.h"
#include "Engine/Event/Event.h"
#include "Engine/Text/Text.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Ui/Game/Friends/Assets.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Msg/UiMsgFriend.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"

namespace {

class CNotices;
CNotices* s_notices = nullptr;

class CNotices {
    struct Notice {
        uint32_t id;
        bool isOnline;
        std::u16string character, friendName, memberName;
        EventTimer due;
    };

public:
    CNotices() {
        ASSERT(!s_notices);
        s_notices = this;
    }
    ~CNotices() { s_notices = nullptr; }

    void Queue(const GmPersonNotice& news) {
        constexpr float WAIT_SECONDS = 2;
        // Without a character the notice names the person as his list does.
        const std::u16string character(news.character.empty() ? news.name : news.character);
        if (character.empty()) return;
        auto known = std::ranges::find_if(m_notices, [&](const Notice& notice) {
            return notice.isOnline == news.isOnline && !StrCmpI(notice.character, character);
        });
        if (known == m_notices.end()) {
            const uint32_t id = m_nextId++;
            m_notices.Add({id, news.isOnline, character, {}, {}, EventTimerAdd(WAIT_SECONDS, [this, id] {
                               Dispatch(id);
                           })});
            known = m_notices.end() - 1;
        }
        (news.isGuildMember ? known->memberName : known->friendName) = news.name;
    }

private:
    void Dispatch(uint32_t id) {
        const auto due = std::ranges::find(m_notices, id, &Notice::id);
        CommCliPostCodedText(COMM_TYPE_NOTICE, due->isOnline
                                                   ? TextEncodeId(TEXT_PERSON_CAME, DescribePerson(*due))
                                                   : TextEncodeId(TEXT_PERSON_LEFT, DescribePerson(*due)));
        m_notices.RemoveAt(static_cast<size_t>(due - m_notices.begin()));
    }

    // Names the person by his character and, where they differ, his names in both lists.
    static CodedView DescribePerson(const Notice& notice) {
        const auto differs = [](const std::u16string& name, const std::u16string& from) {
            return !name.empty() && StrCmpI(name, from);
        };
        const bool hasFriendName = differs(notice.friendName, notice.character);
        if (differs(notice.memberName, hasFriendName ? notice.friendName : notice.character))
            return hasFriendName ? TextEncodeId(TEXT_PERSON_WITH_BOTH, notice.character, notice.friendName,
                                                notice.memberName)
                                 : TextEncodeId(TEXT_PERSON_OF_GUILD, notice.character, notice.memberName);
        return hasFriendName ? TextEncodeId(TEXT_PERSON_OF_FRIENDS, notice.character, notice.friendName)
                             : TextEncodeId(TEXT_PERSON, notice.character);
    }

    TArray<Notice> m_notices;
    uint32_t m_nextId = 0;
};

void OnFriendUpdate(const UiFriendUpdate& update) {
    const Friend& person = *update.entry;
    if (person.category != FRIEND_CATEGORY_FRIEND || update.oldStatus == FRIEND_STATUS_UNKNOWN) return;
    const bool isOnline = person.status != FRIEND_STATUS_OFFLINE;
    if (isOnline == (update.oldStatus == FRIEND_STATUS_OFFLINE))
        GmPersonQueue({false, isOnline, person.name, person.character});
}

void OnMemberUpdate(const UiGuildMemberUpdate& update) {
    const GuildMember& member = *update.member;
    const bool isOnline = member.status;
    if (isOnline == !update.oldStatus && std::u16string_view(member.character) != GuildCliGetCharacterName())
        GmPersonQueue({true, isOnline, member.name, member.character});
}

}  // namespace

std::shared_ptr<void> GmPersonCreate() { return std::make_shared<CNotices>(); }

void GmPersonJoin(IGmView& view) {
    view.On(UI_MSG_FRIEND_UPDATE, OnFriendUpdate);
    view.On(UI_MSG_GUILD_MEMBER_UPDATE, OnMemberUpdate);
}

void GmPersonQueue(const GmPersonNotice& notice) {
    if (s_notices) s_notices->Queue(notice);
}
