// A text goes into both code dialogs, and every button that is enabled then is pressed: it is loaded, linked
// and saved.
#include "Fuzz/Fuzz.h"

#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Fuzz/Vq/Ui/Game/OneClient.h"
#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Entry/Creation.h"
#include "Vq/Ui/Game/Templates/TemplatesDialogs.h"
#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

constexpr uint32_t PROFESSION = CHAR_PROFESSION_MASON;

// One who may load both types.
Character MakeCharacter(CClientStage& client) {
    PlayerProfile profile = CreationDrawProfile(PROFESSION - 1);
    profile.MakeForMatches();
    return *CreationMakeCharacter(*client.sandbox->accounts, client.AddAccount(u"ada@example.com").id,
                                  u"Ada Quill", profile);
}

void Fill(FrameId dialog, std::u16string_view text) {
    for (const FrameId child : CtlGetChildren(dialog)) {
        if (!FrameHasClass(child, CtlEditProc)) continue;
        CtlEditSetText(child, text);
        FrameNotify(child, CTL_EDIT_NOTIFY_CHANGED);
    }
}

void PressButtons(FrameId dialog, bool isReversed) {
    TArray<FrameId> children = CtlGetChildren(dialog);
    if (isReversed) std::ranges::reverse(children);
    for (const FrameId child : children)
        if (FrameIsValid(child) && FrameHasClass(child, CtlBtnProc) && FrameIsEnabled(child) &&
            FrameIsShown(child))
            CtlBtnClick(child);
}

}  // namespace

std::vector<ByteArray> FuzzSeeds() {
    const AccountTemplateData builds[] = {
        AccountTemplateDataSkill{
            PROFESSION, PROFESSION + 1, {}, BuildMakeUsual(ECharProfession(PROFESSION), 1).bar},
        AccountTemplateDataSkill{PROFESSION, 0, {{ConstAttribGetOfProfession(PROFESSION)[0], 12}}},
        AccountTemplateDataEquip{{{ITEM_EQUIP_PRIMARY_HAND, 1, 2, {1, 2}}, {ITEM_EQUIP_CHEST, 0, 3, {200}}}},
    };
    std::vector<ByteArray> seeds;
    for (const AccountTemplateData& build : builds) {
        const std::string code = StrToUtf8(*TemplatesEncode(build));
        seeds.emplace_back(std::as_bytes(std::span(code)));
    }
    return seeds;
}

void FuzzInput(std::span<const std::byte> input) {
    constexpr uint32_t inputsForEachClient = 500;
    static uint32_t s_count = 0;
    std::optional<CPlayStage>& client = FuzzGetClient();
    if (s_count++ % inputsForEachClient == 0) client.emplace(PlayStageDesc{.makeCharacter = MakeCharacter});

    const std::u16string text = StrFromUtf8({reinterpret_cast<const char*>(input.data()), input.size()});
    for (const EAccountTemplateType type : {ACCOUNT_TEMPLATE_TYPE_SKILL, ACCOUNT_TEMPLATE_TYPE_EQUIP}) {
        const bool isSkills = type == ACCOUNT_TEMPLATE_TYPE_SKILL;
        FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_CODE, {0, type, text, text});
        const FrameId code =
            client->GetDialog(isSkills ? DLG_TEMPLATES_CODE_SKILL : DLG_TEMPLATES_CODE_EQUIP);
        Fill(code, text);
        client->ui.Step();
        // Each dialog's button to close it comes last.
        PressButtons(code, false);
        if (const FrameId save =
                client->GetDialog(isSkills ? DLG_TEMPLATES_SAVE_SKILL : DLG_TEMPLATES_SAVE_EQUIP)) {
            Fill(save, text);
            client->ui.Step();
            PressButtons(save, true);
            client->ui.Key(KEY_RETURN);  // says the link
        }
    }
    client->ui.Step();
}
