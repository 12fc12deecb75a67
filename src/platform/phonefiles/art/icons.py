#!/usr/bin/python3
"""icons.py: draws the phone's icons into ../phone/resource.

Every symbol is a stencil on a grid of 24 by 24: what is white shows in the icon's colour, what is black is cut out.
So one symbol serves on a row, on a tile and on a badge. The colours are those of the phone's screens."""
from pathlib import Path
from subprocess import run

RESOURCE = Path(__file__).resolve().parent.parent / 'phone/resource'
COMMON = 'theme/M52Image/common/'

BLUE, GREEN, ORANGE, RED = '#4a9fdc', '#3fb37c', '#ee9f3a', '#e2574c'
VIOLET, SLATE = '#8a7fd6', '#6d7f91'
QUIET, LINE, BUTTON, ROW = '#93a1af', '#333d48', '#2a323b', '#213445'

STYLE = '''
    .line { fill: none; stroke: #fff; stroke-width: 2; stroke-linecap: round; stroke-linejoin: round }
    .cut { fill: #000; stroke: none }
    .cutline { fill: none; stroke: #000; stroke-width: 1.7; stroke-linecap: round; stroke-linejoin: round }'''


def at(x, y, scale, shape, turn=0):
    return f'<g transform="translate({x} {y}) rotate({turn}) scale({scale})">{shape}</g>'


# Parts that several symbols share, around their own middle.
RECEIVER = '''<path d="M-10.5 1.6 C-10.5 -3.4 -5 -5.4 0 -5.4 S10.5 -3.4 10.5 1.6 V3.4 C10.5 4.8 9.4 5.6 8.1 5.4 L5.3 4.9
    C4.2 4.7 3.6 3.9 3.6 2.9 V.6 C2.5 .2 1.3 0 0 0 S-2.5 .2 -3.6 .6 V2.9 C-3.6 3.9 -4.2 4.7 -5.3 4.9 L-8.1 5.4
    C-9.4 5.6 -10.5 4.8 -10.5 3.4 Z"/>'''
PERSON = '''<circle cy="-4.6" r="4.4"/><path d="M-8 9 V7.6 C-8 3.6 -4 1.6 0 1.6 S8 3.6 8 7.6 V9 C8 9.6 7.6 10 7 10 H-7
    C-7.6 10 -8 9.6 -8 9 Z"/>'''
BOOK = '''<rect x="4.5" y="2" width="16.5" height="20" rx="2.6"/><path class="line" d="M3.4 7.2 H5 M3.4 12 H5 M3.4 16.8 H5"/>
    <path class="cutline" stroke-width="1.2" d="M7.6 3 V21"/>'''
ENVELOPE = '''<rect x="2" y="4.6" width="20" height="14.8" rx="2.4"/><path class="cutline" d="M3.4 7 L12 13.4 L20.6 7"/>'''
CLOCK = '<circle r="5"/><path class="cutline" stroke-width="1.5" d="M0 -2.9 V0 L2 1.3"/>'
CHECK = '<path class="line" d="M-3.6 .2 L-1 2.8 L4 -2.8"/>'


def call(mark):                                 # a receiver with a mark in its free corner
    return at(10, 14, 0.98, RECEIVER, -135) + mark


def letter(mark):                               # an envelope with a mark on its lower right corner
    return f'<g transform="translate(-1 -2)">{ENVELOPE}</g><circle class="cut" cx="17.6" cy="17.4" r="6.2"/>{mark}'


