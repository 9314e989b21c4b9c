// What the dialogs that log in have in common.
#pragma once

#include "Vq/Ui/Account/ActLoginDialogs.h"
#include "Vq/Ui/Account/ActPanel.h"
#include "Vq/Ui/Dialog/UiRequest.h"

// Starts a request (UiRequest.h) that ends in a NetLoginResult.
void ActLoginRequest(FrameId dialog, uint32_t childCode, std::function<void()> send);
// For the request's UI_REQUEST_NOTIFY_FAILED.
void ActLoginPrepareFailure(UiRequestFailure& failure);

// The base of the two dialogs that log in: by password, and through the platform.
class CActLoginDialog : public CActPanel {
public:
    void OnFrameNet(const FrameMsgNet& net) override;

protected:
    // The prefix is for the log's lines about log-ins that fail.
    explicit CActLoginDialog(std::string_view logPrefix = {}) : m_logPrefix(logPrefix) {}

    // Derived classes count their children from 0, and go on with FIRST_OWN.
    enum : uint32_t { REQUEST = 11, BAD_NAME_BOX, FIRST_OWN };

    // Refuses a malformed name. LogIn and Request both end in OnLoggedIn or OnGaveUp.
    void LogIn(const ActCredentials& credentials);
    void Request(std::function<void()> send);
    bool IsLoggingIn() const { return m_isLoggingIn; }
    // To be called from OnFrameNotify.
    void HearLogin(const FrameNotifyMsg& notify);
    virtual void OnLoggedIn(const NetLoginResult& result) = 0;
    virtual void OnGaveUp(uint32_t code) = 0;

    // Stores how the player has logged in, and tells the log-in screen.
    void Finish(const NetLoginResult& result, bool isByPlatform);

private:
    const std::string_view m_logPrefix;
    bool m_isLoggingIn = false;
    ENetMailValidation m_mail = NET_MAIL_VALIDATION_DONE;
};
