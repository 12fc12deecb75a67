#!/usr/bin/python3
"""contact_images.py: draws the pictures that a contact can have into ../phone/resource.

All share one light, one set of colours and the size that the phone gives to pictures of the user's own."""
from icons import COMMON, PERSON, RESOURCE, at, draw

SIZE = 110
WHITE, INK, SKIN, TAN, BROWN = '#f7f4ee', '#2c3440', '#f3c9a8', '#d99e73', '#8d5a3b'


def picture(top, bottom, shapes):
    return SIZE, SIZE, f'''<linearGradient id="back" x2="0" y2="1"><stop stop-color="{top}"/><stop offset="1" stop-color="{bottom}"/>
        </linearGradient><clipPath id="edge"><rect width="110" height="110" rx="14"/></clipPath>
        <g clip-path="url(#edge)"><rect width="110" height="110" fill="url(#back)"/>{shapes}</g>'''


def silhouette(top, bottom):
    return picture(top, bottom, at(55, 67, 4.7, f'<g fill="{WHITE}" fill-opacity=".92">{PERSON}</g>'))


def person(skin, shirt, hair, behind='', shade='#000'):
    return f'''{behind}<path d="M12 112 C12 90 30 82 55 82 S98 90 98 112 Z" fill="{shirt}"/>
        <path d="M45 66 H65 V81 A10 9 0 0 1 45 81 Z" fill="{skin}"/><path d="M45 70 Q55 80 65 70 V75 Q55 84 45 75 Z" fill="{shade}" opacity=".12"/>
        <circle cx="35.5" cy="52" r="4.6" fill="{skin}"/><circle cx="74.5" cy="52" r="4.6" fill="{skin}"/>
        <path d="M36 44 A19 21 0 0 1 74 44 V54 A19 20 0 0 1 36 54 Z" fill="{skin}"/>{hair}'''


FACE = f'''<circle cx="48" cy="52" r="2" fill="{INK}"/><circle cx="62" cy="52" r="2" fill="{INK}"/>
    <path d="M49 61.5 Q55 66.5 61 61.5" fill="none" stroke="{INK}" stroke-width="2" stroke-linecap="round"/>'''
GLASSES = f'''<g fill="none" stroke="{INK}" stroke-width="1.8"><circle cx="47.4" cy="52" r="6.4"/><circle cx="62.6" cy="52" r="6.4"/>
    <path d="M53.8 51 Q55 50 56.2 51"/></g>'''

WOMAN = person(SKIN, '#e2574c', f'''{FACE}<path d="M34 52 C32 28 44 20 57 21 C72 22 78 34 76 52 C72 48 70 42 69 37 C60 41 46 42 41 38
    C40 44 38 49 34 52 Z" fill="#7a4528"/>''', '<path d="M30 82 C24 40 34 18 56 18 S86 40 80 82 Z" fill="#63361f"/>')
MAN = person(TAN, '#f7f4ee', f'''{FACE}<path d="M35 48 C31 30 40 20 56 20 C70 19 79 30 75 48 C72 44 72 40 71 37 C62 38 50 37 44 33 C41 37 38 42 35 48 Z"
    fill="#2f2622"/><path d="M44 83 L55 96 L66 83" fill="none" stroke="#c9d3dc" stroke-width="3" stroke-linejoin="round"/>''')
GRANDMOTHER = person(SKIN, '#8a7fd6', f'''{FACE}{GLASSES}<path d="M34 50 C30 30 42 22 55 22 S80 30 76 50 C72 44 68 38 55 36 C42 38 38 44 34 50 Z"
    fill="#e9e9ec"/>''', '<circle cx="55" cy="18" r="10" fill="#d5d7dd"/>')
GRANDFATHER = person(BROWN, '#3fb37c', f'''<path d="M35.4 48 C38 60 43 63 48 60 Q55 55 62 60 C67 63 72 60 74.6 48 C77 74 68 84 55 84 S33 74 35.4 48 Z"
    fill="#eceae6"/>
    <path d="M49 65 Q55 69 61 65" fill="none" stroke="{INK}" stroke-width="2" stroke-linecap="round"/><circle cx="48" cy="50" r="2" fill="{INK}"/>
    <circle cx="62" cy="50" r="2" fill="{INK}"/><path d="M35 48 C33 42 34 38 37 35 C38 40 37 44 35 48 Z M75 48 C77 42 76 38 73 35 C72 40 73 44 75 48 Z"
    fill="#eceae6"/>''')
