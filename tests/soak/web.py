"""A browser that reads the phone's web pages and saves some of them with random values."""
import html
import html.parser
import http.client
import random
import re
import urllib.error
import urllib.parse
import urllib.request
import machine
from phone import Fault, note

SAVED = ['account-register&acc=%d', 'account-basic&acc=%d', 'dsskey&model=1', 'dsskey&model=2', 'contactsbasic',
         'features-forward', 'features-general']
VALUES = ['', '0', '1', '5', '202', 'Anna', 'Zoë 電話', '127.0.0.1', 'http://127.0.0.1:8099/1', '-1', '99999999999999999999',
          '%s%n%x', '"><script>alert(1)</script>', "'; reboot #", '../../etc/passwd', 'a\r\n[b]\r\nc = 1', 'x' * 5000, '&amp;<']
AVOIDED = ('Keypad Lock', 'HotDesking', 'startwise')           # keys that lock this test out


class Forms(html.parser.HTMLParser):
    """The forms of a page, each a pair of address and fields, each field a name with its value and its choices."""

    def __init__(self, text):
        super().__init__()
        self.forms, self._actions, self._dialog, self._select = [], {}, '', None
        self.feed(text)
        self.forms = [(self._actions.get(action, action), fields) for action, fields in self.forms]

    def handle_starttag(self, tag, pairs):
        has = dict(pairs)
        if 'data-open' in has:                  # the button that opens a dialog knows where its form goes
            self._actions[has['data-open']] = has.get('data-action', '')
        if tag == 'dialog':
            self._dialog = has.get('id', '')
        elif tag == 'form':
            self.forms.append((has.get('action', self._dialog), {}))
        elif tag == 'option' and self._select is not None:
            self._select[1].append(has.get('value', ''))
            if 'selected' in has:
                self._select[0] = has.get('value', '')
        elif self.forms and has.get('name') and 'disabled' not in has:
            self._field(tag, has)

    def _field(self, tag, has):
        kind, choices = has.get('type', 'text'), []
        if kind == 'file' or tag == 'button' or kind == 'radio' and 'checked' not in has:
            return
        if kind == 'checkbox':
            choices = ['0', '1']
        field = ['0' if kind == 'checkbox' and 'checked' not in has else has.get('value') or '', choices, kind]
        self.forms[-1][1].setdefault(has['name'], field)
        if tag == 'select':
            self._select = field

    def handle_data(self, text):
        if text.strip() in AVOIDED and self._select and self._select[1]:
            self._select[1].pop()


opener = urllib.request.build_opener(urllib.request.HTTPCookieProcessor())


def ask(address, form=None, has_logged_in=False):
    """The page; "" while the web server is being started."""
    note('web %s %s' % (address, str(form)[:1000]))
    with open('/tmp/web-ports.conf') as ports:
        port = re.search(r'server.port = (\d+)', ports.read())[1]
    data = None if form is None else urllib.parse.urlencode(form).encode()
    server = machine.processes().get('webhost')
    try:
        text = opener.open('http://127.0.0.1:' + port + address, data, timeout=30).read().decode(errors='replace')
    except urllib.error.HTTPError as error:
        if error.code == 500 and server and server == machine.processes().get('webhost'):
            raise Fault('The web page %s fails' % address) from error
        return ''
    except (OSError, http.client.HTTPException):
        return ''
    if 'name="pwd"' not in text or has_logged_in:
        return text
    ask('/servlet?p=login&q=login', {'username': 'admin', 'pwd': 'admin'}, True)
    return ask(address, form, True)


def load(page):
    return ask('/servlet?q=load&p=' + page)


def any_value(value, choices, kind):
    if random.random() > (.02 if kind == 'hidden' else .2):
        return value
    return random.choice(choices if choices and random.random() < .9 else VALUES)


def visit():
    page = random.choice(SAVED)
    text = load(page % random.randrange(1, 6) if '%' in page else page)     # line 1 is left alone
    forms = [form for form in Forms(text).forms if form[1]]
    links = re.findall(r'href="(/servlet\?p=[^"]*q=load[^"]*)"', text)
    if forms and random.random() < .6:
        action, fields = random.choice(forms)
        ask(action, {name: any_value(*field) for name, field in fields.items()})
    elif links:
        ask(html.unescape(random.choice(links)))


def save(page, values):
    """Saves the first form of the page with these values changed. True when the web server has accepted it."""
    for action, fields in Forms(load(page)).forms[:1]:
        return ask(action, {name: field[0] for name, field in fields.items()} | values) != ''
    return False


def accept_calls():
    off = dict.fromkeys(['AlwaysForwardSwitch', 'BusyForwardSwitch', 'NoAnswerForwardSwitch', 'DndStatus'], 0)
    return save('features-forward&ForwardMode=0&DndMode=0', off)


def save_label(text):
    return save('account-register&acc=0', {'AccountLabel': text})
