"""What outlasts a run of the server."""

import json
import os
import secrets


def write_whole(path, data):
    """Killed at any moment, the file holds its old bytes or the new ones. Only its owner can read it."""
    path.parent.mkdir(parents=True, exist_ok=True)
    beside = path.with_name(path.name + ".new")
    with open(beside, "wb", opener=lambda name, flags: os.open(name, flags, 0o600)) as file:
        file.write(data)
    beside.replace(path)


def keep_secrets(path, lengths):
    """The secrets of those names; the ones that the file lacks are made and added to it."""
    kept = json.loads(path.read_bytes()) if path.exists() else {}
    if missing := lengths.keys() - kept.keys():
        kept |= {name: secrets.token_urlsafe(lengths[name])[: lengths[name]] for name in sorted(missing)}
        write_whole(path, json.dumps(kept, indent=1).encode())
    return {name: kept[name] for name in lengths}


class Store:
    """One service's files, by plain names, and the secrets of all."""

    def __init__(self, folder, all_secrets):
        self.folder = folder
        self.secrets = all_secrets

    def read(self, name):
        """The bytes, or None."""
        path = self._path(name)
        return path.read_bytes() if path.is_file() else None

    def write(self, name, data):
        write_whole(self._path(name), data)

    def delete(self, name):
        self._path(name).unlink(missing_ok=True)

    def read_json(self, name, default):
        data = self.read(name)
        return default if data is None else json.loads(data)

    def write_json(self, name, value):
        self.write(name, json.dumps(value, indent=1).encode())

    def _path(self, name):
        if not name or name.startswith(".") or "/" in name:
            raise ValueError("no plain file name")
        return self.folder / name
