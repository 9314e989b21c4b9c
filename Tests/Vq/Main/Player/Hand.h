// The hand of somebody who means one thing, and may do it badly. Each of its acts looks for its target first;
// when that can't be seen within a moment he gives up, and it returns false.
//
//     CHand hand(session, HAND_FINGER, {{MISTAKE_ESCAPE, 1}});  Escape in the middle
//     return hand.Click("Vendor/BtnSell") && hand.ClickText(u"Yes");
#pragma once

#include "Sandbox/Server/Items/Ware.h"
#include "Tests/Vq/Main/Player/Session.h"

enum EMistake : uint32_t {
    MISTAKE_SLIP,  // by some pixels, while the button is down
    MISTAKE_CHAT,  // a line that was meant for the chat, and Enter
    MISTAKE_ESCAPE,
    MISTAKE_LATE,  // answers take up to 600 ms
    MISTAKE_CLEO,  // asks for something in the middle
    MISTAKES,
};

enum EHandDevice : uint32_t { HAND_MOUSE, HAND_FINGER, HAND_DEVICES };

class CHand {
public:
    static constexpr uint32_t EVERY_ACT = 3;
    struct Mistake {
        EMistake kind;
        uint32_t act;   // during which it happens, from 0
        uint32_t seed;  // for its details

        bool IsIn(uint32_t which) const { return act == which || act == EVERY_ACT; }
    };

    CHand(CSession& session, EHandDevice device, TArray<Mistake> mistakes)
        : m_session(session), m_device(device), m_mistakes(std::move(mistakes)) {}

    bool Click(std::string_view path);
    bool ClickText(std::u16string_view text, std::string_view page = {});  // only there
    bool ClickText(TextId text);
    bool ClickMenuOf(std::u16string_view name, std::string_view page);  // of the row that shows it
    // Things in an open bag. Using one is a double click.
    bool ClickThing(const Ware& ware);
    bool UseThing(const Ware& ware);
    bool DragThing(const Ware& ware, std::string_view path, uint32_t key = 0);  // which is held
    bool Drag(std::string_view from, std::string_view to);
    bool Press(uint32_t command);
    bool Type(std::u16string_view text);  // in place of what is there
    bool Confirm();                       // by Enter
    bool Read();                          // what another offers, before he agrees

private:
    using Find = std::function<TArray<UiTarget>()>;  // all that would do

    Find FindPath(std::string_view path);
    Find FindText(std::u16string_view text, std::string_view page);
    Find FindThing(const Ware& ware);
    std::optional<UiTarget> Look(const Find& find);
    bool Click(const Find& find, bool isDouble = false);
    bool Drag(const Find& find, std::string_view path, uint32_t key = 0);
    void Down(Coord2f point, bool isDouble = false);
    void MoveTo(Coord2f point);
    void Up();
    void PressAt(Coord2f point, bool isDouble = false);
    // What happens before an act.
    void Begin();
    const Mistake* FindMistake(EMistake kind) const;

    CSession& m_session;
    UiTest& m_ui = m_session.ui;
    const EHandDevice m_device;
    const TArray<Mistake> m_mistakes;
    uint32_t m_act = 0;  // the one that goes on, from 1
};
