#!/bin/bash
# TakePhotos.sh [NAME...]: takes the photos of the sandbox's world anew, or those whose names begin so, after its
# places or people have changed. Look at them before keeping them. Run it in the project's root, with the gallery
# built.
set -e
wanted=("${@:-}")

# NAME SCENE SIZE [OPTION]
take() {
    for start in "${wanted[@]}"; do
        [[ $1 != "$start"* ]] || Build/Release/Gallery --size="$3" "--${4-photo}=Sandbox/Content/Photos/$1.jpg" "$2"
    done
}

# For the loading screen and the store. The regions that the sandbox has maps in get the larger ones.
take Gate PlaceGateShut 4096x2048
take Town PlaceTownFromAbove 4096x2048
CARD=Country take Country CardPhoto 4096x2048
take Arena PlaceArena 4096x2048
take Ruin PlaceRotunda 4096x2048
for scene in Place{Square,RoadIntoTheWood,Harbour} Pregame{Pasture,Lagoon,Terrace} Scenery{Lake,Dusk,Beach}; do
    take "View$(sed -E 's/^(Place|Pregame|Scenery)//' <<<$scene)" $scene 2048x1024
done
for view in Kilns Garden Market River Mill Hamlet Bridge Crossroads Jetty Clearing StoneRing Dome Stands; do
    CARD=$view take "View$view" CardPhoto 2048x1024
done

# For the cards of character creation.
cards() { for card in "${@:2}"; do CARD=$card take "Card$card" CardPhoto "$1"; done; }
cards 1024x1024 Adventure Match Chapter1 Chapter2 Chapter3
cards 512x2048 Mason Drover Glazier Lamplighter Kilnwright Weaver Fowler Tidewarden Cutler Bellringer
cards 512x1024 Man Woman

# For the store's pictures.
cut_outs() { for sitter in "${@:2}"; do SITTER=$sitter take "Cut$sitter" StudioPhoto "$1" cut-out; done; }
cut_outs 2560x1280 Lampblack Limelight Groom Bride Greenwood Russet Hoarfrost Hearth Crier Carillon Marshal Admiral \
    Figurehead Champion Challenger Domino Conjuror Peacock Ember Magpie Lass LassShorn Lad
cut_outs 1536x768 Wolf Boar Giant Chest Sword Shield Hammer Lantern Satchel Jug Coins Dye
