"""Orders from whoever started the server; nothing on the network can give one.

An order is a line of JSON on the standard input, {"do": NAME, …}, for the method do_NAME below. Each is answered by a
line, {"answer": …} or {"error": …}; the first line, unasked, tells the address and the secrets. Bytes go as Base64.
"""

import base64
import json
import sys

from web import DRIP, DROP, HANG, Response


def describe(request):
    files = {
        name: {"filename": file.filename, "type": file.content_type, "bytes": base64.b64encode(file.data).decode()}
        for name, file in request.files.items()
    }
    return {
        "method": request.method,
        "path": request.path,
        "query": request.query,
        "type": request.content_type,
        "fields": request.fields,
        "files": files,
        "status": request.response.status if request.response else 0,
        "answer": base64.b64encode(request.response.body).decode() if request.response else "",
    }


class Control:
    def __init__(self, server):
        self.server = server

    def run(self, greeting):
        print(json.dumps({"answer": greeting}), flush=True)
        for line in sys.stdin.buffer:
            try:
                order = json.loads(line)
                with self.server.lock:
                    reply = json.dumps({"answer": getattr(self, "do_" + order["do"])(order)})
            except Exception as failure:
                reply = json.dumps({"error": repr(failure)})
            print(reply, flush=True)

    def do_take(self, order):
        """The requests below "path" that have not been taken yet."""
        taken = [request for request in self.server.received if request.path.startswith(order["path"])]
        for request in taken:
            self.server.received.remove(request)
        return [describe(request) for request in taken]

    def do_script(self, order):
        """The next "times" requests below "path" meet "how": "hang", "drip", "drop", or "answer" as given."""
        if order["how"] == "answer":
            response = Response(base64.b64decode(order["body"]), order["status"], headers=order.get("headers"))
        else:
            response = {"hang": HANG, "drip": DRIP, "drop": DROP}[order["how"]]
        self.server.scripted += [(order["path"], response)] * order["times"]

    def do_behave(self, _):
        self.server.scripted.clear()

    def do_hanging(self, _):
        """How many clients still wait on a request that hangs."""
        return self.server.hanging

    def do_tell(self, order):
        return self.server.services[order["service"]].tell(order["order"])
