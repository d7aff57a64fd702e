"""The stand-in social network: two accounts, their friends, and everybody's picture (drawings of art/, flattened)."""

import hashlib
import hmac
from pathlib import Path

from farms import archive_of, farm_archive
from web import Response

SECRETS = {"socialTokens": 24}
NETWORK = "fb"
PICTURES = {path.stem: path for path in (Path(__file__).parent.parent / "pictures").glob("*.png")}

# The game's login sheet lists these too (data/templates/social/TestNetwork.json).
ACCOUNTS = {"1001": "Ann Meadow", "1002": "Ben Miller"}
# Name, level, and the farm of farms/ that a visitor finds; without one it is as everybody's begins.
# 2005 has no picture, and 2006 no profile.
FRIENDS = {
    "2001": ("Tom Straw", 8, "tom"),
    "2002": ("Маша Пчёлкина", 12, "masha"),
    "2003": ("Wilhelmina Featherstonehaugh-Appleby", 20, None),
    "2004": ("Pia Baker", 3, "pia"),
    "2005": ("Sam Shy", 11, None),
    "2006": ("Nora New", None, None),
}
# Never came to the profile service.
OLDER_SERVER_ONLY = "2002"
GAME_PAGE = "<!doctype html><title>Farm and Town</title><h1>Farm and Town</h1><p>The game's page in the test network."
GAMES = [{"id": "farm-and-town", "name": "Farm and Town"}]


def error(message, status):
    return Response({"error": {"message": message}}, status)


class Service:
    def __init__(self, store):
        self.store = store
        self.others = {}
        self.queries = {"/me": self.me, "/me/friends": self.friends, "/me/ids_for_apps": self.games}

    def meet(self, services):
        self.others = services

    def answer(self, request):
        if request.path == "/test-login":
            account = request.fields.get("account")
            return Response({"access_token": self._token(account)}) if account in ACCOUNTS else error("Who?", 400)
        if query := self.queries.get(request.path):
            token = request.query.get("access_token", "").encode()
            account = next((one for one in ACCOUNTS if hmac.compare_digest(token, self._token(one).encode())), None)
            return Response(query(account)) if account else error("Invalid access token", 401)
        if request.path == "/game-page":
            return Response(GAME_PAGE, content_type="text/html; charset=utf-8")
        # Pictures are public: the neighbour has hers before any login.
        person, _, rest = request.path[1:].partition("/")
        if rest == "picture" and person in PICTURES:
            return Response(PICTURES[person].read_bytes(), content_type="image/png")
        return None

    def _token(self, account):
        return hmac.new(self.store.secrets["socialTokens"].encode(), account.encode(), hashlib.sha256).hexdigest()

    def _settle_friends(self):
        """Those who play get their profiles when somebody first asks for them."""
        older = self.others["older_profiles"]
        for person, (_, level, farm) in FRIENDS.items():
            if level and not older.get(person):
                archive = farm_archive(farm) if farm else archive_of({"lvl": str(level)})
                if person != OLDER_SERVER_ONLY:
                    self.others["profiles"].adopt(NETWORK, person, archive if farm else None)
                older.put(person, archive, level)

    # The queries

    def me(self, account):
        return {"id": account, "name": ACCOUNTS[account]}

    def friends(self, _):
        self._settle_friends()
        return {"data": [{"id": person, "name": name, "installed": True} for person, (name, *_) in FRIENDS.items()]}

    def games(self, account):
        return {"data": [{"id": account, "app": app} for app in GAMES]}
