#include "Vq/Chat/ChatFilter.h"

#include "Base/Os/DiskFile.h"
#include "Base/Os/Exe.h"
#include "Base/Os/Path.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Base/Rtl/Time.h"
#include "Vq/Const/ConstFilter.h"
#include "Vq/Net/Cli/NetGameClient.h"

static constexpr uint32_t LOCAL_CHECK_MS = 1000;

namespace {
struct Filter {
    ChatFilterLists local;
    std::optional<uint32_t> checkedMs;
    std::optional<uint64_t> localWriteTime;
    std::optional<ChatFilterLists> server;
};
}  // namespace
static Filter s_filter;

void ChatFilterLists::Add(const CProfile& profile) {
    const ProfileSection* section = profile.FindSection(u"ChatFilter");
    if (!section) return;
    for (const ProfileKey& key : section->keys) {
        const std::u16string action = key.value[0].ToString(u"Censor");
        const EWordMatch match = StrCmpI(key.value[1].ToString(), u"Word") ? WORD_ANYWHERE : WORD_WHOLE;
        if (!StrCmpI(action, u"Censor")) censored.Add(key.name, match);
        if (!StrCmpI(action, u"Suppress")) suppressed.Add(key.name, match);
    }
}

void ChatFilterLists::Apply(std::u16string& text) const {
    if (suppressed.IsFoundIn(text)) text.clear();
    censored.Censor(text);
}

static ChatFilterLists Load(const FilePath& path) {
    CProfile profile;
    if (!profile.AddFile(path)) LogPrintf(LOG_ERROR, "The chat filter can't read %s", path.GetDisplayName());
    ChatFilterLists lists;
    lists.Add(profile);
    return lists;
}

// Lists that were read are kept if their file is deleted.
static void FollowLocalFile() {
    const uint32_t nowMs = TimeGetMs();
    if (s_filter.checkedMs && nowMs - *s_filter.checkedMs < LOCAL_CHECK_MS) return;
    s_filter.checkedMs = nowMs;
    const std::string path = PathCombine(InGetUserDataPath(), "ChatFilter.ini");
    const Result<DiskFileInfo> info = DiskFileGetInfo(path);
    if (!info || info->writeTime <= s_filter.localWriteTime) return;
    s_filter.localWriteTime = info->writeTime;
    s_filter.local = Load(FilePath::FromDisk(path));
}

void ChatFilterApply(std::u16string& text, uint32_t level) {
    ConstFilterChatApply(text, level);
    FollowLocalFile();
    s_filter.local.Apply(text);
    if (!level) return;
    if (!s_filter.server)
        if (const std::optional<FileId> file = NetGameClientGetChatFilterFileId())
            s_filter.server = Load(*file);
    if (s_filter.server) s_filter.server->Apply(text);
}

void ChatFilterReset() { s_filter = {}; }
