"""The profile service: ids, profiles and their saves. A profile holds gamings, and a gaming holds saves."""

import hashlib
import hmac
import json
import time

from farms import farm_archive
from web import Response

PATH = "/live/api.php"
VERSION = "1"
# The last is the client's alone: it guards the ids that a device has stored.
SECRETS = {"profilesName": 6, "profilesSalt": 13, "profilesCheckSalt": 9}

# By number: the name that is signed, and the method that answers.
MODES = {
    "1": ("AskDeviceId", "ask_device_id"),
    "2": ("AskGamingId", "ask_gaming_id"),
    "4": ("SaveProfile", "save_profile"),
    "5": ("LoadProfile", "load_profile"),
    "6": ("DeleteProfile", "delete_profile"),
    "7": ("SaveList", "save_list"),
    "8": ("GetIDs", "get_ids"),
    "9": ("SetID", "set_id"),
    "10": ("Init", "init"),
    "11": ("SetGames", "set_games"),
    "12": ("CompleteProfileList", "complete_profile_list"),
    "13": ("CopyProfile", "copy_profile"),
    "14": ("CreateNewProfile", "create_new_profile"),
    "15": ("TransferProfile", "transfer_profile"),
    "16": ("ActiveGamingId", "active_gaming_id"),
}

TABLES = ("devices", "games", "profiles", "gamings", "saves", "socials")
BOT_GAMING, BOT_FARM = 1, "rosa"
KEPT_SAVES = 10  # of each gaming
GMT = "+0"


class Refusal(Exception):
    pass


def now():
    return time.strftime("%Y-%m-%d %H:%M:%S", time.gmtime())


