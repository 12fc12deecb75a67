"""What happens to the phone as a machine: its network changes, its processes are killed."""
import configparser
import glob
import os
import random
import re
import signal
import subprocess
import time
from phone import note, recorded, sip, wait_for

PROGRAMS = ('phoneui', 'mediaengine', 'webhost', 'sipclient', 'netkeeper')
STATE = '/tmp/standin/state.ini'

killed = set()


def processes():
    """Each program that runs, with its process id."""
    found = {}
    for folder in glob.glob('/proc/[0-9]*'):
        try:
            with open(folder + '/cmdline') as file:
                name = os.path.basename(file.read().split('\0')[0])
        except OSError:
            continue
        if name in PROGRAMS:
            found[name] = int(folder[6:])
    return found


def kill(*names):
    """Kills these programs, or a random one."""
    running = processes()
    for name in names or [random.choice(list(running))]:
        note('kill ' + name)
        killed.add(running[name])
        os.kill(running[name], signal.SIGKILL)


def processor_time(program):
    """CPU seconds that the program has used."""
    with open('/proc/%d/stat' % processes()[program]) as file:
        fields = file.read().rsplit(') ', 1)[1].split()
    return (int(fields[11]) + int(fields[12])) / os.sysconf('SC_CLK_TCK')


def plug(link):
    """Plugs the network cable in (1) or out (0)."""
    note('cable %d' % link)
    state = configparser.ConfigParser(strict=False, interpolation=None)
    state.optionxform = str
    state.read(STATE)
    state.read_dict({'network': {'link': link}})
    with open(STATE + '.new', 'w') as file:
        state.write(file)
    os.replace(STATE + '.new', STATE)


def lease(reason='bound'):
    """Simulates an event of the DHCP client."""
    address = '10.0.0.%d' % random.randrange(2, 250)
    note('lease %s %s' % (reason, address))
    subprocess.run(['netkeeper', reason], stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL, timeout=30,
                   env=dict(os.environ, ip=address, subnet='255.255.255.0', router='10.0.0.1', dns='10.0.0.1'))


def connect():
    """Plugs the cable in and assigns an address. True when the phone has noticed."""
    if 'netkeeper' not in processes():
        with open('/tmp/log/netkeeper.log', 'a') as log:
            subprocess.Popen(['netkeeper'], stdout=log, stderr=log)
        time.sleep(2)
    plug(1)
    lease()
    return not re.search('Network Unavailable|Cable Disconnect', recorded('status'))


def need_network():
    """Without a cable all calls end after some seconds."""
    wait_for('the phone has a network', connect)


def network():
    random.choice([lambda: plug(random.choice([0, 1])), lease, lambda: lease('deconfig'), lambda: lease('leasefail'),
                   lambda: sip('event', random.choice(['0x2005', '0x2006', '0x2007', '0x2008']), 0, 0)])()
