#!/bin/bash
# Takes the photos of the sandbox's world anew, after its places have changed. Look at them before keeping them.
# Run it in the project's root, with the gallery built.
set -e

take() { Build/Release/Gallery --size="$3" --photo="Sandbox/Content/Photos/$1.jpg" "$2"; }

# For the loading screen.
take Gate PlaceGateShut 4096x2048
take Town PlaceTownFromAbove 4096x2048
take Country PlaceMeadow 4096x2048
take Arena PlaceArena 4096x2048
take Ruin PlaceRotunda 4096x2048

# For the cards of character creation.
cards() { for card in "${@:2}"; do CARD=$card take "Card$card" CardPhoto "$1"; done; }
cards 1024x1024 Adventure Match Chapter1 Chapter2 Chapter3
cards 512x2048 Mason Drover Glazier Lamplighter Kilnwright Weaver Fowler Tidewarden Cutler Bellringer
cards 512x1024 Man Woman
