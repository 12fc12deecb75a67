"""Pages for the phone's XML browser: pushed to it, and served where their links lead."""
import http.server
import random
import re
import threading
from phone import note, sip

PORT = 8099
LINK = 'http://127.0.0.1:%d/%%d' % PORT
TEXTS = ('News', 'Canteen: fish &amp; chips', '&lt;b&gt; %s %n', 'Größe 電話', '', 'The quick brown fox. ' * 60, 'x' * 3000)
ROOTS = {                                       # @ is a text, # a link
    'TextMenu': '<Title>@</Title>' + '<MenuItem><Prompt>@</Prompt><URI>#</URI><Dial>202</Dial></MenuItem>' * 12,
    'TextScreen': '<Title>@</Title><Text>@</Text><SoftKey index="1"><Label>@</Label><URI>#</URI></SoftKey>',
    'Directory': '<Title>@</Title>' + '<MenuItem><Prompt>@</Prompt><URI>201</URI></MenuItem>' * 30,
    'FormattedTextScreen': '<Line Size="large" Color="red">@</Line><Scroll>' + '<Line>@</Line>' * 20 + '</Scroll>',
    'InputScreen': '<Title>@</Title><URL>#</URL>'
                   '<InputField type="string"><Prompt>@</Prompt><Parameter>a</Parameter><Default>@</Default></InputField>'
                   '<InputField type="number"><Prompt>@</Prompt><Parameter>b</Parameter><Default>2</Default></InputField>',
    'ImageScreen': '<Image>#</Image>',
    'Status': '<Message Icon="Message">@</Message><Message Size="double">@</Message>',
    'Execute': '<ExecuteItem URI="Led:LINE1=fastflash"/><ExecuteItem URI="Dial:202"/>',
    'Unknown': '<a>' * 500 + '@',
}


def page():
    root, content = random.choice(list(ROOTS.items()))
    content = re.sub('[@#]', lambda found: random.choice(TEXTS) if found[0] == '@' else LINK % random.randrange(1000), content)
    text = '<VantoroIPPhone%s Timeout="%d">%s</VantoroIPPhone%s>' % (root, random.choice([0, 2, 30]), content, root)
    return (text if random.random() < .9 else text[:random.randrange(len(text))]).encode()


class Server(http.server.BaseHTTPRequestHandler):
    def do_GET(self):
        body = page()
        self.send_response(random.choice([200] * 9 + [404]))
        self.send_header('Content-Length', str(len(body)))
        self.end_headers()
        self.wfile.write(body)

    do_POST = do_GET

    def log_message(self, *_):
        pass


def serve():
    server = http.server.ThreadingHTTPServer(('127.0.0.1', PORT), Server)
    threading.Thread(target=server.serve_forever, daemon=True).start()


def push():
    text = page()
    note('page %r' % text[:200])
    notified = random.random() < .5
    with open('/tmp/page.xml' if notified else '/tmp/XmlBrowserFile.xml', 'wb') as file:
        file.write(text)
    sip('event', '0xA0021', 0, 0, '@/tmp/page.xml') if notified else sip('event', '0x3001A', 0, 0)
