// The base of every control, skin and panel. A frame has a chain of classes, each with an object of its own.
// A message goes to the top one and then on down, unless a class stops it.
//
//     class CNoticeDlg final : public CFrameClass {
//         enum { OK };
//     public:
//         static FrameRecipe Base(const CodedString&, uint32_t& styles) {
//             styles |= FRAME_STYLE_MODAL;
//             return UiCtlDlgProc();
//         }
//         void OnFrameCreate(const CodedString& caption) { Create(OK, UiCtlBtnProc(caption)); }
//         void Arrange(CFrameMargins& margins) override { margins.Place(Child(OK), FRAME_MARGINS_CENTER); }
//         void OnFrameNotify(FrameNotifyMsg& notify) override {
//             notify.On(OK, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });
//         }
//     };
//     constinit const TFrameProc<CodedString> NoticeDlgProc = FrameProcOf<CNoticeDlg>("NoticeDlg");
//
// A class may have these in its public part:
//  - static FrameRecipe Base([const Param&,] [uint32_t& styles [, FrameId parent]]): the class below it. It
//    may change the styles of the frame that is being made.
//  - void OnFrameCreate([const Param&]): comes after that of its base. The constructor only sets up members.
//  - struct Shared: what all its frames use, such as textures; see FrameGetShared.
//
// The frame owns its objects. Those of a destroyed frame are freed when none of its handlers is running.
#pragma once

#include "Engine/Frame/Frame.h"
#include "Engine/Frame/FrameEngineMsg.h"
#include "Engine/Frame/Input/FrameInputMsg.h"

class CFrameMargins;

class CFrameClass {
public:
    CFrameClass();
    CFrameClass(const CFrameClass&) = delete;
    CFrameClass& operator=(const CFrameClass&) = delete;
    virtual ~CFrameClass() = default;

    // A class hides these two with its own, as told above.
    static FrameRecipe Base() { return {}; }
    void OnFrameCreate() {}

    // From the top class down, when the children are gone. Members clean up after themselves without it.
    virtual void OnFrameDestroy() {}
    virtual void OnFrameClose(bool& /*refuse*/) {}
    virtual void OnFrameShow(bool /*show*/) {}
    virtual void OnFrameEnable(bool /*enable*/) {}
    virtual void OnFrameNotify(FrameNotifyMsg&) {}
    virtual void OnFrameNotifySelf(FrameNotifyMsg&) {}
    virtual void OnFrameTimer(const FrameMsgTimer&) {}

    // Puts the children into the client area, once for both placing and measuring: see FrameMargins.h.
    virtual void Arrange(CFrameMargins&) {}
    // OnFrameLayout and OnFrameMeasure call Arrange.
    virtual void OnFrameLayout(const FrameMsgLayout& layout);
    virtual void OnFrameMeasure(Coord2f available, Coord2f& desired);
    virtual void OnFrameGetInsets(FrameInsets&) {}
    virtual void OnFrameRect(const FrameMsgRectChanged&) {}
    virtual void OnFrameHitTest(const FrameMsgHitTest&, uint32_t& /*element*/) {}

    virtual void OnFrameUpdateContent(const FrameMsgUpdateContent&) {}
    virtual void OnFrameDrawElement(const FrameMsgDrawElement&, HGrModel&) {}
    virtual void OnFrameRender3d(const FrameMsgRender3d&) {}

    virtual void OnFrameMouseDown(const FrameMsgMouse&) {}
    virtual void OnFrameMouseMove(const FrameMsgMouse&) {}
    virtual void OnFrameMouseUp(const FrameMsgMouse&) {}
    virtual void OnFrameMouseFocus(bool /*isOver*/) {}
    virtual void OnFrameScroll(const FrameMsgWheel&) {}
    virtual void OnFrameScrollHorizontal(const FrameMsgWheel&) {}
    virtual void OnFrameFocus(bool /*hasFocus*/) {}
    virtual void OnFrameKeyDown(const FrameMsgKey&) {}
    virtual void OnFrameKeyUp(const FrameMsgKeyUp&) {}
    virtual void OnFrameChar(const FrameMsgChar&) {}
    virtual void OnFrameGamepadAction(const FrameMsgGamepadAction&, bool& /*isHandled*/) {}
    virtual void OnFrameGamepadQuery(Coord2f /*cursor*/, FrameGamepadLanding&) {}
    virtual void OnFrameTextDecoded(const FrameMsgTextDecoded&) {}

