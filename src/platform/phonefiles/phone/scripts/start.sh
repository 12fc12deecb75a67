#!/bin/bash
# Starts the phone in its private root: lays the files that it expects, then its programs, and ends with phoneui.
set -u

/phone/scripts/lay-files.sh
rm -f /tmp/display
[ -n "${XDG_RUNTIME_DIR:-}" ] || { export XDG_RUNTIME_DIR=/tmp/runtime; mkdir -pm 700 /tmp/runtime; }       # Qt's

running=()
start() {                                       # in the background, when it is built
    [ -x "/phone/bin/$1" ] || return
    "$@" &
    running+=("$1")
}
keep_running() {                                # a new one whenever it ends
    [ -x "/phone/bin/$1" ] || return
    while :; do "$@"; sleep 1; done &
    running+=("$1")
}

if [ -z "${DISPLAY:-}" ]; then
    mkdir -p /tmp/.X11-unix
    Xvfb -displayfd 3 -screen 0 480x340x24 -nolisten tcp 3>/tmp/display 2>/dev/null &
    for _ in {1..50}; do [ -s /tmp/display ] && break; sleep .1; done
    DISPLAY=:$(cat /tmp/display)
    export DISPLAY XDG_RUNTIME_DIR=/tmp/runtime
    mkdir -pm 700 $XDG_RUNTIME_DIR
    echo "There is no display here, so the phone draws on one of its own."
    echo "  ./phone in utrac -s /tmp/screen.jpg   takes a picture: $PHONE_ROOT/tmp/screen.jpg"
fi

start sipclient
start pcapserver
keep_running mediaengine -m stdout
keep_running webhost
[ ! -x /phone/bin/webhost ] || /phone/scripts/web-server.sh &

echo "Running: ${running[*]:-nothing yet}. Ctrl-C ends the phone."
if [ -x /phone/bin/phoneui ]; then
    phoneui
else
    wait
    sleep infinity
fi
