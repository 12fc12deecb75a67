"""Commands for the running phone, and what it has recorded."""
import os
import re
import subprocess
import time

RECORD = '/tmp/standin/record'
NOT_REPORTED = re.compile('ept0|hal|amxr|eth|led|backlight|.* < .* 0x100')
TIMEOUT_FACTOR = 5 if 'PHONE_SANITIZER' in os.environ else 1

_steps = []                                     # what was done, each with the length of the record before it
_lines, _last, _read = [], {}, [0]              # the record, its last line of each kind, its size


class Fault(Exception):
    """The phone has done something wrong."""


def note(step):
    """Notes a step for the report of a fault."""
    _steps.append((len(record()), step))


def report(count=300):
    """The last steps, enough to include those before a timeout, each with what the phone recorded then, except for its
    sound device and broadcasts."""
    text = []
    for (begin, step), (end, _) in zip(_steps[-count:], _steps[1 - count:] + [(len(record()), '')]):
        text += [step, *('    ' + line[:150] for line in _lines[begin:end] if not NOT_REPORTED.match(line))]
    return '\n'.join(text)


def run(*words):
    note(' '.join(map(str, words)))
    return subprocess.run(list(map(str, words)), capture_output=True, text=True, timeout=60).stdout.strip()


def sip(*words):
    return run('sipctl', *words)


def key(name):
    run('xdotool', 'key', name)


def record():
    """All lines that the phone has recorded since its start."""
    if not os.path.exists(RECORD):
        return _lines
    with open(RECORD, 'rb') as file:
        file.seek(_read[0])
        new = file.read()
    new = new[:new.rfind(b'\n') + 1]
    _read[0] += len(new)
    for line in new.decode(errors='replace').split('\n')[:-1]:
        kind, _, text = line.partition(' ')
        _lines.append(line)
        _last[kind] = text
    return _lines


def recorded(kind):
    """The last line of this kind."""
    record()
    return _last.get(kind, '')


def happens(pattern, begin):
    """Whether the record has such a line after its first `begin` lines."""
    return any(re.search(pattern, line) for line in record()[begin:])


def wait_for(what, condition, seconds=120):
    """`what` says what should happen, for the report of a timeout."""
    end = time.time() + seconds * TIMEOUT_FACTOR
    while not condition():
        if time.time() > end:
            raise Fault('Timeout after %d s: %s' % (seconds * TIMEOUT_FACTOR, what))
        time.sleep(.1)
