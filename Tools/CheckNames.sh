#!/usr/bin/env bash
# Fails when two files of a folder hide the same name. The compiler gets files together (batch_sources in
# Folders.cmake), where what one hides would clash with the other's, or silently take part in its calls.
# Also when a header's message or dialog isn't inline. These are known by their addresses, so each file that includes
# the header would have one of its own, which the others never hear.
source "$(dirname "$0")/Setup.sh"
InstallPackages develop
if grep -rnE --include='*.h' '^(static )?constexpr (TFrame(Msg|Notify)<.*>|\w+Msg|GmDialog<.*>|GmMenuItem) [A-Z]' \
    Source Sandbox Tests >&2; then
    echo "Begin it with inline." >&2
    exit 1
fi
alone=$(sed -n 's/^set(ALONE "\(.*\)")$/\1/p' Tools/Folders.cmake)
find Source Sandbox Tests -name '*.cpp' | grep -vE "$alone" |
    ctags -L - -x --_xformat='%F %N %K %f %{scope}' --kinds-C++=cdefgstuv -D 'TEST(a,b)=void a##b()' \
        -D 'TEST_F(a,b)=void a##b()' -D 'TEST_P(a,b)=void a##b()' -D 'GALLERY_SCENE(a)=void a()' \
        -D 'GALLERY_SCENE_OF_SIZE(a,b,c)=void a()' -D 'GALLERY_FRAMES_SCENE(a,b)=void a()' |
    awk '
        {
            file = $1; name = $2; kind = $3; isHidden = $4 == "file" || kind != "function"; scope = $5
            if (sub(/^__anon[0-9a-f]+(::|$)/, "", scope)) isHidden = 1
            if (kind == "enumerator") sub(/^(E|__anon)[A-Za-z0-9]+$/, "", scope)
            if (!isHidden || scope != "" || name ~ /^(__anon|operator)/) next
            folder = file
            sub(/[^\/]*$/, "", folder)
            other = files[folder, name]
            if (other && other != file) {
                print other " and " file " both have " name ". Give one a better name."
                hasFailed = 1
            }
            files[folder, name] = file
        }
        END { exit hasFailed }' >&2
