// The whole client at its log-in, against a sandbox that has the prepared accounts.
#pragma once

#include "Engine/Controls/Basic/CtlBtn.h"
#include "Sandbox/Server/Welcome/Welcome.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Const/ConstEula.h"
#include "Vq/Ui/Account/Assets.h"

class CLoginStage {
public:
    explicit CLoginStage(const ClientStageDesc& desc = {}) : client(desc) {
        ASSERT(WelcomePrepare(*client.sandbox->auth, CSecret(WELCOME_PASSWORD)));
        client.sandbox->auth->sendMail = [this](std::u16string_view, std::string_view text) {
            lastMail = text;
        };
        ui.Wait(0.3f);
    }

    Account GetAccount(std::u16string_view name) const { return *client.sandbox->accounts->FindByName(name); }
    void SkipLicence(std::u16string_view name) const {
        ASSERT(client.sandbox->accounts->Change(GetAccount(name).id, [](Account& account) {
            account.acceptedLicence = static_cast<uint8_t>(ConstEulaGet(TERRITORY_AMERICA).version);
        }));
    }

    // In place of what the box holds.
    void Fill(std::string_view edit, std::u16string_view text) {
        ui.Find(edit).Click();
        ui.Key(KEY_HOME);
        ui.Key(KEY_END, KEY_MODIFIER_SHIFT);
        ui.Key(KEY_BACKSPACE);
        ui.Type(text);
    }
    void LogIn(std::u16string_view name, std::u16string_view password = WELCOME_PASSWORD) {
        Fill("EditAccount", name);
        Fill("EditPassword", password);
        ui.Key(KEY_RETURN);
    }

    UiTarget Await(std::string_view path) {
        ui.WaitFor([&] { return ui.Shows(path); });
        return ui.Find(path);
    }
    // Waits for a message box, and closes it. Returns what it said.
    std::u16string CloseBox() {
        const std::u16string text = Await("UiDialog").GetText();
        ui.Key(KEY_RETURN);
        return text;
    }
    // Past the question that a new account is asked.
    bool AwaitSelection() {
        if (!ui.WaitFor([&] { return UiGetState() != UI_STATE_PREGAME_LOGIN && !ui.Shows("ActFrLogin"); }))
            return false;
        if (ui.Shows("ActDlgConciseSkillTextOffer")) CtlBtnClick(ui.Find("ActDlgConciseSkillTextOffer/1"));
        return true;
    }

    CClientStage client;
    UiTest& ui = client.ui;
    std::string lastMail;
};
