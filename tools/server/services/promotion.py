"""The list of promoted games with their pictures (drawings of art/, put together), and a page for each in place of a
store. The games are made up."""

import html
import re
from pathlib import Path

from web import Response

LIST = re.compile(r"/content/[^/]+/[^/]+/art3\.json")
IMAGES, PAGES = "/content/images/", "/games/"
PICTURES = {path.name: path for path in (Path(__file__).parent.parent / "pictures/games").iterdir()}
TYPES = {".jpg": "image/jpeg", ".gif": "image/gif"}

# Id, name, weight, and the endings of the banner and the icon.
GAMES = {
    "gem_mole": (1, "Mole & Gems", 40, "jpg", "jpg"),
    "space_sheep": (2, "Sheep in Space", 30, "jpg", "gif"),
    "hedgehog": (3, "Hedgehog Orchard", 30, "jpg", "jpg"),
}

PAGE = """<!DOCTYPE html><meta charset="utf-8"><title>{name}</title>
<body style="font-family: sans-serif; text-align: center; background: #fff3d6; color: #5b3a1e">
<h1>{name}</h1><img src="{image}" style="max-width: 90%; border-radius: 20px">
<p>A real store would offer this game here. It is made up, and there is nothing to install."""


class Service:
    def __init__(self, _):
        pass

    def answer(self, request):
        if LIST.fullmatch(request.path):
            games = [self._describe(request.origin, code, *game) for code, game in GAMES.items()]
            return Response({"store": request.origin + IMAGES + "{0}", "data": games})
        folder, name = request.path[: request.path.rfind("/") + 1], request.path.rpartition("/")[2]
        if folder == IMAGES and name in PICTURES:
            return Response(PICTURES[name].read_bytes(), content_type=TYPES[PICTURES[name].suffix])
        if folder == PAGES and name in GAMES:
            page = PAGE.format(name=html.escape(GAMES[name][1]), image=f"{IMAGES}{name}_banner.jpg")
            return Response(page, content_type="text/html; charset=utf-8")
        return None

    @staticmethod
    def _describe(origin, code, number, name, percent, banner, icon):
        def file(kind, ending, **more):
            return {"filecode": f"{code}_{kind}", "format": ending, "active": 1, "percent": 100} | more

        return {
            "game_id": number,
            "bundle": f"com.example.{code}",
            "store_link": f"{origin}{PAGES}{code}",
            "name": name,
            "percent": percent,
            "mode": 0,
            "files": [
                file("banner", banner, type="0"),
                file("icon", icon, type="1"),
            ],
        }