SYMBOLS = {
    'person': at(12, 12, 1, PERSON),
    'people': at(16.6, 10.4, .78, PERSON) + at(8.8, 13, 1.12, PERSON.replace('<circle', '<circle class="cut"')
              .replace('<path', '<path class="cut"')) + at(8.8, 13, .9, PERSON),
    'person talking': at(9, 14, .84, PERSON) + '''<path d="M15.6 1.6 H20.6 A2.4 2.4 0 0 1 23 4 V7 A2.4 2.4 0 0 1 20.6 9.4
        H17.6 L15 11.8 V9.3 A2.4 2.4 0 0 1 13.2 7 V4 A2.4 2.4 0 0 1 15.6 1.6 Z"/>''',
    'contacts': BOOK + at(14.2, 12, .5, PERSON.replace('<circle', '<circle class="cut"').replace('<path', '<path class="cut"')),
    'remote book': BOOK + '<path class="cutline" d="M12.4 9 L9.8 12 L12.4 15 M16 9 L18.6 12 L16 15"/>',
    'company': '''<path d="M4 4 A2 2 0 0 1 6 2 H13 A2 2 0 0 1 15 4 V9 H19 A2 2 0 0 1 21 11 V22 H4 Z"/>
        <path class="cutline" stroke-width="2" d="M7.4 6.2 H7.5 M11.5 6.2 H11.6 M7.4 10.2 H7.5 M11.5 10.2 H11.6 M7.4 14.2 H7.5
        M11.5 14.2 H11.6 M17.9 13 H18 M17.9 17 H18"/><rect class="cut" x="8" y="17.6" width="3" height="5"/>''',
    'tree': '''<rect x="8.2" y="1.8" width="7.6" height="6.2" rx="1.6"/><rect x="1.4" y="16" width="7.6" height="6.2" rx="1.6"/>
        <rect x="15" y="16" width="7.6" height="6.2" rx="1.6"/>
        <path class="line" stroke-width="1.8" d="M12 8 V12 M5.2 16 V12 H18.8 V16"/>''',
    'calls': call('<path class="line" d="M13.4 3.4 H21.6 M15.8 7.4 H21.6 M18.2 11.4 H21.6"/>'),
    'network calls': call('''<path d="M14.6 10.2 A3.1 3.1 0 0 1 14.4 4 A4 4 0 0 1 21.4 4.8 A2.75 2.75 0 0 1 20.8 10.2 Z"/>'''),
    'call forward': call('<path class="line" d="M13 5.4 H21.6 M18.2 2 L21.6 5.4 L18.2 8.8"/>'),
    'call waiting': call(at(17.4, 6.4, 1, CLOCK)),
    'call answered': call(at(17.6, 5.8, 1.05, CHECK)),
    'call out': call('<path class="line" d="M14 9.8 L21.2 2.6 M15.4 2.6 H21.2 V8.4"/>'),
    'call in': call('<path class="line" d="M21.2 2.6 L14 9.8 M19.8 9.8 H14 V4"/>'),
    'call missed': call('<path class="line" d="M14.6 3 L20.8 9.2 M20.8 3 L14.6 9.2"/>'),
    'keys': ''.join(f'<rect x="{x}" y="{y}" width="5.6" height="5.6" rx="1.5"/>' for x in (2, 9.2, 16.4) for y in (2, 9.2, 16.4)),
    'do not disturb': '<circle cx="12" cy="12" r="10"/><path class="cutline" style="stroke-width:3" d="M7.4 12 H16.6"/>',
    'bar': '<path class="line" style="stroke-width:3.6" d="M5 12 H19"/>',
    'loudspeaker': '''<path d="M2 9.6 A1.4 1.4 0 0 1 3.4 8.2 H7 L12.2 3.8 A.9 .9 0 0 1 13.7 4.5 V19.5 A.9 .9 0 0 1 12.2 20.2
        L7 15.8 H3.4 A1.4 1.4 0 0 1 2 14.4 Z"/><path class="line" d="M17 8.8 A4.6 4.6 0 0 1 17 15.2 M19.8 5.8 A9 9 0 0 1 19.8 18.2"/>''',
    'hidden': '''<path d="M6.2 9.4 L7.6 3.6 A1.6 1.6 0 0 1 9.6 2.4 L12 3.1 L14.4 2.4 A1.6 1.6 0 0 1 16.4 3.6 L17.8 9.4 Z"/>
        <path class="line" d="M2.6 11.2 H21.4"/><circle class="line" cx="7" cy="17.4" r="3.4"/><circle class="line" cx="17" cy="17.4" r="3.4"/>
        <path class="line" d="M10.4 16.6 Q12 15.6 13.6 16.6"/>''',
    'gear': ''.join(f'<rect x="-2.2" y="-10.6" width="4.4" height="6" rx="1.3" transform="translate(12 12) rotate({turn})"/>'
                    for turn in range(0, 360, 45)) + '<circle cx="12" cy="12" r="7.6"/><circle class="cut" cx="12" cy="12" r="3.2"/>',
    'letter': ENVELOPE,
    'letter new': f'''<g transform="translate(-1 1)">{ENVELOPE}</g><circle class="cut" cx="19.6" cy="5.6" r="5.4"/>
        <circle cx="19.6" cy="5.6" r="3.6"/>''',
    'letter open': '''<path d="M2 10.4 A2 2 0 0 1 2.9 8.7 L10.9 3.5 A2 2 0 0 1 13.1 3.5 L21.1 8.7 A2 2 0 0 1 22 10.4 V19 A2.4 2.4 0 0 1
        19.6 21.4 H4.4 A2.4 2.4 0 0 1 2 19 Z"/><path class="cutline" d="M3.6 11.2 L12 16.6 L20.4 11.2"/>''',
    'letter draft': letter('''<path d="M12.6 22.6 L13.7 18.2 L19.6 12.3 A1.5 1.5 0 0 1 21.7 12.3 L22.9 13.5 A1.5 1.5 0 0 1 22.9 15.6
        L17 21.5 Z"/><path class="cutline" style="stroke-width:1" d="M18 13.8 L21.4 17.2"/>'''),
    'letter leaving': letter('<path class="line" d="M17.6 21.6 V13.6 M14.2 17 L17.6 13.6 L21 17"/>'),
    'letter sent': letter(at(17.6, 17.4, 1.05, CHECK)),
    'information': '<circle cx="12" cy="5.4" r="1.9"/><path class="line" style="stroke-width:3.2" d="M12 11 V19"/>',
    'exclamation': '<circle cx="12" cy="19" r="1.7"/><path class="line" style="stroke-width:3" d="M12 8.6 V14.4"/>',
    'tape': '''<circle class="line" cx="6.6" cy="11.4" r="4.2"/><circle class="line" cx="17.4" cy="11.4" r="4.2"/>
        <path class="line" d="M6.6 15.6 H17.4"/>''',
    'globe': '''<circle class="line" cx="12" cy="12" r="9.4"/><ellipse class="line" cx="12" cy="12" rx="4.2" ry="9.4"/>
        <path class="line" d="M2.8 12 H21.2"/>''',
    'clock': '<circle cx="12" cy="12" r="10.4"/><path class="cutline" style="stroke-width:2.2" d="M12 6 V12.2 L16.2 14.8"/>',
    'screen': '<rect x="1.6" y="3.4" width="20.8" height="13.8" rx="2.4"/><path class="line" d="M12 17 V20.6 M7.6 20.8 H16.4"/>',
    'picture': '''<rect x="1.8" y="3.6" width="20.4" height="16.8" rx="2.6"/><circle class="cut" cx="7.6" cy="9" r="2"/>
        <path class="cut" d="M4.4 17.8 L9.4 12.4 L12.4 15.4 L16 10.8 L20 17.8 Z"/>''',
    'bell': '''<path d="M12 2 C8 2 5.8 5 5.8 8.8 V13.4 L3.6 16.6 A.9 .9 0 0 0 4.4 18 H19.6 A.9 .9 0 0 0 20.4 16.6 L18.2 13.4 V8.8
        C18.2 5 16 2 12 2 Z"/><path d="M9.2 19.4 H14.8 A2.8 2.8 0 0 1 9.2 19.4 Z"/>''',
    'bluetooth': '<path class="line" d="M6.6 7.4 L17.2 16.4 L12 21.4 V2.6 L17.2 7.6 L6.6 16.6"/>',
    'plug': '''<path d="M5.4 8.4 H18.6 V12.4 A6.6 6.6 0 0 1 5.4 12.4 Z"/><path class="line" style="stroke-width:2.4" d="M9 3 V7 M15 3 V7
        M12 18 V22"/>''',
    'lock': '''<rect x="4" y="10.4" width="16" height="11.4" rx="2.6"/><circle class="cut" cx="12" cy="16" r="1.9"/>
        <path class="line" d="M7.8 10.4 V7.2 A4.2 4.2 0 0 1 16.2 7.2 V10.4"/>''',
    'download': '<path class="line" style="stroke-width:2.4" d="M12 2.8 V14.4 M7 9.8 L12 14.6 L17 9.8 M3.4 17.4 V20.6 H20.6 V17.4"/>',
    'restart': '<path class="line" style="stroke-width:2.4" d="M17.8 5.4 A9 9 0 1 0 21 12 M18.4 1.6 V5.8 H14.2"/>',
    'camera': '<rect x="1.6" y="5.4" width="14.8" height="13.2" rx="2.6"/><path d="M17.6 10.4 L22.4 7 V17 L17.6 13.6 Z"/>',
    'star': '<path d="M12 1.8 L15.1 8.4 L22.2 9.3 L17 14.3 L18.4 21.4 L12 17.9 L5.6 21.4 L7 14.3 L1.8 9.3 L8.9 8.4 Z"/>',
    'call': at(12, 12, 1.05, RECEIVER, -135),
    'redial': call('<path class="line" d="M20.2 3.4 A4 4 0 1 0 21.6 7.6 M20.6 .8 V3.8 H17.6"/>'),
    'headset': '''<path class="line" style="stroke-width:2.2" d="M4 14 V11.6 A8 8 0 0 1 20 11.6 V14 M19.4 18 C19.4 20.6 17 21.4 13.6 21.4"/>
        <rect x="2.4" y="12.2" width="5" height="7.4" rx="2"/><rect x="16.6" y="12.2" width="5" height="7.4" rx="2"/>''',
    'hold': '<rect x="5.4" y="4" width="4.4" height="16" rx="1.4"/><rect x="14.2" y="4" width="4.4" height="16" rx="1.4"/>',
    'down': '<path class="line" style="stroke-width:3" d="M4.5 8.5 L12 16 L19.5 8.5"/>',
    'up': '<path class="line" style="stroke-width:3" d="M4.5 15.5 L12 8 L19.5 15.5"/>',
}


