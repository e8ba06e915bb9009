#!/usr/bin/env python3
"""Writes the small game as text: build.py FOLDER makes game_config.txtpb and texts_en.txtpb there."""
import hashlib
import sys
from pathlib import Path

import dialogs
import economy
import heroes
import rows
import rules
import story
import words
import world

for theme in (heroes, world, rules, economy, dialogs, story, words):
    theme.build()

folder = Path(sys.argv[1])
version = hashlib.sha1(repr((rows.singles, rows.tables, rows.texts)).encode()).hexdigest()
rows.write_config(folder / "game_config.txtpb", version)
rows.write_texts(folder / "texts_en.txtpb", "EN", version)
