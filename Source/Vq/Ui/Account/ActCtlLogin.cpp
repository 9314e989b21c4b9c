#include "Vq/Ui/Account/ActCtlLogin.h"

#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Name/GmEmail.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Param/Param.h"
#include "Vq/Ui/Account/ActPanel.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

// Accounts that a territory's partner has given out are no addresses, but end in the partner's sign.
std::u16string_view GetSuffix(EActLoginTerritory chosen) {
    if (chosen == LOGIN_TERRITORY_CHINA) return u"@china";
    if (chosen == LOGIN_TERRITORY_CHINA_SECOND) return u"@china2";
    constexpr struct {
        ETextLanguage language;
        ENetTerritory territory;
        std::u16string_view suffix;
    } partners[] = {{TEXT_LANGUAGE_KOREAN, TERRITORY_KOREA, u"@korea"},
                    {TEXT_LANGUAGE_CHINESE_TRADITIONAL, TERRITORY_CHINESE_TRADITIONAL, u"@eastasia"},
                    {TEXT_LANGUAGE_JAPANESE, TERRITORY_JAPAN, u"@japan"}};
    for (const auto& partner : partners)
        if (partner.language == TextGetLanguage()) return partner.suffix;
    for (const auto& partner : partners)
        if (partner.territory == NetGameClientGetLoginStatus()) return partner.suffix;
    return {};
}

constexpr TFrameMsg<std::u16string_view> NAME_EDIT_MSG_SET_SUFFIX;

// Marks what no address may contain, and shows the suffix behind what is typed.
class CNameEdit final : public CFrameClass {
    enum { SUFFIX = CTL_EDIT_CAPS_WARNING + 1 };

public:
    static FrameRecipe Base() { return UiCtlEditProc(); }

    // A dialog enables all that it holds, but a fixed name stays as it is.
    void OnFrameEnable(bool enable) override {
        PassOn();
        if (enable && CtlEditIsReadOnly(m_frame)) FrameEnable(m_frame, false);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float gap = 4;
        if (!Child(SUFFIX)) return;
        std::u16string shown = CtlEditGetText(m_frame);
        if (HasStyle(CTL_EDIT_STYLE_PASSWORD)) std::ranges::fill(shown, u'*');
        const Coord2f size = FrameMeasureUnbounded(Child(SUFFIX));
        const float left =
            FrameMeasureText(m_frame, shown, {0, 0, FRAME_LENGTH_UNBOUNDED, layout.size.y}).x + gap;
        FrameSetPosSize(Child(SUFFIX), {left, (layout.size.y - size.y) / 2}, size);
        FrameShow(Child(SUFFIX), left + size.x <= layout.size.x);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(NAME_EDIT_MSG_SET_SUFFIX, [&](std::u16string_view suffix) {
            MarkWrongCharacters();
            ShowSuffix(suffix);
        });
    }

private:
    void MarkWrongCharacters() const {
        TArray<uint32_t> marks;
        for (const char16_t c : CtlEditGetText(m_frame))
            marks.Add(!GmNameIsEmailChar(StrCharToLower(c), EMAIL_MODE_ANY_SIGN));
        CtlEditSetCharAttributes(m_frame, marks);
    }

    void ShowSuffix(std::u16string_view suffix) const {
        constexpr uint32_t faintWhite = 0x60FFFFFF;
        if (suffix.empty()) return FrameDestroy(Child(SUFFIX));
        if (!Child(SUFFIX)) CtlTextSetColor(Create(SUFFIX, CtlTextProc()), faintWhite);
        CtlTextSetText(Child(SUFFIX), suffix);
        FrameInvalidateLayout(m_frame);
    }
};
constinit const TFrameProc<> NameEditProc = FrameProcOf<CNameEdit>("ActNameEdit");