class Service:
    def __init__(self, store):
        self.store = store
        self.state = self._read_state()

    def answer(self, request):
        if request.path != PATH:
            return None
        try:
            result = self._run(request)
        except (Refusal, KeyError, TypeError, ValueError) as failure:
            self.state = self._read_state()  # nothing of a refused request stays
            return Response({"error": repr(failure)}, 203)
        self.store.write_json("state.json", self.state)
        if isinstance(result, bytes):
            return Response(result)
        text = json.dumps(result)
        return Response({"result": text, "code": self._sign(text), "error": ""})

    def tell(self, _):
        """All that it knows, but for the archives."""
        return self.state

    def adopt(self, net, sid, archive=None):
        """Gives a sample person a profile, with that save if there is one, unless he has a profile."""
        if self._last("socials", net=net, sid=sid):
            return
        profile = self._new_profile()["id"]
        self._add("socials", net=net, sid=sid, profile=profile, sgid="")
        if archive:
            gaming = self._new_gaming(profile, None, None)["id"]
            save = self._add("saves", profile=profile, gaming=gaming, time=now(), facts={})
            self.store.write(f"{save['id']}.zip", archive)
        self.store.write_json("state.json", self.state)

    def _run(self, request):
        name, method = MODES[request.fields["mode"]]
        text = request.fields["data"]
        signed = hmac.compare_digest(request.fields["code"].encode(), self._sign(name + text).encode())
        if not signed or request.fields["ver"] != VERSION:
            raise Refusal("wrong signature")
        data = json.loads(text)
        if name == "SaveProfile":
            return self.save_profile(data, request.files["file"].data)
        return getattr(self, method)(data)

    def _sign(self, text):
        key = self.store.secrets["profilesName"] + self.store.secrets["profilesSalt"] + VERSION
        return hashlib.md5((text + key).encode()).hexdigest()

    # The tables: lists of rows, the oldest first

    def _read_state(self):
        empty = {table: [] for table in TABLES} | {"last_ids": {"gamings": BOT_GAMING}}
        return self.store.read_json("state.json", empty)

    def _add(self, table, **row):
        row["id"] = self.state["last_ids"][table] = self.state["last_ids"].get(table, 0) + 1
        self.state[table].append(row)
        return row

    def _all(self, table, **wanted):
        return [row for row in self.state[table] if all(row.get(key) == value for key, value in wanted.items())]

    def _last(self, table, **wanted):
        return next(reversed(self._all(table, **wanted)), None)

    def _one(self, table, **wanted):
        if row := self._last(table, **wanted):
            return row
        raise Refusal(f"not among the {table}")

    def _device(self, data):
        known = self._last("devices", udid=data["UDID"])
        return known or self._add("devices", udid=data["UDID"], model=data["model"], gaming=None)

    def _game(self, data):
        names = {"bundle": data["bundle"], "platform": data["platform"]}
        return self._last("games", **names) or self._add("games", **names)

    def _own_gaming(self, data):
        return self._one("gamings", id=data["aid"], profile=data["pid"])

    def _new_profile(self, account=None, old=False):
        """The profiles of one account are listed together. An account is named by its first profile."""
        profile = self._add("profiles", create=now(), old=old, deleted=False)
        profile["account"] = account or profile["id"]
        return profile

    def _new_gaming(self, profile_id, device_id, game_id):
        return self._add(
            "gamings", profile=profile_id, device=device_id, game=game_id, create=now(), update=now(), count=0
        )

    def _gaming_in_new_profile(self, beside, old=False):
        profile = self._new_profile(self._one("profiles", id=beside["profile"])["account"], old)
        return self._new_gaming(profile["id"], beside["device"], beside["game"])

    def _use(self, gaming):
        self._one("devices", id=gaming["device"])["gaming"] = gaming["id"]

    def _drop_saves(self, saves):
        for save in saves:
            self.state["saves"].remove(save)
            self.store.delete(f"{save['id']}.zip")

    def _describe_saves(self, **wanted):
        return {
            save["id"]: {"id": save["id"], "T": save["time"], "GMT": GMT} | save["facts"]
            for save in self._all("saves", **wanted)
        }

    def _describe_gaming(self, gaming):
        return {
            "id": gaming["id"],
            "device_id": gaming["device"],
            "last_save_num": gaming["count"],
            "model": self._one("devices", id=gaming["device"])["model"],
            "create": gaming["create"],
            "update": gaming["update"],
            "GMT": GMT,
            "saves": self._describe_saves(gaming=gaming["id"]),
        }

    # The modes

    def init(self, data):
        device, game = self._device(data), self._game(data)
        gaming = self._last("gamings", id=device["gaming"], game=game["id"])
        gaming = gaming or self._new_gaming(self._new_profile()["id"], device["id"], game["id"])
        self._use(gaming)
        codes = {"device": device["id"], "game": game["id"], "gaming": gaming["id"], "profile": gaming["profile"]}
        return {"codes": codes}

    def ask_device_id(self, data):
        return {"id": self._device(data)["id"]}

    def ask_gaming_id(self, data):
        device, game = self._one("devices", id=data["vdid"]), self._game(data)
        profile = self._last("profiles", id=data["profile"]) or self._new_profile()
        gaming = self._last("gamings", profile=profile["id"], device=device["id"], game=game["id"])
        gaming = gaming or self._new_gaming(profile["id"], device["id"], game["id"])
        self._use(gaming)
        return {"id": gaming["id"], "gid": game["id"]}

    def save_profile(self, data, archive):
        gaming, profile = self._own_gaming(data), self._one("profiles", id=data["pid"])
        # The first save of a transferred profile is only put away; the device plays on where it was.
        if gaming["count"] or not profile["old"]:
            self._use(gaming)
        profile["deleted"] = False
        gaming.update(update=now(), count=gaming["count"] + 1)
        facts = {key: data[key] for key in ("level", "coin", "gem") if key in data}
        save = self._add("saves", profile=profile["id"], gaming=gaming["id"], time=now(), facts=facts)
        self.store.write(f"{save['id']}.zip", archive)
        self._drop_saves(self._all("saves", gaming=gaming["id"])[:-KEPT_SAVES])
        return {"id": save["id"]}

    def load_profile(self, data):
        """A gaming's id is enough to find it. Save 0 is its newest."""
        if data["aid"] == BOT_GAMING:
            return farm_archive(BOT_FARM)
        wanted = {"id": data["id"]} if data["id"] else {}
        return self.store.read(f"{self._one('saves', gaming=data['aid'], **wanted)['id']}.zip") or b""

    def delete_profile(self, data):
        """Its ids stay good: a device may still be playing it, and its next save brings it back."""
        self._one("profiles", id=data["pid"])["deleted"] = True
        self._drop_saves(self._all("saves", profile=data["pid"]))
        return {}

    def save_list(self, data):
        return {"saves": self._describe_saves(profile=data["pid"])}

    def complete_profile_list(self, data):
        listed = {}
        for profile in self._all("profiles", account=self._one("profiles", id=data["pid"])["account"], deleted=False):
            gamings = self._all("gamings", profile=profile["id"], game=data["gid"])
            listed[profile["id"]] = {
                "id": profile["id"],
                "create": profile["create"],
                "GMT": GMT,
                "old": int(profile["old"]),
                "gamings": {gaming["id"]: self._describe_gaming(gaming) for gaming in gamings},
            }
        return {"data": listed}

    def create_new_profile(self, data):
        gaming = self._gaming_in_new_profile(self._own_gaming(data))
        self._use(gaming)
        return {"profile": gaming["profile"], "gaming": gaming["id"]}

    # An archive's password holds its gaming's id, so only the client can copy one: it uploads next.
    copy_profile = create_new_profile

    def transfer_profile(self, data):
        own = self._own_gaming(data)
        old = self._last("profiles", account=self._one("profiles", id=own["profile"])["account"], old=True)
        gaming = self._one("gamings", profile=old["id"]) if old else self._gaming_in_new_profile(own, old=True)
        # By its count, not by what is kept: a transferred profile that was deleted is not offered again.
        newest = self._last("saves", gaming=gaming["id"])
        save_id = newest["id"] if newest else gaming["count"]
        return {"save": save_id, "profile": gaming["profile"], "gaming": gaming["id"]}

    def set_id(self, data):
        gaming, who = self._own_gaming(data), {"net": data["net"], "sid": data["sid"]}
        social = self._last("socials", **who)
        if social:  # the same person as before, perhaps on another device: his profiles come together
            joined = self._one("profiles", id=social["profile"])["account"]
            for profile in self._all("profiles", account=self._one("profiles", id=gaming["profile"])["account"]):
                profile["account"] = joined
        (social or self._add("socials", **who)).update(profile=gaming["profile"], sgid=data["sgid"])
        return {"set": "1"}

    def get_ids(self, data):
        found = (self._last("socials", net=one["net"], sid=one["id"]) for friend in data["ids"] for one in friend)
        return {"ids": [{"id": row["sid"], "net": row["net"], "pid": row["profile"]} for row in found if row]}

    def set_games(self, data):
        self._one("profiles", id=data["pid"])["games"] = data["data"]
        return {"set": "1"}

    def active_gaming_id(self, data):
        social = self._last("socials", net=data["net"], sid=data["sid"])
        profile_id = data["pid"] or (social["profile"] if social else 0)
        newest = self._last("saves", profile=profile_id)
        return {"id": newest["gaming"] if newest else 0}
