#!/bin/bash
# Starts the phone in its private root: installs its files, starts its programs, and ends when phoneui ends. Their
# output goes to "/tmp/log".
set -u
umask 077                                       # the files hold calls and keys, and the machine may have other users

/phone/scripts/lay-files.sh
record=/tmp/standin/record                      # what the hardware was asked to do
rm -f /tmp/display $record /tmp/log/*.log{,.old}
[ -n "${XDG_RUNTIME_DIR:-}" ] || { export XDG_RUNTIME_DIR=/tmp/runtime; mkdir -pm 700 /tmp/runtime; }       # for Qt
export QT_QPA_PLATFORM=xcb                      # also on a Wayland desktop

limit_logs() {                                  # moves the content of large logs to NAME.log.old
    while sleep 3600; do
        for log in $(find /tmp/log -name '*.log' -size +1000k); do
            cp "$log" "$log.old" && : >"$log"   # not renamed, since its writer has it open
        done
        [ -z "$(find $record -size +100M)" ] ||         # only after weeks; keeps the end, with the latest state
            { tail -c 100000 $record >$record.old && cat $record.old >$record; }
    done
}
keep_running() {                                # restarts the program whenever it ends
    while :; do "$@"; sleep 1; done >>"/tmp/log/$1.log" 2>&1 &
}

if [ -n "${DISPLAY:-}" ] && ! utrac -d 2>/dev/null; then
    echo "Cannot connect to the display $DISPLAY."
    unset DISPLAY
fi
if [ -z "${DISPLAY:-}" ]; then
    mkdir -p /tmp/.X11-unix
    Xvfb -displayfd 3 -screen 0 480x340x24 -nolisten tcp -noreset 3>/tmp/display 2>/tmp/log/Xvfb.log &
    for _ in {1..50}; do [ -s /tmp/display ] && break; sleep .1; done
    DISPLAY=:$(cat /tmp/display)
    export DISPLAY
    utrac -o || echo "Cannot restrict the display: other users of this machine can see the phone and press its keys."
    echo "The phone draws on a virtual display. To save a picture of it as $PHONE_ROOT/tmp/screen.jpg:"
    echo "./phone in utrac -s /tmp/screen.jpg"
fi

limit_logs &
keep_running sipclient
keep_running pcapserver
keep_running autoServer
keep_running mediaengine -m stdout
keep_running webhost
until /phone/scripts/web-server.sh; do sleep 1; done 2>>/tmp/log/lighttpd.log &       # succeeds if the server is off
echo "The phone is running, Ctrl-C ends it. Logs: $PHONE_ROOT/tmp/log"

# Restarts phoneui after a crash, unless it has crashed within 3 seconds of its start.
uptime() { local now; read -r now _ </proc/uptime; echo "${now%.*}"; }          # unlike SECONDS, ignores clock changes
while :; do
    began=$(uptime)
    phoneui >>/tmp/log/phoneui.log 2>&1
    status=$?
    [ $status != 0 ] || exit 0
    echo "phoneui ended with exit status $status. Its last log lines:"
    tail -n 5 /tmp/log/phoneui.log
    [ $(($(uptime) - began)) -ge 3 ] || exit $status
done >&2
