"""The older profile server: one archive for each user id, kept unopened."""

import base64
import hashlib
import hmac
import time

from web import Response

PATH = "/profiles/index2.php"
SECRETS = {"olderProfilesPrefix": 19, "olderProfilesSalt": 12}

# Those that a request has are signed in this order, after the mode.
SIGNED = "NONE userID MODE FOLDER Bundle Platform AppVersion URL Level EntityID FriendID Data".split()
NO_PROFILE = "-"


def file_of(user):
    """An id may hold anything."""
    return hashlib.sha256(user.encode()).hexdigest() + ".json"


class Service:
    def __init__(self, store):
        self.store = store
        self.modes = {
            "SAVE": self.save,
            "FILE": self.file,
            "PROFILE": self.profile,
            "DROP": self.drop,
            "CLOUD": self.cloud,
        }

    def answer(self, request):
        if request.path != PATH:
            return None
        if not self._is_signed(request.fields):
            return Response("Wrong signature", 403)
        try:
            return Response(self.modes[request.fields["mode"]](request.fields["userID"], request))
        except (KeyError, ValueError) as failure:
            return Response(repr(failure), 400)

    def tell(self, order):
        """What it keeps of "user", or None. With "archive" (Base64) and "level", that is put there first, as if it
        had been saved "age" seconds ago."""
        if "archive" in order:
            self.put(order["user"], base64.b64decode(order["archive"]), order["level"], order.get("age", 0))
        return self.get(order["user"])

    def put(self, user, archive, level, age=0):
        kept = {"user": user, "level": level, "saved": int(time.time()) - age}
        self.store.write_json(file_of(user), kept | {"archive": base64.b64encode(archive).decode()})

    def get(self, user):
        return self.store.read_json(file_of(user), None)

    def _is_signed(self, fields):
        text = "".join(fields.get(name, "") for name in ["mode"] + SIGNED)
        key = self.store.secrets["olderProfilesPrefix"] + self.store.secrets["olderProfilesSalt"]
        code = hashlib.md5((text + key).encode()).hexdigest()
        return hmac.compare_digest(fields.get("code", "").encode(), code.encode())

    # The modes

    def save(self, user, request):
        self.put(user, request.files["file"].data, int(request.fields["Level"]))
        return ""

    def file(self, user, _):
        kept = self.get(user)
        return base64.b64decode(kept["archive"]) if kept else NO_PROFILE

    def profile(self, user, request):
        """Any text says that there is one."""
        return request.origin + PATH if self.get(user) else ""

    def drop(self, user, _):
        self.store.delete(file_of(user))
        return ""

    def cloud(self, user, _):
        kept = self.get(user)
        return f"{int(time.time())}:{kept['saved']}:{kept['level']}" if kept else NO_PROFILE
