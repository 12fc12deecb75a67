"""Checks that the phone is as healthy as at the start: its processes, their resources and logs, and its files."""
import glob
import os
import re
import xml.etree.ElementTree
from machine import PROGRAMS, killed, processes
from phone import Fault

# How much more each process may use than in its first minutes. The first message to a thread of another process opens
# a connection, which may happen late.
ROOM = {'MB': 12, 'threads': 4, 'files': 6, 'connections': 60}
SANITIZED = 'PHONE_SANITIZER' in os.environ     # freed memory is kept for a while
BAD_LINE = re.compile(r'Sanitizer|runtime error:|(?<!ANY)(?<!ANY )<0\+emerg')    # "ANY" lines describe the log itself

readings = {}                                   # by program and process id


def use(process):
    """The resources that the process uses, in the order of ROOM."""
    folder = '/proc/%d/' % process
    with open(folder + 'status') as file:
        status = dict(line.split(':', 1) for line in file)
    with open('/proc/net/unix') as file:
        packets = {'socket:[%s]' % fields[6] for fields in map(str.split, file) if fields[4] == '0005'}
    files = [os.path.basename(os.path.realpath(path)) for path in glob.glob(folder + 'fd/*')]
    connections = sum(file in packets for file in files)
    return int(status['RssAnon'].split()[0]) // 1024, int(status['Threads']), len(files) - connections, connections


def check_processes():
    """Call it while the phone is idle. If the last readings of a resource all exceed the first ones, that is a leak."""
    running = processes()
    if missing := set(PROGRAMS) - set(running):
        raise Fault('Not running: %s' % missing)
    for name, process in list(readings):
        if running.get(name) != process:
            del readings[name, process]
            if process not in killed:
                raise Fault('%s has crashed or exited' % name)
    for name, process in running.items():
        used = readings.setdefault((name, process), [])
        used.append(use(process))
        if len(used) < 10:
            continue
        for what, at_first, now, room in zip(ROOM, zip(*used[1:5]), zip(*used[-4:]), ROOM.values()):
            if min(now) > max(at_first) + room and not (SANITIZED and what == 'MB'):
                raise Fault('%s grows: %d %s, %d at first' % (name, min(now), what, max(at_first)))
    return ', '.join('%s %d MB %d threads %d files %d connections' % (name, *use(process))
                     for name, process in running.items())


def check_files():
    for path in glob.glob('/config/**', recursive=True):
        if path.endswith('.xml'):
            try:
                xml.etree.ElementTree.parse(path)
            except xml.etree.ElementTree.ParseError as error:
                raise Fault('%s: %s' % (path, error)) from error
        elif path.endswith(('.ini', '.cfg')):
            with open(path, encoding='utf-8', errors='replace') as file:
                for line in file:
                    if not re.match(r'\s*$|[#;]|\[[^]]+\]$|[^=]+=', line) or '\0' in line:
                        raise Fault('%s has the line %r' % (path, line))


def check_logs():
    if cores := glob.glob('/tmp/core*'):
        raise Fault('A process has crashed: %s' % cores)
    for path in glob.glob('/tmp/log/*.log'):
        with open(path, errors='replace') as file:
            if bad := next(filter(BAD_LINE.search, file), None):
                raise Fault('%s: %s' % (path, bad))