class CActCtlLogin final : public CActPanel {
    enum { NAME_LABEL, NAME, REMEMBER_NAME, PASSWORD_LABEL, PASSWORD, REMEMBER_PASSWORD, NO_KEYRING };

public:
    void OnFrameCreate(const std::u16string& account) {
        FrameIgnoreMouse(m_frame);
        AddText(NAME_LABEL, TEXT_ACCOUNT_NAME,
                {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_VCENTER, .name = u"TxtAccount"});
        SetName();
        CtlEditSetText(Child(NAME), account);
        AddText(PASSWORD_LABEL, TEXT_ACCOUNT_PASSWORD,
                {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_VCENTER, .name = u"TxtPassword"});
        AddPasswordEdit(PASSWORD, u"EditPassword");
        if (!HasStyle(ACT_CTL_LOGIN_STYLE_NO_REMEMBER)) AddCheckBoxes();
        SetForm();
        FrameRegisterMsg(m_frame, UI_MSG_PREF_CHANGED, FRAME_MSG_NET, FRAME_MSG_LANGUAGE);

        if (Child(REMEMBER_PASSWORD) && PrefGetFlag(PREF_FLAG_SAVE_PASSWORD)) AskKeyring();
        UpdateSuffix();
        Focus();
    }

    void OnFrameLanguage(const FrameMsgLanguage&) override { UpdateSuffix(); }