def symbol(name, colour, x, y, size):
    key = name.replace(' ', '-')
    return f'''<mask id="{key}" maskUnits="userSpaceOnUse" x="0" y="0" width="24" height="24"><g fill="#fff">{SYMBOLS[name]}</g></mask>
        <g transform="translate({x} {y}) scale({size / 24})"><rect width="24" height="24" fill="{colour}" mask="url(#{key})"/></g>'''


def box(width, height, radius, colour, inset=0, more=''):
    return f'''<rect x="{inset}" y="{inset}" width="{width - 2 * inset}" height="{height - 2 * inset}" rx="{radius}"
        fill="{colour}" {more}/>'''


# Each kind of icon: its size and what it shows.

def plain(name, colour, size=64):
    return size, size, symbol(name, colour, size / 16, size / 16, size * 7 / 8)


def tile(name, colour):
    return 64, 64, f'''<linearGradient id="light" x2="0" y2="1"><stop stop-color="#fff" stop-opacity=".08"/>
        <stop offset="1" stop-color="#000" stop-opacity=".14"/></linearGradient>''' \
        + box(64, 64, 15, colour, 2) + box(64, 64, 15, 'url(#light)', 2) + symbol(name, '#fff', 13, 13, 38)


def badge(name, colour, size=20):
    return 32, 32, f'<circle cx="16" cy="16" r="15" fill="{colour}"/>' + symbol(name, '#fff', 16 - size / 2, 16 - size / 2, size)


