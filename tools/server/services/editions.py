"""The content server's word that an edition of the game is outdated. No edition is, unless it has been told so.

Its state is outdated.json: {"IDENTIFIER": {"to": "NEW IDENTIFIER", "store": "LINK"}}.
"""

import re

from web import Response

PATH = re.compile(r"/content/ANDROID/([^/]+)/transfer\.json")
STATE = "outdated.json"


class Service:
    def __init__(self, store):
        self.store = store

    def answer(self, request):
        if not (found := PATH.fullmatch(request.path)):
            return None
        descriptor = self.store.read_json(STATE, {}).get(found[1])
        return Response("This edition is up to date", 404) if descriptor is None else Response(descriptor)

    def tell(self, order):
        """The order becomes its state."""
        self.store.write_json(STATE, order)
        return order