CAT = f'''<path d="M20 112 C20 90 36 84 55 84 S90 90 90 112 Z" fill="#e08a3c"/>
    <path d="M26 62 L24 26 Q24 22 28 24 L45 35 Q55 32 65 35 L82 24 Q86 22 86 26 L84 62 C84 80 70 88 55 88 S26 80 26 62 Z" fill="#ee9f3a"/>
    <path d="M30 32 L42 39 L32 48 Z M80 32 L68 39 L78 48 Z" fill="#f6c9a4"/>
    <path d="M50 33.5 V43 M55 32.5 V45 M60 33.5 V43" stroke="#c9752a" stroke-width="3" stroke-linecap="round"/>
    <path d="M55 68 C47 66 39 72 42 79 C45 86 52 88 55 88 S65 86 68 79 C71 72 63 66 55 68 Z" fill="{WHITE}"/>
    <ellipse cx="42" cy="58" rx="4" ry="5" fill="{INK}"/><ellipse cx="68" cy="58" rx="4" ry="5" fill="{INK}"/>
    <circle cx="43.4" cy="56" r="1.3" fill="#fff"/><circle cx="69.4" cy="56" r="1.3" fill="#fff"/>
    <path d="M51 68.5 H59 L55 73 Z" fill="#d9705f"/><path d="M55 73 Q54 78 49 77 M55 73 Q56 78 61 77 M22 68 L35 70 M23 77 L35 75 M88 68 L75 70
    M87 77 L75 75" fill="none" stroke="{INK}" stroke-width="1.6" stroke-linecap="round"/>'''
DOG = f'''<path d="M18 112 C18 92 36 86 55 86 S92 92 92 112 Z" fill="#a8703f"/>
    <path d="M30 46 C30 30 42 24 55 24 S80 30 80 46 V64 C80 80 68 90 55 90 S30 80 30 64 Z" fill="#c48a52"/>
    <path d="M55 24 C60 30 61 42 60 54 H50 C49 42 50 30 55 24 Z" fill="{WHITE}"/>
    <path d="M34 30 C24 26 16 38 17 54 C18 68 26 72 30 66 C34 60 34 44 40 34 Z M76 30 C86 26 94 38 93 54 C92 68 84 72 80 66 C76 60 76 44 70 34 Z"
    fill="#7d4d2a"/><ellipse cx="55" cy="70" rx="17" ry="15" fill="{WHITE}"/>
    <circle cx="43" cy="52" r="3.6" fill="{INK}"/><circle cx="67" cy="52" r="3.6" fill="{INK}"/>
    <circle cx="44.2" cy="50.8" r="1.2" fill="#fff"/><circle cx="68.2" cy="50.8" r="1.2" fill="#fff"/>
    <path d="M50.5 77 H59.5 V83 A4.5 5 0 0 1 50.5 83 Z" fill="#e2574c"/>
    <path d="M55 66 V73 M55 73 Q53 78 46 76 M55 73 Q57 78 64 76" fill="none" stroke="{INK}" stroke-width="2" stroke-linecap="round"/>
    <rect x="48" y="59" width="14" height="9.5" rx="4.6" fill="{INK}"/>'''
HOUSE = f'''<circle cx="88" cy="22" r="9" fill="#fbe3a2"/><path d="M-5 92 Q30 74 60 84 T115 80 V115 H-5 Z" fill="#5fae7b"/>
    <rect x="70" y="26" width="9" height="20" fill="#8f4a3d"/><path d="M28 54 H82 V94 H28 Z" fill="{WHITE}"/><path d="M28 54 H82 V60 H28 Z" fill="#d9d3c8"/>
    <path d="M55 24 L91 54 A2.5 2.5 0 0 1 89 58 H21 A2.5 2.5 0 0 1 19 54 Z" fill="#d6604f"/>
    <path d="M60 94 V73 A7 7 0 0 1 74 73 V94 Z" fill="#5b7f9b"/><circle cx="70.6" cy="84" r="1.3" fill="{WHITE}"/>
    <rect x="35" y="66" width="17" height="15" rx="1.5" fill="#f4c25d"/><path d="M43.5 66 V81 M35 73.5 H52" stroke="{WHITE}" stroke-width="2"/>
    <path d="M-5 99 Q40 88 115 96 V115 H-5 Z" fill="#4a9a69"/>'''
