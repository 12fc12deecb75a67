"""Commands for the running phone, and what it has recorded."""
import os
import subprocess
import time

RECORD = '/tmp/standin/record'

done = []                                       # every command, for the report of a fault


class Fault(Exception):
    """The phone does what it must not."""


def run(*words):
    done.append(' '.join(map(str, words)))
    return subprocess.run(list(map(str, words)), capture_output=True, text=True, timeout=60).stdout.strip()


def sip(*words):
    return run('sipctl', *words)


def key(name):
    run('xdotool', 'key', name)


def recorded(kind):
    """The last line of this kind that the phone recorded."""
    if not os.path.exists(RECORD):
        return ''
    with open(RECORD, 'rb') as record:
        record.seek(0, 2)
        record.seek(max(0, record.tell() - 60000))
        lines = record.read().decode(errors='replace').split('\n')
    return next((line[len(kind) + 1:] for line in reversed(lines) if line.startswith(kind + ' ')), '')


def wait_for(what, condition):
    end = time.time() + 120
    while not condition():
        if time.time() > end:
            raise Fault('Not within two minutes: %s' % what)
        time.sleep(.5)