    void OnFrameNet(const FrameMsgNet& net) override {
        net.On(NET_EVENT_TERRITORY, [&] { UpdateSuffix(); });
        if (m_awaitsKeyring)
            net.On(NET_EVENT_CREDENTIAL_READ, [&](const NetCredential& found) { OnKeyring(found); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(NAME, CTL_EDIT_NOTIFY_CHANGED, [&] { UpdateSuffix(); });
        for (const uint32_t edit : {NAME, PASSWORD})
            notify.On(edit, CTL_EDIT_NOTIFY_CHANGED, [&] { DropStoredPassword(); });

        // A remembered password needs its account's name.
        notify.On(REMEMBER_NAME, CTL_BTN_NOTIFY_CHECKED, [&] { Remember(true, false); });
        notify.On(REMEMBER_NAME, CTL_BTN_NOTIFY_UNCHECKED, [&] { Remember(false, false); });
        notify.On(REMEMBER_PASSWORD, CTL_BTN_NOTIFY_CHECKED, [&] {
            Remember(true, true);
            AskKeyring();  // so that he learns at once when there is none
        });
        notify.On(REMEMBER_PASSWORD, CTL_BTN_NOTIFY_UNCHECKED, [&] { Remember(true, false); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(ACT_CTL_LOGIN_MSG_GET_CREDENTIALS, [&](ActCredentials& credentials) {
            credentials = {GetAccount(), m_stored.IsEmpty() ? CtlEditGetSecret(Child(PASSWORD)) : m_stored};
        });
        msg.On(ACT_CTL_LOGIN_MSG_CLEAR, [&] {
            CtlEditSetText(Child(NAME), {});
            UpdateSuffix();
            ActCtlLoginAskAgain(m_frame);
        });
        msg.On(ACT_CTL_LOGIN_MSG_CLEAR_PASSWORD, [&] {
            CtlEditSetText(Child(PASSWORD), {});
            FrameNotify(m_frame, ACT_CTL_LOGIN_NOTIFY_CHANGED);
        });
        msg.On(ACT_CTL_LOGIN_MSG_IS_READY, [&](bool& isReady) { isReady = IsReady(); });
        msg.On(ACT_CTL_LOGIN_MSG_FOCUS, [&] { Focus(); });
        msg.On(ACT_CTL_LOGIN_MSG_SET_TERRITORY, [&](EActLoginTerritory territory) {
            ASSERT(territory < LOGIN_TERRITORIES);
            m_territory = territory;
            UpdateSuffix();
        });
        if (ActIsNameHidingChange(msg)) {
            SetName();
            SetForm();
            UpdateSuffix();
        }
    }

private:
    void AddCheckBoxes() const {
        AddCheckBox(REMEMBER_NAME, TEXT_LOGIN_REMEMBER_NAME, PrefGetFlag(PREF_FLAG_EMAIL_ADDRESS),
                    u"BtnRemember");
        if (NetGameClientPlatformAllowsCredentials())
            AddCheckBox(REMEMBER_PASSWORD, TEXT_LOGIN_REMEMBER_PASSWORD, PrefGetFlag(PREF_FLAG_SAVE_PASSWORD),
                        u"BtnRememberPass");
    }

    void SetName() const {
        const FrameId edit = SetNameEdit(NAME, u"EditAccount", NameEditProc());
        if (!HasStyle(ACT_CTL_LOGIN_STYLE_FIXED_NAME)) return;
        CtlEditSetReadOnly(edit, true);
        FrameEnable(edit, false);
    }
    void SetForm() const {
        FrameSetForm(m_frame, Child(REMEMBER_NAME) ? u"ActCtlLogin" : u"ActCtlLogin-Brief");
    }

    std::u16string_view GetOwnSuffix() const {
        const bool isWhole = CtlEditGetText(Child(NAME)).find(u'@') != std::u16string::npos;
        return isWhole ? u"" : GetSuffix(m_territory);
    }
    void UpdateSuffix() const { FrameSendMsg(Child(NAME), NAME_EDIT_MSG_SET_SUFFIX, GetOwnSuffix()); }
    std::u16string GetAccount() const { return CtlEditGetText(Child(NAME)).append(GetOwnSuffix()); }

    // A backslash marks a domain account, which needs no password here.
    bool IsReady() const {
        return CtlEditGetTextLength(Child(NAME)) &&
               (CtlEditGetTextLength(Child(PASSWORD)) || !m_stored.IsEmpty() ||
                GetAccount().find(u'\\') != std::u16string::npos);
    }

    void Focus() const {
        if (!HasStyle(ACT_CTL_LOGIN_STYLE_FIXED_NAME) && !CtlEditGetTextLength(Child(NAME)))
            FrameSetFocus(Child(NAME));
        else if (m_stored.IsEmpty())
            FrameSetFocus(Child(PASSWORD));
    }

    void Remember(bool name, bool password) {
        // Otherwise the keyring's password would come back when the box is ticked again.
        if (!password && PrefGetFlag(PREF_FLAG_SAVE_PASSWORD)) NetGameClientCredentialDelete();
        PrefSetFlag(PREF_FLAG_EMAIL_ADDRESS, name);
        PrefSetFlag(PREF_FLAG_SAVE_PASSWORD, password);
        CtlBtnSetChecked(Child(REMEMBER_NAME), name);
        if (Child(REMEMBER_PASSWORD)) CtlBtnSetChecked(Child(REMEMBER_PASSWORD), password);
        if (!password) DropStoredPassword();
    }

    void AskKeyring() {
        m_awaitsKeyring = true;
        NetGameClientCredentialRead();
    }

    // A locked keyring may take long. Whatever the player types meanwhile wins.
    void OnKeyring(const NetCredential& found) {
        m_awaitsKeyring = false;
        const CSecret password = NetGameClientCredentialTakePassword();
        if (!PrefGetFlag(PREF_FLAG_SAVE_PASSWORD)) return;
        if (found.result == NET_ERR_NO_KEYRING) {
            Remember(PrefGetFlag(PREF_FLAG_EMAIL_ADDRESS), false);
            UiErrorShowCode(m_frame, NO_KEYRING, NET_ERR_NO_KEYRING);
            return;
        }
        if (found.result || password.IsEmpty() || StrCmpI(found.accountName, GetAccount()) ||
            CtlEditGetTextLength(Child(PASSWORD)))
            return;
        m_stored = password;
        CtlEditSetHint(Child(PASSWORD), TextEncodeId(TEXT_ID_LITERAL, u"********"));
        FrameNotify(m_frame, ACT_CTL_LOGIN_NOTIFY_CHANGED);
        if (ActTakeAutoLogin()) FrameNotify(m_frame, ACT_CTL_LOGIN_NOTIFY_SUBMIT);
    }

    void DropStoredPassword() {
        if (!std::exchange(m_stored, {}).IsEmpty()) CtlEditSetHint(Child(PASSWORD), {});
        FrameNotify(m_frame, ACT_CTL_LOGIN_NOTIFY_CHANGED);
    }

    CSecret m_stored;  // from the keyring; used while the password box is empty
    bool m_awaitsKeyring = false;
    EActLoginTerritory m_territory = LOGIN_TERRITORY_WORLD;
};

struct AutoLogin {
    bool isLeft = ParamGetFlag(PARAM_FLAG_AUTOLOGIN);
};

}  // namespace

constinit const TFrameProc<std::u16string> ActCtlLoginProc = FrameProcOf<CActCtlLogin>("ActCtlLogin");

std::u16string ActGetRememberedName() {
    if (const std::u16string& given = ParamGetString(PARAM_STRING_EMAIL); !given.empty()) return given;
    return PrefGetFlag(PREF_FLAG_EMAIL_ADDRESS) ? PrefGetString(PREF_STRING_EMAIL) : u"";
}

bool ActTakeAutoLogin() { return std::exchange(FrameGetShared<AutoLogin>().isLeft, false); }
