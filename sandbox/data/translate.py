#!/usr/bin/env python3
"""Brings the catalogues of languages/ up to date with the English texts. Then translate what is empty there, by hand or with any editor
for PO files, and build. A new language needs an empty file and its name in sandbox/game_data.cpp."""
import subprocess
import tempfile
from pathlib import Path

import build
import languages

NUMBERS = "#. A word in {{0:day|days}} goes with the number: write as many forms as your language has.\n"


def quoted(text):
    return '"' + text.replace("\\", "\\\\").replace('"', '\\"').replace("\n", "\\n") + '"'


texts = build.rows.texts | languages.of_screens(build.rows.texts)
places = {}
for key, text in texts.items():
    places.setdefault(text, key)
for text in sorted(languages.of_messages(sorted((Path(__file__).parent / "messages").glob("*.txtpb")))):
    places.setdefault(text, "message")

with tempfile.NamedTemporaryFile("w", suffix=".pot") as template:
    template.write('msgid ""\nmsgstr "Content-Type: text/plain; charset=UTF-8\\n"\n')
    for text, key in places.items():
        if any(letter.isalpha() for letter in text):
            template.write(f"\n#. {key}\n{NUMBERS.format() if '|' in text else ''}msgid {quoted(text)}\nmsgstr \"\"\n")
    template.flush()
    for file in sorted(languages.folder.glob("*.po")):
        subprocess.run(["msgmerge", "--quiet", "--update", "--backup=none", "--no-fuzzy-matching", "--no-wrap", file, template.name], check=True)
        subprocess.run(["msgattrib", "--no-obsolete", "--no-wrap", "--output-file", file, file], check=True)
