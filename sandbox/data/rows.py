"""Collects the rows of the game's configuration and its texts, and writes them in protobuf text format."""

import hashlib
from datetime import datetime, timezone

ELEMENTS = ["Fire", "Water", "Nature", "Light", "Dark"]

tables = {}   # name of the table: its rows
singles = {}  # name of the single record: its fields
texts = {}    # key: English text


def row(table, **fields):
    """One row. Fields that are None, empty or zero are left out, as they read the same."""
    tables.setdefault(table, []).append(fields)
    return fields


def single(record, **fields):
    singles.setdefault(record, {}).update(fields)


def text(key, value):
    key = key.lower()
    assert texts.get(key, value) == value, f"two texts for {key}"
    texts[key] = value


def lines(table):
    """The entries of a table of texts, "key: text" in each line."""
    return [line.split(": ", 1) for line in table.splitlines()]


def named(kind, id, name, description=None, suffix="desc"):
    text(f"{kind}.{id}.name", name)
    if description is not None:
        text(f"{kind}.{id}.{suffix}", description)


def seasons(id):
    """Two months each, from 2026 on: the id, the first and the last moment. The first is called "<id>1"."""
    starts = [datetime(year, month, 1, tzinfo=timezone.utc) for year in range(2026, 2034) for month in range(1, 13, 2)]
    return [(f"{id}{start:%Y%m}" if index else f"{id}1", start, end) for index, (start, end) in enumerate(zip(starts, starts[1:]))]


def curve(first, last, count):
    """Whole numbers from first to last that grow by about the same factor each time."""
    return [round(first * (last / first) ** (i / (count - 1))) for i in range(count)]


def quoted(value):
    return '"' + value.replace("\\", "\\\\").replace('"', '\\"').replace("\n", "\\n") + '"'


class Name(str):
    """A member of one of the schema's own enumerations: written without quotes."""


def scalar(value):
    if isinstance(value, bool):
        return "true" if value else "false"
    if isinstance(value, str) and not isinstance(value, Name):
        return quoted(value)
    return str(value)


def write_fields(out, fields, indent):
    for name, value in fields.items():
        for item in value if isinstance(value, (list, tuple)) else [value]:
            if isinstance(item, dict):
                out.write(f"{indent}{name} {{\n")
                write_fields(out, item, indent + "  ")
                out.write(f"{indent}}}\n")
            elif item or isinstance(value, (list, tuple)):
                out.write(f"{indent}{name}: {scalar(item)}\n")


def write_config(path, hash):
    with open(path, "w") as out:
        write_fields(out, {"Hash": hash, **singles, **tables}, "")


def write_texts(path, locale, texts):
    rows = [{"Key": key, "Value": value} for key, value in texts.items()]
    hash = hashlib.sha1(repr((locale, texts)).encode()).hexdigest()         # devices keep what has not changed
    with open(path, "w") as out:
        write_fields(out, {"Locale": locale, "Data": rows, "Hash": hash}, "")
