#!/usr/bin/env python3
"""Packs a folder as a content bundle: pack_bundle.py FOLDER BUNDLE. network/content/content_bundles.h tells its form."""
import pathlib
import struct
import sys

folder, bundle = map(pathlib.Path, sys.argv[1:])
files = [(file.relative_to(folder).as_posix().encode(), file.read_bytes()) for file in sorted(folder.rglob("*")) if file.is_file()]
table = b"".join(struct.pack(">H", len(name)) + name + struct.pack(">I", len(content)) for name, content in files)
bundle.write_bytes(b"QORB" + struct.pack(">I", len(table)) + table + b"".join(content for _, content in files))