def radio(on):
    ring = f'<circle cx="10" cy="10" r="8" fill="#20272f" stroke="{BLUE if on else QUIET}" stroke-width="2"/>'
    dot = f'<circle cx="10" cy="10" r="4.4" fill="{BLUE}"/>' if on else ''
    return 60, 60, f'<g transform="scale(3)">{ring}{dot}</g>'


ICONS = {
    COMMON + 'arrows/combox_icon': plain('down', QUIET, 16),
    COMMON + 'arrows/scroll_up': plain('up', QUIET, 16),
    COMMON + 'arrows/scroll_down': plain('down', QUIET, 16),
    COMMON + 'scroll/scroll_bar': (6, 198, box(6, 198, 3, BUTTON)),
    COMMON + 'scroll/scroll_block': (6, 48, box(6, 48, 3, QUIET)),
    COMMON + 'widget/option_background': (240, 33, box(240, 33, 5, BUTTON)),
    COMMON + 'widget/option_selected': (240, 33, box(240, 33, 5, ROW) + f'<rect y="6" width="3" height="21" rx="1.5" fill="{BLUE}"/>'),
    COMMON + 'widget/radio_on': radio(True),
    COMMON + 'widget/radio_off': radio(False),

    COMMON + 'menu/menu_cover': (80, 80, box(80, 80, 20, BLUE, 1, f'fill-opacity=".22" stroke="{BLUE}" stroke-width="2"')),
    COMMON + 'menu/menu_local_directory': tile('contacts', BLUE),
    COMMON + 'menu/menu_xmlphonebook': tile('remote book', BLUE),
    COMMON + 'menu/menu_broadsoft_directory': tile('company', BLUE),
    COMMON + 'menu/menu_ldap_phonebook': tile('tree', BLUE),
    COMMON + 'menu/menu_uc_contact': tile('person talking', BLUE),
    COMMON + 'menu/menu_local_call_log': tile('calls', GREEN),
    COMMON + 'menu/menu_broadsoft_call_log': tile('network calls', GREEN),
    COMMON + 'menu/menu_call_forward': tile('call forward', ORANGE),
    COMMON + 'menu/menu_call_waiting': tile('call waiting', VIOLET),
    COMMON + 'menu/menu_aa': tile('call answered', VIOLET),
    COMMON + 'menu/menu_intercom': tile('loudspeaker', VIOLET),
    COMMON + 'menu/menu_anonymous': tile('hidden', VIOLET),
    COMMON + 'menu/menu_dnd': tile('do not disturb', RED),
    COMMON + 'menu/menu_dss': tile('keys', SLATE),
    COMMON + 'menu/menu_advanced': tile('gear', SLATE),

    COMMON + 'menu/features': tile('call', VIOLET),
    COMMON + 'menu/messages': tile('letter', ORANGE),
    COMMON + 'menu/voicemail': tile('tape', ORANGE),
    COMMON + 'menu/redial': tile('redial', VIOLET),
    COMMON + 'menu/star': tile('star', ORANGE),
    COMMON + 'menu/status': tile('information', BLUE),
    COMMON + 'menu/account': tile('person', BLUE),
    COMMON + 'menu/language': tile('globe', GREEN),
    COMMON + 'menu/date_time': tile('clock', GREEN),
    COMMON + 'menu/display': tile('screen', GREEN),
    COMMON + 'menu/picture': tile('picture', GREEN),
    COMMON + 'menu/sound': tile('bell', VIOLET),
    COMMON + 'menu/bluetooth': tile('bluetooth', BLUE),
    COMMON + 'menu/headset': tile('headset', GREEN),
    COMMON + 'menu/network': tile('plug', SLATE),
    COMMON + 'menu/lock': tile('lock', RED),
    COMMON + 'menu/update': tile('download', SLATE),
    COMMON + 'menu/restart': tile('restart', SLATE),
    COMMON + 'menu/camera': tile('camera', SLATE),

    COMMON + 'general/message_in_unread': plain('letter new', BLUE),
    COMMON + 'general/message_in_read': plain('letter open', QUIET),
    COMMON + 'general/message_out_draft': plain('letter draft', ORANGE),
    COMMON + 'general/message_out_sending': plain('letter leaving', BLUE),
    COMMON + 'general/message_out_sent': plain('letter sent', GREEN),

    COMMON + 'icon/hold': plain('hold', ORANGE),
    COMMON + 'icon/voicemail': plain('tape', ORANGE),
    COMMON + 'icon/call_out': plain('call out', BLUE),
    COMMON + 'icon/call_in': plain('call in', GREEN),
    COMMON + 'icon/missedcall_big': plain('call missed', RED),
    COMMON + 'icon/forward_big': plain('call forward', ORANGE),

    COMMON + 'contacts/contact_icon': plain('person', BLUE),
    COMMON + 'contacts/contact_group': plain('people', BLUE),

    # Shown on the light pages of the XML browser and on the dark idle screen.
    'xml_pic/FWD-Icon': badge('call forward', ORANGE),
    'xml_pic/DND': badge('bar', RED),
    'xml_pic/TextMessage': badge('letter', BLUE, 19),
    'xml_pic/note': badge('information', SLATE),
    'xml_pic/warning': (32, 32, f'''<path d="M16 4.4 L28.6 27 H3.4 Z" fill="{ORANGE}" stroke="{ORANGE}" stroke-width="4"
        stroke-linejoin="round"/>''' + symbol('exclamation', '#fff', 4, 3.4, 24)),
}


def draw(path, width, height, shapes):
    path.parent.mkdir(parents=True, exist_ok=True)
    svg = f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}"><style>{STYLE}</style>{shapes}</svg>'
    run(['rsvg-convert', '-o', path], input=svg.encode(), check=True)


if __name__ == '__main__':
    for icon, picture in ICONS.items():
        draw(RESOURCE / f'{icon}.png', *picture)
