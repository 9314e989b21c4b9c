#!/usr/bin/env bash
# Play.sh BUILD [SWITCH...]: runs the client against the sandbox. The first player starts the sandbox, and it ends
# when the last one has gone; it waits for one whose client broke down in a game to which he may return. Locks tell
# who is there, since the system lets go of them however a program ends.
set -euo pipefail
build=$1
shift
# The same folder as the client takes, to which a relative one doesn't count.
[[ ${XDG_DATA_HOME-} == /* ]] && home=$XDG_DATA_HOME || home=~/.local/share
home+=/TessarineSandbox
switches=$home/Server/ClientSwitches.txt
mkdir -p "$home/Server"
chmod 700 "$home" # or another user of the machine could hold the locks

# Returns when nobody plays or may return, and leaves Players.lock locked. Servers that have been built anew since
# aren't kept for who may return.
WaitForEnd() {
    until flock "$nobody" && { flock -n "$games" || [ "$build/TessarineSandbox" -nt "$switches" ]; }; do
        flock -u "$nobody"
        sleep 0.5
    done
}

# Runs the servers until then. If they break down, they come back at the same ports, where the players can log in
# again.
Serve() {
    trap '' INT HUP
    local server ports=()
    exec {nobody}>"$home/Players.lock" {games}>"$home/Server/Games.lock"
    WaitForEnd {serving}>&- &
    local watcher=$!
    while true; do
        "$build/TessarineSandbox" --data "$home/Server" "${ports[@]}" ${SANDBOX_SWITCHES-} {nobody}>&- {games}>&- &
        server=$!
        wait -n || true
        kill -0 "$watcher" 2>/dev/null && [ -f "$switches" ] || break
        ports=(--port "$(tr '\0' '\n' <"$switches" | sed -n '/^-port$/{n;p}')"
            --web "$(tr '\0' '\n' <"$switches" | sed -n '/^-website$/{n;s/.*://p}')")
        rm "$switches"
        sleep 0.5
    done
    kill "$server" "$watcher" 2>/dev/null || true
    wait
    # Unless the player threw the folder away, and others serve there by now.
    [ ! "/proc/self/fd/$serving" -ef "$home/Server.lock" ] || rm -f "$switches"
}
IsServing() { ! flock -n -s "$home/Server.lock" true; }

FailToStart() {
    echo "The sandbox didn't start:"
    [ -s "$home/Server/Sandbox.log" ] || echo "It couldn't even write its log. Is there room in $home?"
    cat "$home/Server/Sandbox.log"
    exit 1
}

JoinSandbox() {
    exec {starting}>"$home/Start.lock" {playing}>"$home/Players.lock" {serving}>"$home/Server.lock"
    flock -w 1 "$starting" || { echo "Waiting for the sandbox to start" && flock "$starting"; }
    flock -s "$playing"
    if flock -n "$serving"; then
        echo "Starting the sandbox"
        rm -f "$switches"
        # In a process group of its own: one player's Ctrl+C is not for the others.
        set -m
        (exec {starting}>&- {playing}>&- && Serve) </dev/null >"$home/Server/Sandbox.log" 2>&1 &
        disown
        set +m
    fi
    exec {serving}>&-
    until [ -f "$switches" ]; do
        IsServing || FailToStart >&2
        sleep 0.02
    done
    exec {starting}>&-
}

# The first folder that no other player uses: archive, preferences and log stay apart from a real server's.
TakePlayerFolder() {
    for ((player = 1; ; ++player)); do
        exec {mine}>"$home/Player$player.lock"
        flock -n "$mine" && break
        exec {mine}>&-
    done
    export TESSARINE_HOME=$home/Player$player
}

JoinSandbox
TakePlayerFolder
mapfile -d '' -t reach <"$switches"
# The client takes this script's place, and with it the locks. So it alone gets the signals, and no copy of a
# password that it wipes stays in another command line.
exec "$build/Tessarine" "${reach[@]}" "$@"