COFFEE = f'''<ellipse cx="52" cy="93" rx="36" ry="6" fill="#000" opacity=".15"/><ellipse cx="52" cy="90" rx="34" ry="5.5" fill="{WHITE}"/>
    <path d="M74 54 H80 A11 11 0 0 1 80 76 H70" fill="none" stroke="{WHITE}" stroke-width="6"/>
    <path d="M26 48 H78 V62 C78 80 68 88 58 88 H46 C36 88 26 80 26 62 Z" fill="{WHITE}"/><ellipse cx="52" cy="48" rx="26" ry="6" fill="#e6dfd3"/>
    <ellipse cx="52" cy="49" rx="22" ry="4.4" fill="#6b4129"/><path d="M42 36 C37 30 47 26 42 18 M53 34 C48 27 58 22 53 13 M64 36 C59 30 69 26 64 18"
    fill="none" stroke="{WHITE}" stroke-opacity=".75" stroke-width="3.4" stroke-linecap="round"/>'''
FLOWER = '''<path d="M55 60 C57 80 54 95 52 115" fill="none" stroke="#3c8a5c" stroke-width="5"/>
    <path d="M54 92 C66 74 84 76 92 80 C84 94 68 98 54 92 Z" fill="#4ba36e"/><path d="M54 102 C44 84 28 84 18 88 C26 102 40 108 54 102 Z" fill="#3f9763"/>''' + \
    ''.join(f'<ellipse cx="55" cy="24" rx="9.5" ry="16" fill="{"#fff7ee" if turn % 60 else "#f4e7da"}" transform="rotate({turn} 55 46)"/>'
            for turn in (*range(0, 360, 60), *range(30, 360, 60))) + \
    '<circle cx="55" cy="46" r="11" fill="#f2b13f"/><circle cx="55" cy="46" r="6.5" fill="#dc8f2c"/>'
BOAT = f'''<circle cx="84" cy="28" r="11" fill="#fff1c9"/><path d="M-5 78 H115 V115 H-5 Z" fill="#2f6f9f"/>
    <path d="M53 16 C58 34 58 52 52 68 H22 C36 56 47 38 53 16 Z" fill="{WHITE}"/><path d="M57 26 C72 36 80 52 82 68 H57 Z" fill="#e2574c"/>
    <path d="M55 12 V76" stroke="#6a4630" stroke-width="3" stroke-linecap="round"/><path d="M18 74 H92 C90 86 84 92 76 92 H34 C26 92 20 86 18 74 Z" fill="#8a5536"/>
    <path d="M18 74 H92 L91 79 H19 Z" fill="#a96c47"/><path d="M-5 92 Q5 86 15 92 T35 92 T55 92 T75 92 T95 92 T115 92 V115 H-5 Z" fill="#3a86bb"/>
    <path d="M-5 102 Q5 97 15 102 T35 102 T55 102 T75 102 T95 102 T115 102 V115 H-5 Z" fill="#4a9fdc"/>'''

OWN = 'sysdata/contact-image/'
DEFAULT = silhouette('#5aa8de', '#2c6f9f')

PICTURES = {
    COMMON + 'contacts/default_contact_image': DEFAULT,
    'default/default_contact_image': DEFAULT,
    COMMON + 'contacts/default_photo': DEFAULT,
    OWN + 'Woman': picture('#f6d3a6', '#eeb27c', WOMAN),
    OWN + 'Man': picture('#8fc3e6', '#4f90bd', MAN),
    OWN + 'Grandmother': picture('#c6e2d0', '#83bda0', GRANDMOTHER),
    OWN + 'Grandfather': picture('#f3dfae', '#dfb768', GRANDFATHER),
    OWN + 'Cat': picture('#9fd2d6', '#5aa3ab', CAT),
    OWN + 'Dog': picture('#b9d8a4', '#7db070', DOG),
    OWN + 'House': picture('#7cc0e8', '#c5e6f2', HOUSE),
    OWN + 'Coffee': picture('#c98a62', '#96583a', COFFEE),
    OWN + 'Flower': picture('#86b8e0', '#b9dbe9', FLOWER),
    OWN + 'Boat': picture('#f3b487', '#f8dcb0', BOAT),
}

if __name__ == '__main__':
    for name, drawing in PICTURES.items():
        draw(RESOURCE / f'{name}.png', *drawing)
