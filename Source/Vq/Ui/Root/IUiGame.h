// The "Game" frame decides which screen is shown. UiGame.cpp switches screens and follows the player's
// choices; UiGameServer.cpp handles the servers' messages, none of which may leave the player without a
// screen.
#pragma once

#include "Vq/Download/Download.h"
#include "Vq/Ui/Dialog/UiErrorText.h"
#include "Vq/Ui/Root/IUiRoot.h"
#include "Vq/Ui/Root/UiGameWorld.h"

class CUiGame final : public CFrameClass {
public:
    void OnFrameCreate();
    void OnFrameDestroy() override;
    void OnFrameUpdate(const FrameMsgUpdate& update) override;
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override;
    void OnFrameNotify(FrameNotifyMsg& notify) override;
    void OnMessage(FrameMsg& msg) override;

private:
    enum EChild : uint32_t {
        LOADING,
        ACCOUNT_CREATE,
        ACCOUNT_EDIT,
        CHAR_CREATE,
        STORE,
        PREGAME,
        GAME_VIEW,
        CONCISE_TEXT_OFFER,
        WAIT_FOR_CREATION,
        RECONNECT,
        RECONNECT_AT_LOGIN,
        NOTICE,
        PARTY_QUESTION,
        WAIT_FOR_GAME,
        REQUEST_ERROR = 16,
        ERROR_BOX,
        CHILDREN,
    };
    // What the game connection is for, or why it is being closed.
    struct Intent {
        bool createsCharacter = false;
        bool isPvp = false;
        bool isLeaving = false;
        bool logsOut = false;
    };

    // Screens
    FrameId CreateScreen(EChild code, const FrameRecipe& recipe, uint32_t styles = FRAME_STYLE_FILL_PARENT);
    bool Has(EChild code) const { return Child(code) && !FrameIsDestroying(Child(code)); }
    template <class Data>
    void Tell(EChild code, const TFrameMsg<Data>& message,
              const std::type_identity_t<Data>& data = {}) const {
        if (Has(code)) FrameSendMsg(Child(code), message, data);
    }
    void CoverPregame(EChild code, const FrameRecipe& recipe, uint32_t styles);
    void ShowPregame(const UiPregameParams& params);
    void ShowLogin();
    void ShowSelection();
    void LogOut();
    void ShowWait(EChild code);
    void EnableScreens(bool enable) const;
    void SetDownloadModeSoon(EDownloadMode mode);
    EUiState GetState() const;
    bool HasWayOn() const;
    void WatchLoading(float seconds);
    void WarmUp(float seconds);
    bool DrawUnseen();
    void ShowGameView();

    // The player's choices
    void OnPregameNotify(FrameNotifyMsg& notify);
    void OnDialogNotify(FrameNotifyMsg& notify);
    void OnTravelMessage(FrameMsg& msg);
    void OnLoggedIn(const NetLoginResult& login);
    void CreateAccount(uint32_t styles);
    void SetCharacter(const UiPlay& play);
    void Play(const UiPlay& play);
    void Travel(const UiDestination& destination, bool asksParty);
    bool AskToReconnect(EChild code, TextId text, const NetGuid& character);
    void Reconnect();

    // The servers
    void OnServerMessage(FrameMsg& msg);
    void OnConnecting(const UiGameConnecting& connecting);
    void OnGameResult(const UiGameResult& result);
    void OnCreationReady();
    void OnMapOffer(const UiMapOffer& offer, std::optional<bool>& isCreated);
    void LoadFirstView();
    void CreateGameView();
    void OnGameClosed(ENetError reason);
    void CleanUpGame();
    void ShowServerText(EChild code, CodedView text, uint32_t styles);

    Intent m_intent;
    uint32_t m_connectFlags = 0;
    UiDestination m_destination;  // of the last request for a game
    CharacterSummary m_summary;
    std::shared_ptr<void> m_skillIcons;

    std::optional<EDownloadMode> m_downloadMode;  // applied after the new screen has been drawn
    uint32_t m_updatesSinceSwitch = 0;
    // How far the loading has come, and for how many seconds it hasn't advanced.
    std::tuple<uint32_t, bool, bool> m_loadingStage;
    float m_stillSeconds = 0;
    // For how long the game is drawn behind the loading screen already; nothing when it isn't.
    std::optional<float> m_warmUpSeconds;
    uint32_t m_unseenFrames = 0, m_unseenFrameMs = 0;  // drawn so; the last one's time
    std::optional<UiMapOffer> m_unseenMap;             // the map whose first view isn't loaded yet
    std::optional<ENetError> m_failure;                // why the client has left the game by itself
};

// Empty if the table has no such screen.
template <class Param>
FrameRecipe IUiGameGetRecipe(const TFrameProc<Param>* proc, std::type_identity_t<Param> param = {}) {
    return proc ? (*proc)(std::move(param)) : FrameRecipe();
}
