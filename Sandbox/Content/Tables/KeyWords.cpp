#include <algorithm>

#include "Base/Rtl/Format.h"
#include "Sandbox/Content/Tables/Words.h"
#include "Vq/Const/ConstKey.h"

namespace {

constexpr struct {
    uint32_t key;
    Wording name;
    uint32_t count = 1;
} KEY_NAMES[] = {
    {KEY_ALT, {u"Alt"}},
    {KEY_CTRL, {u"Ctrl", u"Strg"}},
    {KEY_SHIFT, {u"Shift", u"Umschalt"}},
    {KEY_APOSTROPHE, {u"Apostrophe", u"Apostroph"}},
    {KEY_BACKSLASH, {u"Backslash"}},
    {KEY_CAPS_LOCK, {u"Caps Lock", u"Feststelltaste"}},
    {KEY_COMMA, {u"Comma", u"Komma"}},
    {KEY_MINUS, {u"Minus"}},
    {KEY_EQUALS, {u"Equals", u"Gleich"}},
    {KEY_ESCAPE, {u"Esc"}},
    {KEY_LEFT_BRACKET, {u"Left Bracket", u"Linke Klammer"}},
    {KEY_NUM_LOCK, {u"Num Lock"}},
    {KEY_PERIOD, {u"Full Stop", u"Punkt"}},
    {KEY_RIGHT_BRACKET, {u"Right Bracket", u"Rechte Klammer"}},
    {KEY_SEMICOLON, {u"Semicolon", u"Semikolon"}},
    {KEY_SLASH, {u"Slash", u"Schrägstrich"}},
    {KEY_PRINT_SCREEN, {u"Print Screen", u"Druck"}},
    {KEY_GRAVE, {u"Grave", u"Gravis"}},
    {KEY_BACKSPACE, {u"Backspace", u"Rücktaste"}},
    {KEY_DELETE, {u"Delete", u"Entf"}},
    {KEY_RETURN, {u"Enter", u"Eingabe"}},
    {KEY_SPACE, {u"Space", u"Leertaste"}},
    {KEY_TAB, {u"Tab"}},
    {KEY_END, {u"End", u"Ende"}},
    {KEY_HOME, {u"Home", u"Pos1"}},
    {KEY_INSERT, {u"Insert", u"Einfg"}},
    {KEY_PAGE_DOWN, {u"Page Down", u"Bild ab"}},
    {KEY_PAGE_UP, {u"Page Up", u"Bild auf"}},
    {KEY_DOWN, {u"Down Arrow", u"Pfeil ab"}},
    {KEY_LEFT, {u"Left Arrow", u"Pfeil links"}},
    {KEY_RIGHT, {u"Right Arrow", u"Pfeil rechts"}},
    {KEY_UP, {u"Up Arrow", u"Pfeil auf"}},
    {KEY_F1, {u"F%num1%"}, 16},
    {KEY_SCROLL_LOCK, {u"Scroll Lock", u"Rollen"}},
    {KEY_PAUSE, {u"Pause"}},
    {KEY_PAD_ADD, {u"Num +"}},
    {KEY_PAD_DECIMAL, {u"Num ."}},
    {KEY_PAD_DIVIDE, {u"Num /"}},
    {KEY_PAD_MULTIPLY, {u"Num *"}},
    {KEY_PAD_0, {u"Num %num1%"}, 10},
    {KEY_PAD_ENTER, {u"Num Enter", u"Num Eingabe"}},
    {KEY_PAD_SUBTRACT, {u"Num -"}},
    {KEY_MOUSE_0, {u"Mouse %num1%", u"Maus %num1%"}, 5},
    {KEY_EXTRA, {u"Extra Key", u"Zusatztaste"}},
    {KEY_RIGHT_CTRL, {u"Right Ctrl", u"Strg rechts"}},
    {KEY_SYSTEM, {u"Super"}},
    {KEY_MENU, {u"Menu", u"Menü"}},
};

// The client usually adds numbers to a series of commands. Where it doesn't, # stands for a number that
// counts from `number`.
struct Command {
    EConstKey key;
    Wording name, description;
    uint32_t count = 1, number = 1;
};

constexpr Command ACTIONS[] = {
    {CONST_KEY_INTERACT,
     {u"On Target", u"Am Ziel"},
     {u"Attack your target, talk to it or pick it up.",
      u"Greife dein Ziel an, sprich es an oder hebe es auf."}},
    {CONST_KEY_FOLLOW,
     {u"Follow Target", u"Ziel folgen"},
     {u"Walk after your target.", u"Gehe deinem Ziel nach."}},
    {CONST_KEY_ACTION_CANCEL,
     {u"Stop", u"Aufhören"},
     {u"Break off what you are doing.", u"Brich ab, was du gerade tust."}},
    {CONST_KEY_ACTION_SUPPRESS,
     {u"Hold Back", u"Zurückhalten"},
     {u"While held, clicks select without acting.", u"Solange gehalten, wählen Klicks nur aus."}},
    {CONST_KEY_DROP_BUNDLE,
     {u"Put Down", u"Absetzen"},
     {u"Put down what you are carrying in your arms.", u"Setze ab, was du in den Armen trägst."}},
    {CONST_KEY_SKILL1,
     {u"Use Skill %num1%", u"Fertigkeit %num1%"},
     {u"Use the skill in slot %num1% of your bar.",
      u"Setze die Fertigkeit auf Platz %num1% deiner Leiste ein."},
     8},
    {CONST_KEY_WEAPON_SET1,
     {u"Weapon Set %num1%", u"Waffensatz %num1%"},
     {u"Take up weapon set %num1%.", u"Nimm Waffensatz %num1% zur Hand."},
     4},
    {CONST_KEY_WEAPON_SET_NEXT,
     {u"Next Weapon Set", u"Nächster Waffensatz"},
     {u"Take up the next weapon set; with Shift, the one before.",
      u"Nimm den nächsten Waffensatz, mit Umschalt den vorigen."}},
};
constexpr Command WALKING[] = {
    {CMD_KEY_MOVE_FORWARD, {u"Forward", u"Vorwärts"}, {u"Walk the way you face.", u"Gehe in Blickrichtung."}},
    {CMD_KEY_MOVE_BACKWARD,
     {u"Backward", u"Rückwärts"},
     {u"Back away without turning.", u"Weiche zurück, ohne dich umzudrehen."}},
    {CMD_KEY_STRAFE_LEFT,
     {u"Step Left", u"Schritt nach links"},
     {u"Move to the left without turning.", u"Gehe nach links, ohne dich zu drehen."}},
    {CMD_KEY_STRAFE_RIGHT,
     {u"Step Right", u"Schritt nach rechts"},
     {u"Move to the right without turning.", u"Gehe nach rechts, ohne dich zu drehen."}},
    {CMD_KEY_TURN_LEFT,
     {u"Turn Left", u"Nach links drehen"},
     {u"Turn to the left.", u"Drehe dich nach links."}},
    {CMD_KEY_TURN_RIGHT,
     {u"Turn Right", u"Nach rechts drehen"},
     {u"Turn to the right.", u"Drehe dich nach rechts."}},
    {CMD_KEY_TURN_AROUND,
     {u"Turn Around", u"Umdrehen"},
     {u"Face the other way.", u"Blicke in die andere Richtung."}},
    {CMD_KEY_AUTO_RUN,
     {u"Keep Walking", u"Weiterlaufen"},
     {u"Walk on until you press it again.", u"Laufe, bis du die Taste wieder drückst."}},
};
constexpr Command LOOKING[] = {
    {CONST_KEY_LOOK_BEHIND,
     {u"Look Behind", u"Zurückblicken"},
     {u"While held, see what is behind you.", u"Solange gehalten, siehst du hinter dich."}},
    {CONST_KEY_FREE_LOOK,
     {u"Look Around", u"Umsehen"},
     {u"While held, the camera turns without you.", u"Solange gehalten, dreht sich die Kamera ohne dich."}},
    {CONST_KEY_ZOOM_IN,
     {u"Camera Closer", u"Kamera näher"},
     {u"Bring the camera closer.", u"Hole die Kamera heran."}},
    {CONST_KEY_ZOOM_OUT,
     {u"Camera Farther", u"Kamera ferner"},
     {u"Move the camera away.", u"Rücke die Kamera weg."}},
    {CONST_KEY_SCREENSHOT,
     {u"Screenshot", u"Bildschirmfoto"},
     {u"Save a picture of the screen; with Shift, without the panels.",
      u"Speichere ein Bild, mit Umschalt ohne die Fenster."}},
    {CONST_KEY_HIGHLIGHT_OTHERS,
     {u"Show Names", u"Namen zeigen"},
     {u"While held, see the names of those around.", u"Solange gehalten, siehst du die Namen ringsum."}},
    {CONST_KEY_LANGUAGE_TOGGLE,
     {u"Other Language", u"Andere Sprache"},
     {u"Show the game's texts in the other language.",
      u"Zeige die Texte des Spiels in der anderen Sprache."}},
};
constexpr Command TARGETS[] = {
    {CONST_KEY_CALL_TARGET,
     {u"Call Out", u"Ausrufen"},
     {u"While held, tell your party what you do.", u"Solange gehalten, erfährt deine Gruppe, was du tust."}},
    {CONST_KEY_TARGET_NEAREST,
     {u"Nearest Foe", u"Nächstgelegener Gegner"},
     {u"Select the nearest foe.", u"Wähle den Gegner, der am nächsten ist."}},
    {CONST_KEY_TARGET_NEXT,
     {u"Next Foe", u"Folgender Gegner"},
     {u"Select the next foe.", u"Wähle den folgenden Gegner."}},
    {CONST_KEY_TARGET_PREVIOUS,
     {u"Previous Foe", u"Voriger Gegner"},
     {u"Select the foe before.", u"Wähle den vorigen Gegner."}},
    {CONST_KEY_TARGET_CALLED,
     {u"Called Target", u"Ausgerufenes Ziel"},
     {u"Select the target that your party called out.", u"Wähle das Ziel, das deine Gruppe ausgerufen hat."}},
    {CONST_KEY_TARGET_SELF, {u"Yourself", u"Du selbst"}, {u"Select yourself.", u"Wähle dich selbst."}},
    {CONST_KEY_TARGET_ALLY,
     {u"Nearest Ally", u"Nächstgelegener Verbündeter"},
     {u"Select the nearest ally.", u"Wähle den Verbündeten, der am nächsten ist."}},
    {CONST_KEY_TARGET_ITEM_NEAREST,
     {u"Nearest Item", u"Nächstgelegener Gegenstand"},
     {u"Select the nearest thing on the ground.", u"Wähle das nächstgelegene Ding am Boden."}},
    {CONST_KEY_TARGET_ITEM_NEXT,
     {u"Next Item", u"Folgender Gegenstand"},
     {u"Select the next thing on the ground.", u"Wähle das folgende Ding am Boden."}},
    {CONST_KEY_TARGET_ITEM_PREVIOUS,
     {u"Previous Item", u"Voriger Gegenstand"},
     {u"Select the thing before.", u"Wähle das vorige Ding."}},
    {CONST_KEY_TARGET_MEMBER1,
     {u"Party Member %num1%", u"Gruppenmitglied %num1%"},
     {u"Select member %num1% of your party.", u"Wähle Mitglied %num1% deiner Gruppe."},
     8},
    {CONST_KEY_TARGET_MEMBER9,
     {u"Party Member %num1%", u"Gruppenmitglied %num1%"},
     {u"Select member %num1% of your party.", u"Wähle Mitglied %num1% deiner Gruppe."},
     4},
    {CONST_KEY_TARGET_MEMBER_NEXT,
     {u"Next Party Member", u"Folgendes Gruppenmitglied"},
     {u"Select the next member of your party.", u"Wähle das folgende Mitglied deiner Gruppe."}},
    {CONST_KEY_TARGET_MEMBER_PREVIOUS,
     {u"Previous Party Member", u"Voriges Gruppenmitglied"},
     {u"Select the member before.", u"Wähle das vorige Mitglied."}},
    {CONST_KEY_TARGET_CLEAR, {u"No Target", u"Kein Ziel"}, {u"Select nothing.", u"Wähle nichts."}},
};
constexpr Command TALKING[] = {
    {CONST_KEY_CHAT_OPEN,
     {u"Say Something", u"Etwas sagen"},
     {u"Begin a line in the chat.", u"Beginne eine Zeile im Chat."}},
    {CONST_KEY_CHAT_COMMAND,
     {u"Chat Command", u"Chatbefehl"},
     {u"Begin a command in the chat.", u"Beginne einen Befehl im Chat."}},
    {CONST_KEY_CHAT_REPLY,
     {u"Reply", u"Antworten"},
     {u"Answer the last whisper.", u"Beantworte das letzte Flüstern."}},
    {CONST_KEY_CHAT_TOGGLE,
     {u"Open or Close", u"Öffnen oder schließen"},
     {u"Open or close the chat.", u"Öffne oder schließe den Chat."}},
};
constexpr Command PANELS[] = {
    {CONST_KEY_CLOSE_PANELS,
     {u"Close All", u"Alle schließen"},
     {u"Close all open panels.", u"Schließe alle offenen Fenster."}},
    {CONST_KEY_GAME_MENU,
     {u"Game Menu", u"Spielmenü"},
     {u"Log out, change characters or leave the game.",
      u"Melde dich ab, wechsle den Charakter oder beende das Spiel."}},
    {CONST_KEY_PANEL_OPTIONS, {u"Options", u"Optionen"}, {u"Open the options.", u"Öffne die Optionen."}},
    {CONST_KEY_PANEL_LAYOUT,
     {u"Arrange", u"Anordnen"},
     {u"Choose which panels are shown, and where.", u"Wähle, welche Fenster zu sehen sind, und wo."}},
    {CONST_KEY_PANEL_HELP,
     {u"Help", u"Hilfe"},
     {u"Open or close the guide.", u"Öffne oder schließe den Leitfaden."}},
    {CONST_KEY_PANEL_ATTRIBUTES,
     {u"Character", u"Charakter"},
     {u"Open or close your titles and standing.", u"Öffne oder schließe deine Titel und dein Ansehen."}},
    {CONST_KEY_PANEL_SKILLS,
     {u"Skills", u"Fertigkeiten"},
     {u"Open or close your skills and attributes.",
      u"Öffne oder schließe deine Fertigkeiten und Attribute."}},
    {CONST_KEY_PANEL_QUESTS,
     {u"Quests", u"Aufträge"},
     {u"Open or close your quests.", u"Öffne oder schließe deine Aufträge."}},
    {CONST_KEY_PANEL_INVENTORY,
     {u"Inventory", u"Inventar"},
     {u"Open or close what you wear and carry.", u"Öffne oder schließe, was du anhast und bei dir trägst."}},
    {CONST_KEY_PANEL_ALL_BAGS,
     {u"All Bags", u"Alle Taschen"},
     {u"Open or close all bags as one.", u"Öffne oder schließe alle Taschen auf einmal."}},
    {CONST_KEY_BACKPACK, {u"Pack", u"Rucksack"}, {u"Open your pack.", u"Öffne deinen Rucksack."}},
    {CONST_KEY_POUCH, {u"Pouch", u"Beutel"}, {u"Open your pouch.", u"Öffne deinen Beutel."}},
    {CONST_KEY_BAG1, {u"Bag %num1%", u"Tasche %num1%"}, {u"Open bag %num1%.", u"Öffne Tasche %num1%."}, 2},
    {CONST_KEY_PANEL_WORLD_MAP,
     {u"World Map", u"Weltkarte"},
     {u"Open or close the map of the world.", u"Öffne oder schließe die Karte der Welt."}},
    {CONST_KEY_PANEL_MAP,
     {u"Local Map", u"Ortskarte"},
     {u"Open or close the map of this place.", u"Öffne oder schließe die Karte dieses Ortes."}},
    {CONST_KEY_PANEL_FRIENDS,
     {u"Friends", u"Freunde"},
     {u"Open or close your list of friends.", u"Öffne oder schließe die Liste deiner Freunde."}},
    {CONST_KEY_PANEL_GUILD,
     {u"Guild", u"Gilde"},
     {u"Open or close your guild.", u"Öffne oder schließe deine Gilde."}},
    {CONST_KEY_PANEL_PARTY,
     {u"Party", u"Gruppe"},
     {u"See your party or, in town, look for one.", u"Sieh deine Gruppe oder suche in der Stadt eine."}},
    {CONST_KEY_PANEL_MINIONS,
     {u"Followers", u"Gefolge"},
     {u"Open or close the list of your followers.", u"Öffne oder schließe die Liste deines Gefolges."}},
    {CONST_KEY_PANEL_SCORES,
     {u"Scores", u"Punktestand"},
     {u"Open or close the match's scores.", u"Öffne oder schließe den Punktestand des Wettkampfs."}},
    {CONST_KEY_PANEL_OBSERVE,
     {u"Watch Matches", u"Wettkämpfe ansehen"},
     {u"Choose a match to watch.", u"Wähle einen Wettkampf zum Zuschauen."}},
    {CONST_KEY_PANEL_PVP_EQUIPMENT,
     {u"Match Equipment", u"Wettkampfsachen"},
     {u"Make equipment for matches.", u"Stelle Ausrüstung für Wettkämpfe her."}},
};
constexpr Command TEMPLATES[] = {
    {CONST_KEY_TEMPLATE_MANAGE, {u"Sort", u"Ordnen"}, {u"Sort your templates.", u"Ordne deine Vorlagen."}},
    {CONST_KEY_TEMPLATE_LOAD_SKILLS,
     {u"Load Skills", u"Fertigkeiten laden"},
     {u"Take skills from a template.", u"Übernimm Fertigkeiten aus einer Vorlage."}},
    {CONST_KEY_TEMPLATE_SAVE_SKILLS,
     {u"Save Skills", u"Fertigkeiten speichern"},
     {u"Keep your skills as a template.", u"Bewahre deine Fertigkeiten als Vorlage auf."}},
    {CONST_KEY_TEMPLATE_LOAD_EQUIPMENT,
     {u"Load Equipment", u"Ausrüstung laden"},
     {u"Take equipment from a template.", u"Übernimm Ausrüstung aus einer Vorlage."}},
    {CONST_KEY_TEMPLATE_SAVE_EQUIPMENT,
     {u"Save Equipment", u"Ausrüstung speichern"},
     {u"Keep your equipment as a template.", u"Bewahre deine Ausrüstung als Vorlage auf."}},
};
constexpr Command COMPANIONS[] = {
    {CONST_KEY_COMMAND_HENCHMEN,
     {u"Send All", u"Alle schicken"},
     {u"Show all your companions where to go.", u"Zeige allen deinen Gefährten, wohin sie gehen sollen."}},
    {CONST_KEY_COMMAND_HERO1,
     {u"Send Hero #", u"Held # schicken"},
     {u"Show hero # where to go.", u"Zeige Held #, wohin er gehen soll."},
     3},
    {CONST_KEY_COMMAND_HERO4,
     {u"Send Hero #", u"Held # schicken"},
     {u"Show hero # where to go.", u"Zeige Held #, wohin er gehen soll."},
     4,
     4},
    {CONST_KEY_COMMAND_PARTY_CANCEL,
     {u"Call All Back", u"Alle zurückrufen"},
     {u"Have all your companions follow you again.", u"Lass alle deine Gefährten dir wieder folgen."}},
    {CONST_KEY_PANEL_HERO1,
     {u"Hero #", u"Held #"},
     {u"Open or close the orders for hero #.", u"Öffne oder schließe die Befehle für Held #."},
     3},
    {CONST_KEY_PANEL_HERO4,
     {u"Hero #", u"Held #"},
     {u"Open or close the orders for hero #.", u"Öffne oder schließe die Befehle für Held #."},
     4,
     4},
    {CONST_KEY_PANEL_PET,
     {u"Your Animal", u"Dein Tier"},
     {u"Open or close the orders for your animal.", u"Öffne oder schließe die Befehle für dein Tier."}},
    {CONST_KEY_PANEL_HERO_PET1,
     {u"Animal of Hero #", u"Tier von Held #"},
     {u"Open or close the orders for the animal of hero #.",
      u"Öffne oder schließe die Befehle für das Tier von Held #."},
     3},
    {CONST_KEY_PANEL_HERO_PET4,
     {u"Animal of Hero #", u"Tier von Held #"},
     {u"Open or close the orders for the animal of hero #.",
      u"Öffne oder schließe die Befehle für das Tier von Held #."},
     4,
     4},
    {CONST_KEY_HERO1_SKILL1,
     {u"Hero %num2%, Skill %num1%", u"Held %num2%, Fertigkeit %num1%"},
     {u"Have hero %num2% use skill %num1%.", u"Lass Held %num2% Fertigkeit %num1% einsetzen."},
     24},
    {CONST_KEY_HERO4_SKILL1,
     {u"Hero %num2%, Skill %num1%", u"Held %num2%, Fertigkeit %num1%"},
     {u"Have hero %num2% use skill %num1%.", u"Lass Held %num2% Fertigkeit %num1% einsetzen."},
     32},
};

// The options sort commands by name, so names keep each group together.
constexpr struct {
    Wording name;
    std::span<const Command> commands;
} GROUPS[] = {
    {{u"Act", u"Handeln"}, ACTIONS},
    {{u"Walk", u"Gehen"}, WALKING},
    {{u"View", u"Ansicht"}, LOOKING},
    {{u"Target", u"Ziel"}, TARGETS},
    {{u"Chat"}, TALKING},
    {{u"Panel", u"Fenster"}, PANELS},
    {{u"Template", u"Vorlage"}, TEMPLATES},
    {{u"Companions", u"Gefährten"}, COMPANIONS},
};

Wording GetKeyName(uint32_t key) {
    for (const auto& [first, name, count] : KEY_NAMES)
        if (key - first < count) return name;
    return {u"None", u"Keine"};
}

}  // namespace

