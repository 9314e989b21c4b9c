// Texts, effects and sounds from the server, and the configuration values that it sets.
#include "Base/Rtl/Str.h"
#include "Engine/Map/Map.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Mission/Cli/MsContext.h"

namespace {

constexpr size_t GATHERED_UNITS_MAX = 16 * 1024, CONFIG_ENTRIES_MAX = 1024;
constexpr uint32_t COLOR_SUCCESS = 0xff00ff00, COLOR_FAILURE = 0xffff0000;
constexpr FileId FIREWORKS_STAR = 158346, FIREWORKS_SPARK = 277110, FIREWORKS_SMOKE = 33265,
                 FIREWORKS_SOUND = 158358;

void OnTextPiece(const MissionMsgTextPiece& message) {
    std::u16string& gathered = MsGetGame().gatheredText;
    if (gathered.size() <= GATHERED_UNITS_MAX) gathered += message.words.View();
}

std::optional<CodedString> TakeText() {
    const std::u16string words = std::exchange(MsGetGame().gatheredText, {});
    if (words.empty()) return CodedString();
    if (const auto coded = TextValidateCoded(words); coded && words.size() <= GATHERED_UNITS_MAX)
        return CodedString(TextFlatten(*coded));
    MsRefuse("The pieces of a text make no coded string");
    return std::nullopt;
}

void OnTextAsLabel(const MissionMsgTextAsLabel& message) {
    if (const auto text = TakeText())
        FrameBroadcastMsg(UI_MSG_LABEL_SHOW,
                          {.text = *text, .color = message.isSuccess ? COLOR_SUCCESS : COLOR_FAILURE});
}

void OnTextAsNotice(const MissionMsgTextAsNotice&) {
    if (const auto text = TakeText()) FrameBroadcastMsg(UI_MSG_MISSION_TEXT, *text);
}

void OnMessageBox(const MissionMsgMessageBox& message) {
    FrameBroadcastMsg(UI_MSG_MISSION_MESSAGE, GameMsgGetCoded(message.text));
}

void OnCredits(const MissionMsgCredits& message) {
    FrameBroadcastMsg(UI_MSG_MISSION_CREDITS, message.chapter);
}

void OnSignal(const MissionMsgSignal& message) {
    FrameBroadcastMsg(UI_MSG_MISSION_SIGNAL, message.state == MissionMsgSignal::RAISED);
}

void OnFadeEnvironment(const MissionMsgFadeEnvironment& message) {
    if (MapIsCreated()) MapFadeEnvironment(message.fromTag, message.toTag);
}

void OnFireworks(const MissionMsgFireworks& message) {
    if (!MapIsCreated() || message.mode > MissionMsgFireworks::STOP) return;
    if (message.mode == MissionMsgFireworks::STOP) return MapFireworksStop();
    MapFireworksStart({.textures = {FIREWORKS_STAR, FIREWORKS_SPARK, FIREWORKS_SMOKE, FIREWORKS_SPARK},
                       .skyTexture = FIREWORKS_SPARK,
                       .sound = FIREWORKS_SOUND,
                       .palette = message.mode});
}

void OnMusic(const MissionMsgMusic& message) { AvMusicPlay(message.context); }

void OnServerStats(const MissionMsgServerStats& message) {
    NetGameClientSetServerStats({message.cpuShare, message.tickRate});
}

template <class Value>
void SetConfig(MsConfig::TTable<Value>& table, std::u16string_view name, std::type_identity_t<Value> value) {
    std::string key = StrToUtf8(name);
    if (table.size() == CONFIG_ENTRIES_MAX && !table.contains(key)) return MsRefuse("Too many settings");
    table[std::move(key)] = std::move(value);
}

void OnConfigValue(const MissionMsgConfigValue& message) {
    SetConfig(MsGetContext().config.values, message.name, message.value);
}

void OnConfigInteger(const MissionMsgConfigInteger& message) {
    SetConfig(MsGetContext().config.integers, message.name, message.value);
}

void OnConfigText(const MissionMsgConfigText& message) {
    SetConfig(MsGetContext().config.texts, message.name, std::u16string(message.text));
}

template <class Message>
void Ignore(const Message&) {}

}  // namespace

void MsNoticesListen() {
    MsgChannelRegister(
        MsgHandlers<OnTextPiece, OnTextAsLabel, OnTextAsNotice, OnMessageBox, OnCredits, OnSignal,
                    OnFadeEnvironment, OnFireworks, OnMusic, OnServerStats, OnConfigValue, OnConfigInteger,
                    OnConfigText, Ignore<MissionMsgWakeListeners>, Ignore<MissionMsgReserved>>());
}

uint32_t MissionCliGetConfigValue(std::string_view name, uint32_t defaultValue) {
    const auto& values = MsGetContext().config.values;
    const auto found = values.find(name);
    return found != values.end() ? found->second : defaultValue;
}

bool MissionCliGetConfigFlag(std::string_view name, bool defaultFlag) {
    return MissionCliGetConfigValue(name, defaultFlag);
}
