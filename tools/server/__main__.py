"""python3 tools/server FOLDER: a stand-in for all of the game's servers, on a free port of this machine.

It keeps its state in FOLDER, takes orders on its standard input (control.py) and leaves when that ends.

Each file of services/ is one service, found by the folder:

    SECRETS = {"name": length}                 optional: made once at random, and handed to the game
    class Service:
        def __init__(self, store): ...         see store.py
        def answer(self, request): ...         a web.Response, or None for a path that is another's
        def tell(self, order): ...             optional: what tests ask of it
        def meet(self, services): ...          optional: gets all services by name, before the first request

Services are called one at a time.
"""

import importlib
import os
import pkgutil
import signal
import sys
import threading
from pathlib import Path

import services
from control import Control
from store import Store, keep_secrets
from web import Server


def main(folder):
    # Signals to the whole terminal are for the game, whose end closes the input.
    for number in (signal.SIGINT, signal.SIGHUP):
        signal.signal(number, signal.SIG_IGN)

    modules = {
        found.name: importlib.import_module(f"services.{found.name}")
        for found in pkgutil.iter_modules(services.__path__)
    }
    wanted = {name: length for module in modules.values() for name, length in getattr(module, "SECRETS", {}).items()}
    secrets = keep_secrets(folder / "secrets.json", wanted)
    server = Server({name: module.Service(Store(folder / name, secrets)) for name, module in modules.items()})
    for service in server.services.values():
        if hasattr(service, "meet"):
            service.meet(server.services)
    threading.Thread(target=server.serve_forever, daemon=True).start()

    Control(server).run({"address": server.address, "secrets": secrets})
    with server.lock:  # no service is in the middle of writing
        os._exit(0)


if __name__ == "__main__":
    if len(sys.argv) != 2 or sys.argv[1].startswith("-"):
        sys.exit(__doc__)
    main(Path(sys.argv[1]))
