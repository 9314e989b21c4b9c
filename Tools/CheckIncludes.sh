#!/usr/bin/env bash
# CheckIncludes.sh STAMP FOLDER ALLOWED...: run in Source; fails when a file of FOLDER includes a folder
# that it may not use (CMakeLists.txt lists those), or a system header where only a few folders may.
# The stamp is a digest of the folder's sources.
set -euo pipefail
stamp=$1 folder=$2
shift 2
directory=$folder
[ -d "$directory" ] || directory=../$folder

# FindLine FOLDER: the line of CMakeLists.txt that makes a library of it, or of the folder that it's a part of.
FindLine() {
    local path=$1 line
    while :; do
        line=$(grep -nE -m1 "^ *([a-z_]+\()?$path([ )]|$)" ../CMakeLists.txt) && break
        [[ $path == */* ]] || return 0
        path=${path%/*}
    done
    echo "${line%%:*}"
}
Explain() {
    local own other
    own=$(FindLine "$folder") other=$(FindLine "$1")
    if [ "${other:-0}" -lt "${own:-0}" ]; then
        echo "To allow it, add $1 to USES in CMakeLists.txt:$own."
    else
        echo "That stands above it: offer a function to register, or broadcast a message."
    fi
}

# SUBFOLDERS names those that belong to the folder's library, with commas between them.
files=("$directory"/*.{h,cpp})
IFS=, read -ra parts <<<"${SUBFOLDERS:-}"
for part in "${parts[@]}"; do files+=("$directory/$part"/*.{h,cpp}); done

wrong=$(grep -HnoE '^#include "[^"]+/' "${files[@]}" 2>/dev/null | while IFS= read -r line; do
    used=${line##*\"}
    used=${used%/}
    [[ " $* " == *" $used "* ]] || echo "$line: $folder may not use $used. $(Explain "$used")"
done || true)

case $folder in
    Base/Os* | Platform/* | Engine/Gr/Gles3 | Engine/Gr/Dx9 | Tests/*) ;;
    *)
        system='<(sys/|unistd|fcntl|pthread|dlfcn|signal|poll|netinet|arpa|SDL|EGL|GLES|X11)'
        wrong+=$(grep -HnE "^#include $system" "${files[@]}" 2>/dev/null |
            sed 's/$/: system headers belong into Base\/Os, Platform or a driver/' || true)
        ;;
esac
if [ -n "$wrong" ]; then
    echo "$wrong" >&2
    exit 1
fi
mkdir -p "$(dirname "$stamp")"
cat "${files[@]}" "$directory"/Assets.txt 2>/dev/null | md5sum >"$stamp" || true
