#include "Vq/Ui/Dialog/UiErrorText.h"

#include "Base/Rtl/Str.h"
#include "Engine/Text/Text.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Dialog/UiErrorTables.h"

namespace {

TextId Find(std::span<const UiErrorRow> rows, uint32_t code, TextId otherwise) {
    const auto row = std::ranges::find(rows, code, &UiErrorRow::code);
    return row == rows.end() ? otherwise : row->text;
}

template <class Record>
bool IsOf(const UiFailure& failure, TEventMessage<Record> operation) {
    return failure.operation == operation.id;
}

std::u16string Format(const NetAddress& address) { return StrFromUtf8(NetAddressFormat(address)); }

std::u16string GetName(const UiFailure& failure) {
    const bool isHidden = IsOf(failure, NET_EVENT_LOGIN) && PrefGetFlag(PREF_FLAG_HIDE_ACCOUNT_NAME);
    return isHidden ? u"********" : failure.name;
}

CodedView GetGenericText(uint32_t code) {
    if (std::ranges::count(UI_ERROR_INTERNAL_CODES, code)) return TextEncodeId(TEXT_ERROR_INTERNAL);
    if (code == UI_ERROR_CODE_LOCKED)
        return TextEncodeId(TEXT_ERROR_ACCOUNT_LOCKED, TextEncodeId(TEXT_ERROR_ACCOUNT_PAGE));
    if (code == UI_ERROR_CODE_ATTENTION)
        return TextEncodeId(TEXT_ERROR_ACCOUNT_ATTENTION, TextEncodeId(TEXT_URL_ACCOUNT));
    return TextEncodeId(Find(UI_ERRORS_OF_ANY_OPERATION, code, TEXT_ERROR_UNKNOWN));
}

CodedView GetTerritoryText(int32_t territory, const NetAddress& server) {
    const TextId nameId = UiGetKindText(territory);
    const CodedView name = TextEncodeId(nameId == TEXT_ID_NONE ? TEXT_ID_UNKNOWN : nameId);
    const CodedView support = TextEncodeId(TEXT_ERROR_SUPPORT);
    if (server.IsEmpty()) return TextEncodeId(TEXT_ERROR_TERRITORY, name, support);
    return TextEncodeId(TEXT_ERROR_TERRITORY_SERVER, name, Format(server), support);
}

CodedView GetSuspensionText(uint32_t minutes, uint32_t reason) {
    constexpr uint32_t hoursOfYear = 365 * 24;
    if (!minutes) return TextEncodeId(TEXT_ERROR_SUSPENDED);
    const uint32_t hours = (minutes - 1) / 60 + 1;
    if (hours >= hoursOfYear)
        return TextEncodeId(Find(UI_SUSPENSIONS_FOR_GOOD, reason, UI_SUSPENSION_FOR_GOOD));
    return TextEncodeId(Find(UI_SUSPENSIONS_FOR_A_TIME, reason, UI_SUSPENSION_FOR_A_TIME), hours,
                        TextEncodeId(TEXT_ERROR_SUSPENSION_SUPPORT));
}

bool HasSubCode(const UiFailure& failure) {
    return (IsOf(failure, NET_EVENT_SHOP_INIT) || IsOf(failure, NET_EVENT_SHOP_CHECKOUT)) &&
           std::ranges::count(UI_ERROR_CODES_WITH_SUB_CODE, failure.code);
}

bool IsWrongTerritory(const UiFailure& failure) {
    return failure.code == NET_ERR_WRONG_TERRITORY &&
           (IsOf(failure, NET_EVENT_LOGIN) || IsOf(failure, NET_EVENT_CHARACTER_PLAY));
}

CodedView GetText(const UiFailure& failure) {
    const bool isLogin = IsOf(failure, NET_EVENT_LOGIN);
    if (IsWrongTerritory(failure))
        return GetTerritoryText(isLogin ? failure.territory : NetGameClientGetTerritory(), failure.server);
    if (isLogin && failure.code == NET_ERR_ACCOUNT_SUSPENDED)
        return GetSuspensionText(failure.suspensionMinutes, failure.suspensionReason);
    if (isLogin && failure.code == UI_ERROR_CODE_BLOCKED)
        return TextEncodeId(TEXT_ERROR_ACCOUNT_BLOCKED, TextEncodeId(TEXT_ERROR_ACCOUNT_SUPPORT));
    if (IsOf(failure, NET_EVENT_GAME_SERVER) && failure.code == NET_ERR_GAME_FULL && failure.detail)
        return TextEncodeId(TEXT_ERROR_GAME_FULL_FOR_PARTY);

    for (const auto& [operation, code, text] : UI_ERRORS_BY_OPERATION)
        if (operation == failure.operation && code == failure.code)
            return TextEncodeId(text, GetName(failure));
    if (HasSubCode(failure))
        for (const auto& [first, last, text] : UI_ERRORS_OF_STORE)
            if (failure.detail >= first && failure.detail <= last)
                return TextEncodeId(text + (failure.detail - first));
    return GetGenericText(failure.code);
}

CodedView AddDiagnostic(CodedView text, const NetLoginResult::Diagnostic& diagnostic) {
    const auto [code, server, module, line] = diagnostic;
    if (!code) return text;
    return TextConcatId(text, TEXT_ID_LITERAL,
                        StrFromUtf8(StrPrintf("\n\n[%d:%u:%u:%d]", code, server, module, line)));
}

// When a connection is lost, the one to the game server may be meant, so its address is named too.
CodedView AddServers(CodedView text, const UiFailure& failure) {
    TArray<NetAddress> servers;
    if (!failure.server.IsEmpty() && !IsWrongTerritory(failure)) servers.Add(failure.server);
    if (failure.code == NET_ERR_CONNECTION_LOST)
        if (const NetAddress game = MissionCliGetReconnectInfo(); !game.IsEmpty() && game != failure.server)
            servers.Add(game);
    if (servers.IsEmpty()) return text;
    if (servers.Count() == 1) return TextEncodeId(TEXT_ERROR_WITH_SERVER, text, Format(servers[0]));
    return TextEncodeId(TEXT_ERROR_WITH_SERVERS, text, Format(servers[0]), Format(servers[1]));
}

}  // namespace

UiError UiErrorGetText(const UiFailure& failure) {
    constexpr uint32_t subCodes = 10'000;
    return {CodedString(AddServers(AddDiagnostic(GetText(failure), failure.diagnostic), failure)),
            HasSubCode(failure) ? failure.code * subCodes + failure.detail : failure.code};
}
