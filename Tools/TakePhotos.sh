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
