#!/usr/bin/env python3
"""Writes the small game as text: build.py FOLDER makes game_config.txtpb, the texts of each language and the server's messages there."""
import hashlib
import sys
from pathlib import Path

import dialogs
import economy
import heroes
import languages
import rows
import rules
import story
import words
import world

for theme in (heroes, world, rules, economy, dialogs, story, words):
    theme.build()

if __name__ == "__main__":
    folder = Path(sys.argv[1])
    version = hashlib.sha1(repr((rows.singles, rows.tables, rows.texts)).encode()).hexdigest()
    rows.write_config(folder / "game_config.txtpb", version)
    rows.write_texts(folder / "texts_EN.txtpb", "EN", rows.texts)

    all_texts = rows.texts | languages.of_screens(rows.texts)
    files = list((Path(__file__).parent / "messages").glob("*.txtpb"))
    all_texts |= {text: text for text in languages.of_chat(files)}
    messages = {file.name: file.read_text() for file in files}
    for language in languages.languages():
        rows.write_texts(folder / f"texts_{language.locale}.txtpb", language.locale, {key: language.say(text) for key, text in all_texts.items()})
        messages = {name: language.add_to(message) for name, message in messages.items()}
    for name, message in messages.items():
        (folder / "messages" / name).write_text(message)
