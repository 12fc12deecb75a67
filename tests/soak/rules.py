"""What a user may rely on at any moment, on any screen, whatever has happened before. Each rule is a function that uses
the phone in its present state and raises a Fault if the phone breaks the rule."""
import os
import random
import re
import socket
import time
import xml.etree.ElementTree
import calls
import machine
import web
from phone import TIMEOUT_FACTOR, Fault, happens, key, record, recorded, sip, wait_for

SPEAKER, MICROPHONE = '/tmp/standin/speaker', '/tmp/standin/mic'
FAR_END_PORT = 20000
CALLS = '^sip < .* 0x40003 '


def handset_can_call_112():
    """Lifting the handset and 1 1 2 OK calls 112."""
    machine.need_network()
    calls.wander()
    page, begin = recorded('window'), len(record())
    for name in ('Prior', '1', '1', '2', 'Return'):
        key(name)
        time.sleep(.2)
        if page == 'CDlgXMLBrowser' and happens(CALLS, begin):
            return                              # the handset calls the chosen entry of a server's menu
    wait_for('112 is called', lambda: happens(CALLS + '.*"sip:112@|^state .*Network Unavailable', begin), 5)


def idle_phone_is_silent():
    """Without a call nothing sounds and no microphone is open: the sound device sleeps."""
    calls.wander()

    def sleeps():
        played = os.path.getsize(SPEAKER)
        time.sleep(1)
        return os.path.getsize(SPEAKER) == played
    wait_for('the sound device sleeps', sleeps, 15)


def call_is_seen_and_heard():
    """An incoming call is seen and heard, whatever page the phone shows."""
    calls.wander()
    wait_for('line 1 rings', lambda: web.save(
        'account-basic&acc=0', {'AccountAutoAnswerSwitch': 0, 'AccountRing': 'Resource:Ring1.wav'}))
    caller = str(random.randrange(10**5, 10**6))
    calls.be_called(caller)
    wait_for('the screen shows who calls',
             lambda: caller in recorded('talk') and recorded('window') in ('CDlgRingingUI', 'CDlgTalkingUI'), 5)
    played = os.path.getsize(SPEAKER)

    def is_heard():
        with open(SPEAKER, 'rb') as file:
            file.seek(played)
            return len(set(file.read())) > 3 or key('F12')      # F12 raises the volume, which may be 0
    wait_for('the phone rings', is_heard, 10)


def far_end_hears_what_the_screen_says():
    """The far end hears the user, unless the screen says that he is muted or the call on hold."""
    calls.wander()
    calls.talk()
    for _ in range(random.randrange(5)):
        key(random.choice(['F7', 'ctrl+h', 'F10', 'ctrl+e', 'Prior', 'Next']))

    def is_as_shown():
        state = recorded('state')
        talks = state.startswith('Talking') and 'Muted' not in state
        return far_end_hears() == talks or recorded('window') != 'CDlgTalkingUI'        # a key press has ended the call
    wait_for('the far end hears what the screen says', is_as_shown, 5)


def hanging_up_leaves_no_call():
    """When the user has ended all calls that he sees, nobody is left at the far end."""
    calls.wander()
    sip('late', 'transfer', 0)                  # else a transferred caller stays until the server answers
    begin = len(record())
    calls.talk()
    for _ in range(random.randrange(8)):
        random.choice([calls.soft_key, calls.any_key, calls.incoming])()
    calls.hang_up()
    # Calls of type 0 have no voice: they tell the server a setting and end by themselves.
    placed = [line.split()[4] for line in record()[begin:] if re.match(CALLS + r'\d+ [^0]', line)]
    wait_for('no call is left at the far end',
             lambda: not any(sip('hold', call, 0) == '1' for call in calls.calls + placed), 5)


def far_end_hears():
    """Whether the far end gets sound within .3 s. The user hums; in silence all samples are equal."""
    with socket.socket(socket.AF_PACKET, socket.SOCK_DGRAM, socket.htons(0x800)) as wire:
        end = time.time() + .3
        while (left := end - time.time()) > 0:
            wire.settimeout(left)
            try:
                packet = wire.recv(65536)
            except TimeoutError:
                break
            port, samples = int.from_bytes(packet[22:24], 'big'), packet[40:]
            if port == FAR_END_PORT and len(samples) >= 80 and len(set(samples)) > 3:
                return True
    return False


def idle_pages_do_not_reload():
    """While nothing happens, no page reloads."""
    calls.wander()

    def rests():
        begin, used = len(record()), machine.processor_time('phoneui')
        time.sleep(1)
        return not happens('^page ', begin) and machine.processor_time('phoneui') - used < .1 * TIMEOUT_FACTOR
    wait_for('phoneui rests', rests, 15)


def every_line_key_works():
    """Each stored line key can be found by turning the pages, and pressed."""
    calls.go_idle()
    keys = xml.etree.ElementTree.parse('/config/data/linekey.xml').iter('item')
    stored = sum(item.get('type') != '0' for item in keys)
    pages = []
    while (page := recorded('linekeys')) not in pages:          # its number, then the labels
        pages.append(page)
        if page.endswith('|More'):
            key('ctrl+0')
            wait_for('the line keys turn their page', lambda: recorded('linekeys') != page, 5)
    seen = [label for page in pages for label in page.split(' ', 1)[1].split('|') if label not in ('', 'More')]
    if len(seen) < stored:
        raise Fault('%d line keys are stored, but only these are shown: %s' % (stored, seen))
    place = random.choice([place for place, label in enumerate(page.split(' ', 1)[1].split('|'), 1) if label])
    begin = len(record())
    key('ctrl+%d' % (place % 10))
    wait_for('line key %d does something' % place,
             lambda: happens('^(window|box|linekeys|softkeys|status|sip|keylamp -1 %d) ' % (place - 1), begin), 5)


def stored_data_survives_a_kill():
    """What was stored is there after a kill: a name, a call, a text message."""
    calls.end()
    name, caller, text = ('%s%d' % (word, random.randrange(10**6)) for word in ('Office ', '7', 'Lunch at '))
    wait_for('a name is saved', lambda: web.save_label(name))
    calls.be_called(caller)
    sip('hangup', 'last')
    sip('sms', 0, 210, text)

    def is_stored():
        return (name in read('/config/user/voip/sipAccount0.cfg') and caller in read('/config/data/call_data.xml') and
                text in read('/config/data/text_message_list.xml'))
    wait_for('%s, %s and %s are stored' % (name, caller, text), is_stored, 10)
    begin = len(record())
    machine.kill('phoneui', 'webhost')
    wait_for('phoneui runs again', lambda: happens('^window ', begin))
    if not is_stored():
        raise Fault('%s, %s or %s is gone after a kill' % (name, caller, text))


def read(path):
    with open(path, encoding='utf-8', errors='replace') as file:
        return file.read()


def prepare():
    """Simulates a user who hums, and a loudspeaker that records what it plays."""
    wave = (0, 5600, 8000, 5600, 0, -5600, -8000, -5600)
    with open(MICROPHONE, 'wb') as file:
        file.write(b''.join(level.to_bytes(2, 'little', signed=True) for level in wave))
    open(SPEAKER, 'w').close()