void WordKeys(CCatalog& catalog) {
    for (uint32_t key = 0; key < KEYS; ++key) {
        const bool isCharacter = (key >= KEY_0 && key <= KEY_9) || (key >= KEY_A && key <= KEY_Z);
        const auto character = static_cast<char16_t>(key);
        catalog.AddText(CONST_TEXTS_KEY[key], isCharacter ? Wording{{&character, 1}} : GetKeyName(key));
    }
    const auto add = [&](TextId text, const Wording& wording, uint32_t number) {
        const auto numbered = [&](std::u16string_view inOneLanguage) {
            std::u16string words(inOneLanguage);
            std::ranges::replace(words, u'#', static_cast<char16_t>(u'0' + number));
            return words;
        };
        catalog.AddText(text, {numbered(wording.english), numbered(wording.german)});
    };
    for (const auto& [group, commands] : GROUPS)
        for (const auto& [first, name, description, count, number] : commands) {
            const std::u16string english = StrPrintf(u"%s: %s", group.english, name.english),
                                 german = StrPrintf(u"%s: %s", group.german, name.german);
            for (uint32_t i = 0; i < count; ++i) {
                const uint32_t row = first - CONST_KEY_FIRST + i;
                add(CONST_TEXTS_COMMAND[row], {english, german}, number + i);
                add(CONST_TEXTS_COMMAND_DESCRIPTION[row], description, number + i);
            }
        }
}
