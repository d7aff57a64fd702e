"""HTTP on the loopback interface: requests taken apart, and handed to the services."""

import collections
import email.parser
import email.policy
import http.server
import json
import socketserver
import sys
import threading
import time
import traceback
import urllib.parse

MAX_BODY = 64 << 20

File = collections.namedtuple("File", "filename content_type data")


class Request:
    """`query` and `fields` are texts by name, in the order in which they were sent; `files` holds a File by name.
    `origin` is the server's own address, for links to it, and `response` what its service answered."""

    response = None

    def __init__(self, origin, method, target, content_type, body):
        self.origin, self.method = origin, method
        path, _, query = target.partition("?")
        self.path = urllib.parse.unquote(path)
        self.query = dict(urllib.parse.parse_qsl(query, keep_blank_values=True))
        self.content_type = content_type.partition(";")[0]
        self.fields, self.files = {}, {}
        if self.content_type == "multipart/form-data":
            self._read_parts(content_type, body)
        else:
            self.fields = dict(urllib.parse.parse_qsl(body.decode(errors="replace"), keep_blank_values=True))

    def _read_parts(self, content_type, body):
        parser = email.parser.BytesParser(policy=email.policy.HTTP)
        for part in parser.parsebytes(f"Content-Type: {content_type}\r\n\r\n".encode() + body).iter_parts():
            name, data = part.get_param("name", header="content-disposition"), part.get_payload(decode=True)
            if part.get_filename() is None:
                self.fields[name] = data.decode(errors="replace")
            else:
                self.files[name] = File(part.get_filename(), part.get_content_type(), data)


class Response:
    """The body is bytes, a text, or a value that goes out as JSON."""

    def __init__(self, body=b"", status=200, content_type=None, headers=None):
        usual_type = "application/octet-stream"
        if isinstance(body, str):
            body, usual_type = body.encode(), "text/plain; charset=utf-8"
        elif not isinstance(body, bytes):
            body, usual_type = json.dumps(body).encode(), "application/json"
        self.body, self.status = body, status
        self.headers = {"Content-Type": content_type or usual_type, "Content-Length": len(body)} | (headers or {})


# In place of a Response: say nothing until the client leaves, go on byte by byte until then, or close the connection at
# once.
HANG, DRIP, DROP = object(), object(), object()


class Server(socketserver.ThreadingTCPServer):
    daemon_threads = True
    request_queue_size = 128

    def __init__(self, services):
        super().__init__(("127.0.0.1", 0), Handler)
        self.address = "http://%s:%d" % self.server_address
        self.services = services
        self.lock = threading.Lock()
        self.received = collections.deque(maxlen=1000)
        self.scripted = []  # (start of the path, response): each serves once, in place of the service
        self.hanging = 0

    def answer(self, request):
        with self.lock:
            self.received.append(request)
            for index, (path, _) in enumerate(self.scripted):
                if request.path.startswith(path):
                    response = self.scripted.pop(index)[1]
                    self.hanging += response is HANG
                    return response
            try:
                answers = (service.answer(request) for service in self.services.values())
                request.response = next(filter(None, answers), Response("No such path", 404))
                return request.response
            except Exception:
                traceback.print_exc()
                return Response("The service failed", 500)

    def handle_error(self, request, client_address):
        if not isinstance(sys.exc_info()[1], ConnectionError):  # a client may leave at any time
            super().handle_error(request, client_address)


class Handler(http.server.BaseHTTPRequestHandler):
    def do_GET(self):
        length = self.headers.get("Content-Length", "0")
        if not length.isdecimal() or int(length) > MAX_BODY:
            return self._send(Response("Bad length", 400))
        body = self.rfile.read(int(length))
        if len(body) < int(length):
            return
        request = Request(self.server.address, self.command, self.path, self.headers.get("Content-Type", ""), body)
        response = self.server.answer(request)
        if response is HANG:
            self._hang()
        elif response is DRIP:
            self._drip()
        elif response is not DROP:
            self._send(response)

    do_POST = do_GET

    def _hang(self):
        try:
            self.rfile.read()
        finally:
            with self.server.lock:
                self.server.hanging -= 1

    def _drip(self):
        self._send(Response(headers={"Content-Length": 1 << 20}))
        while True:
            self.wfile.write(b" ")
            time.sleep(0.001)

    def _send(self, response):
        self.send_response(response.status)
        for name, value in response.headers.items():
            self.send_header(name, value)
        self.end_headers()
        self.wfile.write(response.body)

    def log_message(self, *_):
        """Queries may hold tokens."""
