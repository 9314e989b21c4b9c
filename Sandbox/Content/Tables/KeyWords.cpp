#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Tables/KeyWordsGerman.h"
#include "Sandbox/Content/Tables/Words.h"
#include "Vq/Const/ConstKey.h"

namespace {

constexpr struct {
    uint32_t key;
    const char16_t* name;
    uint32_t count = 1;
} KEY_NAMES[] = {
    {KEY_ALT, u"Alt"},
    {KEY_CTRL, u"Ctrl"},
    {KEY_SHIFT, u"Shift"},
    {KEY_APOSTROPHE, u"Apostrophe"},
    {KEY_BACKSLASH, u"Backslash"},
    {KEY_CAPS_LOCK, u"Caps Lock"},
    {KEY_COMMA, u"Comma"},
    {KEY_MINUS, u"Minus"},
    {KEY_EQUALS, u"Equals"},
    {KEY_ESCAPE, u"Esc"},
    {KEY_LEFT_BRACKET, u"Left Bracket"},
    {KEY_NUM_LOCK, u"Num Lock"},
    {KEY_PERIOD, u"Full Stop"},
    {KEY_RIGHT_BRACKET, u"Right Bracket"},
    {KEY_SEMICOLON, u"Semicolon"},
    {KEY_SLASH, u"Slash"},
    {KEY_PRINT_SCREEN, u"Print Screen"},
    {KEY_GRAVE, u"Grave"},
    {KEY_BACKSPACE, u"Backspace"},
    {KEY_DELETE, u"Delete"},
    {KEY_RETURN, u"Enter"},
    {KEY_SPACE, u"Space"},
    {KEY_TAB, u"Tab"},
    {KEY_END, u"End"},
    {KEY_HOME, u"Home"},
    {KEY_INSERT, u"Insert"},
    {KEY_PAGE_DOWN, u"Page Down"},
    {KEY_PAGE_UP, u"Page Up"},
    {KEY_DOWN, u"Down Arrow"},
    {KEY_LEFT, u"Left Arrow"},
    {KEY_RIGHT, u"Right Arrow"},
    {KEY_UP, u"Up Arrow"},
    {KEY_F1, u"F%num1%", 16},
    {KEY_SCROLL_LOCK, u"Scroll Lock"},
    {KEY_PAUSE, u"Pause"},
    {KEY_PAD_ADD, u"Num +"},
    {KEY_PAD_DECIMAL, u"Num ."},
    {KEY_PAD_DIVIDE, u"Num /"},
    {KEY_PAD_MULTIPLY, u"Num *"},
    {KEY_PAD_0, u"Num %num1%", 10},
    {KEY_PAD_ENTER, u"Num Enter"},
    {KEY_PAD_SUBTRACT, u"Num -"},
    {KEY_MOUSE_0, u"Mouse %num1%", 5},
    {KEY_EXTRA, u"Extra Key"},
    {KEY_RIGHT_CTRL, u"Right Ctrl"},
    {KEY_SYSTEM, u"Super"},
    {KEY_MENU, u"Menu"},
};

// The client gives most runs their numbers. Where it doesn't, # stands for one that counts from `number`.
constexpr struct {
    EConstKey key;
    const char16_t *name, *description;
    uint32_t count = 1, number = 1;
} COMMANDS[] = {
    {CONST_KEY_INTERACT, u"Act on Target", u"Attack your target, talk to it or pick it up."},
    {CONST_KEY_FOLLOW, u"Follow Target", u"Walk after your target."},
    {CONST_KEY_ACTION_CANCEL, u"Stop", u"Break off what you are doing."},
    {CONST_KEY_ACTION_SUPPRESS, u"Hold Back", u"While held, clicks select without acting."},
    {CONST_KEY_DROP_BUNDLE, u"Put Down", u"Put down what you are carrying in your arms."},
    {CONST_KEY_SKILL1, u"Use Skill %num1%", u"Use the skill in slot %num1% of your bar.", 8},
    {CONST_KEY_WEAPON_SET1, u"Weapon Set %num1%", u"Take up weapon set %num1%.", 4},
    {CONST_KEY_WEAPON_SET_NEXT, u"Next Weapon Set",
     u"Take up the next weapon set; with Shift, the one before."},

    {CMD_KEY_MOVE_FORWARD, u"Walk Forward", u"Walk the way you face."},
    {CMD_KEY_MOVE_BACKWARD, u"Walk Backward", u"Back away without turning."},
    {CMD_KEY_STRAFE_LEFT, u"Step Left", u"Move to the left without turning."},
    {CMD_KEY_STRAFE_RIGHT, u"Step Right", u"Move to the right without turning."},
    {CMD_KEY_TURN_LEFT, u"Turn Left", u"Turn to the left."},
    {CMD_KEY_TURN_RIGHT, u"Turn Right", u"Turn to the right."},
    {CMD_KEY_TURN_AROUND, u"Turn Around", u"Face the other way."},
    {CMD_KEY_AUTO_RUN, u"Keep Walking", u"Walk on until you press it again."},

    {CONST_KEY_LOOK_BEHIND, u"Look Behind", u"While held, see what is behind you."},
    {CONST_KEY_FREE_LOOK, u"Look Around", u"While held, the camera turns without you."},
    {CONST_KEY_ZOOM_IN, u"Camera Closer", u"Bring the camera closer."},
    {CONST_KEY_ZOOM_OUT, u"Camera Farther", u"Move the camera away."},
    {CONST_KEY_SCREENSHOT, u"Screenshot", u"Save a picture of the screen; with Shift, without the panels."},
    {CONST_KEY_HIGHLIGHT_OTHERS, u"Show Names", u"While held, see the names of those around."},
    {CONST_KEY_LANGUAGE_TOGGLE, u"Other Language", u"Show the game's texts in the other language."},

    {CONST_KEY_CALL_TARGET, u"Call Out", u"While held, tell your party what you do."},
    {CONST_KEY_TARGET_NEAREST, u"Nearest Foe", u"Select the nearest foe."},
    {CONST_KEY_TARGET_NEXT, u"Next Foe", u"Select the next foe."},
    {CONST_KEY_TARGET_PREVIOUS, u"Previous Foe", u"Select the foe before."},
    {CONST_KEY_TARGET_CALLED, u"Called Target", u"Select the target that your party called out."},
    {CONST_KEY_TARGET_SELF, u"Yourself", u"Select yourself."},
    {CONST_KEY_TARGET_ALLY, u"Nearest Ally", u"Select the nearest ally."},
    {CONST_KEY_TARGET_ITEM_NEAREST, u"Nearest Item", u"Select the nearest thing on the ground."},
    {CONST_KEY_TARGET_ITEM_NEXT, u"Next Item", u"Select the next thing on the ground."},
    {CONST_KEY_TARGET_ITEM_PREVIOUS, u"Previous Item", u"Select the thing before."},
    {CONST_KEY_TARGET_MEMBER1, u"Party Member %num1%", u"Select member %num1% of your party.", 8},
    {CONST_KEY_TARGET_MEMBER9, u"Party Member %num1%", u"Select member %num1% of your party.", 4},
    {CONST_KEY_TARGET_MEMBER_NEXT, u"Next Party Member", u"Select the next member of your party."},
    {CONST_KEY_TARGET_MEMBER_PREVIOUS, u"Previous Party Member", u"Select the member before."},
    {CONST_KEY_TARGET_CLEAR, u"No Target", u"Select nothing."},

    {CONST_KEY_CHAT_OPEN, u"Say Something", u"Begin a line in the chat."},
    {CONST_KEY_CHAT_COMMAND, u"Chat Command", u"Begin a command in the chat."},
    {CONST_KEY_CHAT_REPLY, u"Reply", u"Answer the last whisper."},
    {CONST_KEY_CHAT_TOGGLE, u"Chat", u"Open or close the chat."},

    {CONST_KEY_CLOSE_PANELS, u"Close Panels", u"Close all open panels."},
    {CONST_KEY_GAME_MENU, u"Game Menu", u"Log out, change characters or leave the game."},
    {CONST_KEY_PANEL_OPTIONS, u"Options", u"Open the options."},
    {CONST_KEY_PANEL_LAYOUT, u"Arrange Panels", u"Choose which panels are shown, and where."},
    {CONST_KEY_PANEL_HELP, u"Help", u"Open or close the guide."},
    {CONST_KEY_PANEL_ATTRIBUTES, u"Character", u"Open or close your titles and standing."},
    {CONST_KEY_PANEL_SKILLS, u"Skills", u"Open or close your skills and attributes."},
    {CONST_KEY_PANEL_QUESTS, u"Quests", u"Open or close your quests."},
    {CONST_KEY_PANEL_INVENTORY, u"Belongings", u"Open or close what you wear and carry."},
    {CONST_KEY_PANEL_ALL_BAGS, u"All Bags", u"Open or close all bags as one."},
    {CONST_KEY_BACKPACK, u"Pack", u"Open your pack."},
    {CONST_KEY_POUCH, u"Pouch", u"Open your pouch."},
    {CONST_KEY_BAG1, u"Bag %num1%", u"Open bag %num1%.", 2},
    {CONST_KEY_PANEL_WORLD_MAP, u"World Map", u"Open or close the map of the world."},
    {CONST_KEY_PANEL_MAP, u"Local Map", u"Open or close the map of this place."},
    {CONST_KEY_PANEL_FRIENDS, u"Friends", u"Open or close your list of friends."},
    {CONST_KEY_PANEL_GUILD, u"Guild", u"Open or close your guild."},
    {CONST_KEY_PANEL_PARTY, u"Party", u"See your party or, in town, look for one."},
    {CONST_KEY_PANEL_MINIONS, u"Followers", u"Open or close the list of your followers."},
    {CONST_KEY_PANEL_SCORES, u"Scores", u"Open or close the match's scores."},
    {CONST_KEY_PANEL_OBSERVE, u"Watch Matches", u"Choose a match to watch."},
    {CONST_KEY_PANEL_PVP_EQUIPMENT, u"Match Equipment", u"Make equipment for matches."},

    {CONST_KEY_TEMPLATE_MANAGE, u"Templates", u"Sort your templates."},
    {CONST_KEY_TEMPLATE_LOAD_SKILLS, u"Load Skills", u"Take skills from a template."},
    {CONST_KEY_TEMPLATE_SAVE_SKILLS, u"Save Skills", u"Keep your skills as a template."},
    {CONST_KEY_TEMPLATE_LOAD_EQUIPMENT, u"Load Equipment", u"Take equipment from a template."},
    {CONST_KEY_TEMPLATE_SAVE_EQUIPMENT, u"Save Equipment", u"Keep your equipment as a template."},

    {CONST_KEY_COMMAND_HENCHMEN, u"Send All", u"Show all your companions where to go."},
    {CONST_KEY_COMMAND_HERO1, u"Send Hero #", u"Show hero # where to go.", 3},
    {CONST_KEY_COMMAND_HERO4, u"Send Hero #", u"Show hero # where to go.", 4, 4},
    {CONST_KEY_COMMAND_PARTY_CANCEL, u"Call All Back", u"Have all your companions follow you again."},
    {CONST_KEY_PANEL_HERO1, u"Hero #", u"Open or close the orders for hero #.", 3},
    {CONST_KEY_PANEL_HERO4, u"Hero #", u"Open or close the orders for hero #.", 4, 4},
    {CONST_KEY_PANEL_PET, u"Your Animal", u"Open or close the orders for your animal."},
    {CONST_KEY_PANEL_HERO_PET1, u"Animal of Hero #", u"Open or close the orders for the animal of hero #.",
     3},
    {CONST_KEY_PANEL_HERO_PET4, u"Animal of Hero #", u"Open or close the orders for the animal of hero #.", 4,
     4},
    {CONST_KEY_HERO1_SKILL1, u"Hero %num2%, Skill %num1%", u"Have hero %num2% use skill %num1%.", 24},
    {CONST_KEY_HERO4_SKILL1, u"Hero %num2%, Skill %num1%", u"Have hero %num2% use skill %num1%.", 32},
};

std::u16string GetKeyName(uint32_t key) {
    for (const auto& [first, name, count] : KEY_NAMES)
        if (key - first < count) return name;
    const bool isCharacter = (key >= KEY_0 && key <= KEY_9) || (key >= KEY_A && key <= KEY_Z);
    return isCharacter ? std::u16string(1, static_cast<char16_t>(key)) : u"None";
}

std::u16string Numbered(std::u16string_view wording, uint32_t number) {
    std::u16string text(wording);
    std::ranges::replace(text, u'#', static_cast<char16_t>(u'0' + number));
    return text;
}

}  // namespace

void WordKeys(CCatalog& catalog) {
    const auto add = [&](TextId text, std::u16string_view english, std::u16string_view german,
                         uint32_t number) {
        catalog.AddText(text, Numbered(english, number));
        catalog.AddText(text, Numbered(german, number), TEXT_LANGUAGE_GERMAN);
    };
    for (uint32_t key = 0; key < KEYS; ++key)
        add(CONST_TEXTS_KEY[key], GetKeyName(key), KeyWordsGetGermanKey(GetKeyName(key)), 0);
    for (const auto& [first, name, description, count, number] : COMMANDS)
        for (uint32_t i = 0; i < count; ++i) {
            const uint32_t row = first - CONST_KEY_FIRST + i;
            const GermanCommand& german = KeyWordsGetGermanCommand(name);
            add(CONST_TEXTS_COMMAND[row], name, german.name, number + i);
            add(CONST_TEXTS_COMMAND_DESCRIPTION[row], description, german.description, number + i);
        }
}