    // Broadcasts, after FrameRegisterMsg.
    virtual void OnFrameUpdate(const FrameMsgUpdate&) {}
    virtual void OnFrameNet(const FrameMsgNet&) {}
    virtual void OnFrameRender(const FrameMsgRender&) {}
    virtual void OnFramePrepare(float /*seconds*/) {}
    virtual void OnFrameKeyRemap() {}
    virtual void OnFrameLanguage(const FrameMsgLanguage&) {}

    // Gets every message; after its named handler, if it has one and that has neither passed it on nor
    // stopped it.
    virtual void OnMessage(FrameMsg&) {}

    // From its recipe, and FrameSetClassFlags.
    uint32_t GetClassFlags() const { return m_classFlags; }

protected:
    FrameId Create(uint32_t childCode, const FrameRecipe& recipe, uint32_t styles = 0,
                   std::u16string_view name = {}) const {
        return FrameCreate(m_frame, styles, childCode, recipe, name);
    }
    FrameId Child(uint32_t childCode) const { return FrameGetChild(m_frame, childCode); }
    bool HasStyle(uint32_t mask) const { return FrameTestStyles(m_frame, mask) != 0; }

    // The classes below get the message now instead of afterwards, so that the handler sees their reply.
    void PassOn();
    // The classes below don't get the message.
    void Stop();
    // Sends to the classes below alone. With Stop, this passes a message on with other data.
    void SendToBase(FrameMsg& msg);
    template <class Data, class Reply>
    auto SendToBase(const TFrameMsg<Data, Reply>& message, const std::type_identity_t<Data>& data = {}) {
        return FrameMsgAsk(message, data, [this](FrameMsg& msg) { SendToBase(msg); });
    }

    const FrameId m_frame;

private:
    friend class CFrameChain;
    struct Call {
        FrameMsg& msg;
        bool isOver;  // passed on or stopped
    };
    void CallHandler(FrameMsg& msg);

    Call* m_call = nullptr;  // the innermost that is running
    const FrameProc* m_proc = nullptr;
    uint32_t m_classIndex = 0;
    uint32_t m_classFlags = 0;
    bool m_takesMessages = false;  // from its creation until after its destruction
    bool m_isDestroyed = false;
};

// The most basic class: it draws each element as a plain rectangle in a colour of its layer.
extern const TFrameProc<> FrameElementProc;

void IFrameAtShutdown(void (*function)());

// The one object of that type, from its first use until the engine stops and all frames have gone. A class's
// Shared is made before its first frame.
template <class Shared>
Shared& FrameGetShared() {
    static constinit std::unique_ptr<Shared> shared;
    if (!shared) {
        shared = std::make_unique<Shared>();
        IFrameAtShutdown([] { shared.reset(); });
    }
    return *shared;
}

// Makes the procedure of a class, for the parameter type of the variable that takes it.
template <class Class>
class FrameProcOf {
public:
    constexpr explicit FrameProcOf(const char* name) : m_name(name) {}

    template <class Param>
    constexpr operator TFrameProc<Param>() const {
        using Inherited = decltype(&CFrameClass::OnFrameHitTest);
        constexpr bool inheritsHitTest = requires { Inherited{&Class::OnFrameHitTest}; };
        return {{m_name, GetBase<Param>, Construct, Create<Param>, !inheritsHitTest}};
    }

private:
    template <class Param>
    static const Param& Open(const void* param) {
        static constexpr FrameNothing nothing;
        if constexpr (std::is_same_v<Param, FrameNothing>)
            return nothing;
        else
            return *static_cast<const Param*>(param);
    }

    template <class Param>
    static FrameRecipe GetBase(const void* stored, uint32_t& styles, FrameId parent) {
        const Param& param = Open<Param>(stored);
        if constexpr (requires { Class::Base(param, styles, parent); })
            return Class::Base(param, styles, parent);
        else if constexpr (requires { Class::Base(param, styles); })
            return Class::Base(param, styles);
        else if constexpr (requires { Class::Base(styles, parent); })
            return Class::Base(styles, parent);
        else if constexpr (requires { Class::Base(param); })
            return Class::Base(param);
        else if constexpr (requires { Class::Base(styles); })
            return Class::Base(styles);
        else
            return Class::Base();
    }

    static std::unique_ptr<CFrameClass> Construct() {
        if constexpr (requires { typename Class::Shared; }) FrameGetShared<typename Class::Shared>();
        return std::make_unique<Class>();
    }

    template <class Param>
    static void Create(CFrameClass& object, const void* stored) {
        Class& own = static_cast<Class&>(object);
        if constexpr (requires { own.OnFrameCreate(Open<Param>(stored)); })
            own.OnFrameCreate(Open<Param>(stored));
        else
            own.OnFrameCreate();
    }

    const char* m_name;
};
