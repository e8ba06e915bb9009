"""The small game in other languages. Their catalogues in languages/ have the English text as the key; where one lacks a text, or the
English has changed since, players read English."""
import gettext
import io
import re
import subprocess
import xml.etree.ElementTree as xml
from pathlib import Path

folder = Path(__file__).parent / "languages"
content = Path(__file__).parent.parent.parent / "content"

LOCALIZATION = re.compile(r'\b(\w+) \{ (\w+): "EN"((?:"(?:\\.|[^"\\])*"|[^"{}])*)\}')         # as messages/ writes them
TEXT = re.compile(r'"((?:\\.|[^"\\])*)"')
SAID = re.compile(r'EntryType: .*Message: "((?:\\.|[^"\\])*)"')


def keys_in(element, each=("{}",)):
    """The keys of its texts and of all below it; each="Fire Water" makes two of "@element.{}"."""
    each = element.get("each", "").split() or each
    for text in element.attrib.values():
        if text.startswith("@"):
            yield from dict.fromkeys(text[1:].replace("{}", word) for word in each)
    for part in element:
        yield from keys_in(part, each)


def of_screens(known):
    """The texts that stand in the screens themselves, "@settings.Go on": by key."""
    files = sorted(content.rglob("*.xml"))
    keys = {key.lower(): key.rsplit(".", 1)[-1] for file in files for key in keys_in(xml.parse(file).getroot())}
    return {key: text for key, text in keys.items() if key not in known}


def of_chat(files):
    """What the others write in the guild."""
    return {text for file in files for text in SAID.findall(file.read_text())}


def of_messages(files):
    """The English texts that the server's messages bring."""
    return of_chat(files) | {text for file in files for _, _, rest in LOCALIZATION.findall(file.read_text()) for text in TEXT.findall(rest)}


class Language:
    """One catalogue, by the file's name: "fr"."""

    def __init__(self, file):
        compiled = subprocess.run(["msgfmt", "--output-file=-", file], check=True, stdout=subprocess.PIPE).stdout
        self.locale = file.stem.upper()
        self.catalogue = gettext.GNUTranslations(io.BytesIO(compiled))

    def say(self, text):
        return self.catalogue.gettext(text) if text else ""

    def add_to(self, message):
        """The message with a copy of each English localization in this language."""
        def translated(found):
            kind, field, rest = found.groups()
            own = TEXT.sub(lambda text: f'"{self.say(text[1])}"', rest)
            return found[0] if own == rest else f'{found[0]} {kind} {{ {field}: "{self.locale}"{own}}}'
        return LOCALIZATION.sub(translated, message)


def languages():
    return [Language(file) for file in sorted(folder.glob("*.po"))]
