#include "Vq/Chat/ChatDump.h"

#include <bitset>

#include "Base/Os/DiskFile.h"
#include "Base/Os/Exe.h"
#include "Base/Os/Path.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Engine/Text/Text.h"
#include "Vq/Chat/Assets.h"
#include "Vq/Comm/CommCli.h"

static constexpr uint32_t NUMBERS = 1000;

// The number after the highest. If there is none, the lowest free one.
static std::optional<uint32_t> ChooseNumber(const std::string& folder) {
    std::bitset<NUMBERS> isUsed;
    uint32_t highest = 0;
    for (const PathEntry& file : PathFindFiles(PathCombine(folder, "vq???.txt"), PATH_FIND_FILES)) {
        std::string_view digits = PathGetFileName(file.path).substr(2, 3);
        const uint32_t number = StrToUnsigned(digits).value_or(0);
        isUsed.set(number);
        highest = std::max(highest, number);
    }
    if (highest + 1 < NUMBERS) return highest + 1;
    for (uint32_t number = 1; number < NUMBERS; ++number)
        if (!isUsed[number]) return number;
    return std::nullopt;
}

// Writes UTF-16 without a byte order mark, with CR LF line ends and a terminating zero.
static Result<void> Write(const std::string& path, std::u16string_view text) {
    std::u16string units;
    for (const char16_t unit : text) {
        if (unit == u'\n') units += u'\r';
        units += unit;
    }
    units += u'\0';
    return DiskFileReplace(path, std::as_bytes(std::span(units)));
}

void ChatDumpWrite(std::u16string_view text) {
    const std::string folder = PathCombine(InGetUserDataPath(), "ChatDumps");
    const auto fail = [](const Result<void>& result) {
        LogPrintf(LOG_PLAYER, "The chat can't be saved: %s", result.Error());
    };
    if (const auto made = PathCreateDirectory(folder); !made) return fail(made);
    const std::optional<uint32_t> number = ChooseNumber(folder);
    if (!number)
        return CommCliPostCodedText(COMM_TYPE_NOTICE,
                                    TextEncodeId(TEXT_CHAT_DUMPS_FULL, StrFromUtf8(folder)));
    const std::string path = PathCombine(folder, StrPrintf("vq%03u.txt", *number));
    if (const auto written = Write(path, text); !written) return fail(written);
    CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(TEXT_CHAT_DUMP_WRITTEN, StrFromUtf8(path)));
}
