"""The statistics endpoint, and the system-log service with its upload address.

Its state is events.json and log.json, the last of what has arrived, and wanted.json: the devices whose log it asks
for, as ["UDID", …], or ["*"] for all. It wants nobody's unless it has been told so.
"""

import json
import re

from web import Response

ENDPOINT = re.compile(r"/content/[^/]+/[^/]+/stat\.php")
QUESTION, UPLOAD = "/syslog/index.php", "/syslog/upload.php"
EVENTS, LOG, WANTED = "events.json", "log.json", "wanted.json"
MOST_KEPT = 2000


def is_event(event):
    return isinstance(event, list) and event and all(isinstance(value, str) for value in event)


class Service:
    def __init__(self, store):
        self.store = store

    def answer(self, request):
        if ENDPOINT.fullmatch(request.path):
            return self._take_batch(request.fields)
        if request.path == QUESTION:
            return Response(request.origin + UPLOAD if self._wants(request.fields) else "Not wanted")
        if request.path == UPLOAD:
            return self._take_line(request.fields)
        return None

    def tell(self, order):
        """Sets "wanted" if the order has it, and answers with what has arrived."""
        if "wanted" in order:
            self.store.write_json(WANTED, order["wanted"])
        return {"events": self.store.read_json(EVENTS, []), "log": self.store.read_json(LOG, [])}

    def _take_batch(self, fields):
        try:
            events = json.loads(fields["events"])
            sender = {"udid": fields["udid"], "level": int(fields["lev"])}
        except (KeyError, ValueError, RecursionError):
            return Response("No batch", 400)
        if not isinstance(events, list) or not all(map(is_event, events)):
            return Response("No list of events", 400)
        return self._keep(EVENTS, [sender | {"event": event} for event in events])

    def _wants(self, fields):
        wanted = self.store.read_json(WANTED, [])
        return "udid" in fields and ("*" in wanted or fields["udid"] in wanted)

    def _take_line(self, fields):
        if not self._wants(fields) or "data" not in fields:
            return Response("Not wanted", 403)
        return self._keep(LOG, [{"udid": fields["udid"], "data": fields["data"]}])

    def _keep(self, name, entries):
        self.store.write_json(name, (self.store.read_json(name, []) + entries)[-MOST_KEPT:])
        return Response("OK")
