"""The sample people's farms: farms/NAME.json, a profile as the game saves it, but with its sections as plain JSON."""

import io
import json
import zipfile
from pathlib import Path


def archive_of(profile):
    """Without a password, so that it opens whatever the game's secrets are."""
    data = io.BytesIO()
    with zipfile.ZipFile(data, "w", zipfile.ZIP_DEFLATED) as archive:
        for key, text in profile.items():
            archive.writestr(key, text)
    return data.getvalue()


def farm_archive(name):
    sections = json.loads((Path(__file__).parent / "farms" / f"{name}.json").read_bytes())
    return archive_of({key: part if isinstance(part, str) else json.dumps(part) for key, part in sections.items()})
