"""Random calls, keys and events of the far end."""
import random
import re
import time
import machine
import web
from phone import key, recorded, sip, wait_for

KEYS = ('0 1 2 5 9 numbersign Return Escape BackSpace Up Down Left Right Prior Next F5 F7 F8 F9 F10 F11 F12 '
        'ctrl+h ctrl+j ctrl+e ctrl+1 ctrl+2 ctrl+3 ctrl+4 ctrl+5 ctrl+6 ctrl+7 ctrl+8 ctrl+9 ctrl+0').split()
AVOIDED_PAGES = ('restart', 'password', 'key_lock', 'web_server')                # of the menus: they lock this test out
LATE = 'call answer hold transfer conference seize'.split()                     # requests that servers answer late
SIP_EVENTS = ['0xA0%03x' % n for n in (3, 5, 6, 7, 8, 9, 0xA, 0xB, 0xC, 0xE, 0x15, 0x1C, 0x1D, 0x46)]

calls = []


def begin(*words):
    """True when the phone takes the call."""
    call = sip(*words)
    taken = call.isdigit() and call != '0'
    if taken:
        calls.append(call)
    return taken


def number():
    return random.randrange(1000, 1050)


def incoming():
    begin('in', random.randrange(6), number(), random.choice(['Anna', 'Bert', '']), *random.choice([[]] * 9 + [['0']]))


def far_end():
    call = random.choice(calls[-8:] + ['last'])
    random.choice([lambda: sip('answer', call), lambda: sip('hangup', call), lambda: sip('fail', call, 486, 'Busy'),
                   lambda: sip('hold', call, random.choice([0, 1])), lambda: begin('refer', call, number(), 'Dora')])()


def press(name):
    """Presses any key, but leaves pages that could restart or lock the phone."""
    leaves = recorded('window') in AVOIDED_PAGES or 'Restart' in recorded('softkeys')
    key('Escape' if leaves else name)


def soft_key():
    places = [i for i, label in enumerate(recorded('softkeys').split('|'), 1) if label]
    if places:
        press('F%d' % random.choice(places))


def any_key():
    press(random.choice(KEYS))


def event():
    call = random.choice(calls + ['0'])
    random.choice([lambda: sip('set', 'out', random.choice(['ring', 'answer', '486 Busy Here'])),
                   lambda: sip('set', 'transfer', random.choice([0, 1])),
                   lambda: sip('late', random.choice(LATE), random.choice([0, .3, 3, 30, 'never'])),
                   lambda: sip('event', '0xA0040', random.randrange(6), 1, number()),
                   lambda: sip('event', random.choice(SIP_EVENTS), call, random.randrange(4), 'x')])()


def choose(label):
    """Presses the soft key with this label, else Escape."""
    labels = recorded('softkeys').split('|')
    key('F%d' % (labels.index(label) + 1) if label in labels else 'Escape')


def hang_up():
    """Ends all calls with the phone's own keys, until it shows the page below them again."""
    since = time.time()

    def have_ended():
        nonlocal since
        if re.match('CDlg(?!Idle|XML|Start)', recorded('window')):
            choose('End Call')
            time.sleep(.6)                      # the phone ignores faster presses
            since = time.time()
        return time.time() - since > .8         # a call that a server's page has placed comes .5 s after its beep
    key('Next')
    wait_for('the calls end', have_ended, 20)   # up to six; after each one the phone ignores "Reject" for 2 s


def end():
    """Ends all calls, first from the far end."""
    while sip('hangup', 'last') == '1':
        pass
    calls.clear()
    hang_up()                                   # calls that the far end no longer knows


def go_idle():
    """Goes to the idle screen and closes its notices."""
    end()
    wait_for('the idle screen', lambda: recorded('window') == 'CDlgIdleScreen' and
             not recorded('softkeys').endswith('Close') or choose('Discard'), 10)


def wander():
    """Ends all calls. The phone stays on its page or goes to a random page of the menus."""
    end()
    if random.random() < .3:
        return
    go_idle()
    choose('Menu')
    for _ in range(random.randrange(1, 5)):
        for _ in range(random.randrange(10)):
            press('Down')
        press(random.choice(['Return'] * 5 + ['F2', 'F3', 'F4', '7']))
    end()                                       # a call that a press on a contact or in the call log has placed


def be_called(caller):
    machine.need_network()
    wait_for('a call is taken', lambda: web.accept_calls() and begin('in', 0, caller))


def talk():
    """The phone answers an incoming call, whatever page it shows."""
    be_called(random.randrange(10**5, 10**6))  # a new number, since random key presses may have blocked others

    def is_answered():                          # also true if a server's page has placed a call
        labels = recorded('softkeys').split('|')
        return recorded('window') == 'CDlgTalkingUI' or (
            'Answer' in labels and key('F%d' % (labels.index('Answer') + 1)))
    wait_for('it is answered', is_answered, 10)


def come_to_rest():
    """True when the phone is idle, and rings for a call to line 1."""
    sip('set', 'out', 'ring')
    sip('set', 'transfer', 1)
    sip('late', 'all', 0)
    go_idle()
    if not begin('in', 0, 1000):
        return False
    end()
    return True
