#!/usr/bin/env python3
"""Assets.py OUTPUT TABLE...: run in the project's root by the build.

Turns each table of assets (see Source/Base/File/Asset.h) into a header of constants below OUTPUT, and all of them
together into the list from which the sandbox's catalogue makes the files. Only what changes is written.
A text whose id is written as 1307-1315,1320 gives all those ids its wording. A picture whose painter is NAME.jpg is
that photo of the sandbox's own world: see Tools/TakePhotos.sh. Where the client shows it in other proportions than its
texture has, they stand before it: 1024x512  shown=1024x768  Mill.jpg
Behind a file's id stands "start" or "pregame" when a client has to have it before it shows anything, or fetches it
while the player logs in, so that it is there when a screen opens.
How commands are written stands in Source/Vq/Const/Keys/Assets.txt.
"""
import collections
import dataclasses
import pathlib
import re
import sys
import zlib

LANGUAGES = {
    "en": "ENGLISH", "ko": "KOREAN", "fr": "FRENCH", "de": "GERMAN", "it": "ITALIAN", "es": "SPANISH",
    "tw": "CHINESE_TRADITIONAL", "cn": "CHINESE_SIMPLIFIED", "ja": "JAPANESE", "pl": "POLISH", "ru": "RUSSIAN",
}
ROW = re.compile(r"(text|picture|sound|form|file|command|gamepad)\s+([A-Z][A-Z0-9_]*|-)\s+"
                 r"(0x[0-9A-Fa-f]+|\d+(?:[-,]\d+)*)(?:\s+(.*))?")
TRANSLATION = re.compile(r"\s+(%s)(?:\s+(.*))?" % "|".join(LANGUAGES))
PICTURE = re.compile(r"(\d+)x(\d+)(?:@2x)?\s+(?:shown=\d+x\d+\s+)?(?:border=(thirds|\d+(?:,\d+,\d+,\d+)?)\s+)?"
                     r"(?:cell(s?)=(\d+)x(\d+)\s+)?(\w+(?:\.jpg)?)")
MARKS = re.compile(r"%\w+%|\\.|<[^>]*>|\[[^]]*\]|{[^}]*}")  # what of a wording isn't words
STAGES = {"start": "CATALOG_AT_START", "pregame": "CATALOG_FOR_PREGAME"}
TEXTS = 99 * 1024  # as many as their files hold: see Source/Vq/Const/ConstText.h
COMMAND_KINDS = ("command", "gamepad")
# By the commands' codes, the text ids of their names. As many descriptions follow them.
OLD_COMMANDS, NEW_COMMANDS = range(128, 298), range(318, 368)
COMMAND_TEXTS = {OLD_COMMANDS: 11_825, NEW_COMMANDS: 100_500}
KEYS = pathlib.Path("Source/Base/Os/Window/Key.h")
PHOTOS = pathlib.Path("Sandbox/Content/Photos")
WINDOWS = pathlib.Path("Sandbox/Content/Ui")


@dataclasses.dataclass
class Row:
    table: pathlib.Path
    line: int
    kind: str
    name: str
    id: int
    rest: str
    translations: dict = dataclasses.field(default_factory=dict)
    flags: str = "0"  # of its file in the catalogue
    texts: tuple = ()  # a command's name and description, as rows

    def fail(self, text):
        sys.exit(f"{self.table}:{self.line}: error: {text}")


def read_ids(text):
    """Those of 1307-1315,1320, in that order."""
    ranges = (part.partition("-") for part in text.split(","))
    return [id for first, _, last in ranges for id in range(int(first, 0), int(last or first, 0) + 1)]


def read_series(row, codes):
    """The commands SKILL1, SKILL2 ... of one row, each with its share of the keys."""
    name, keys = re.fullmatch(r"(.*\D)(\d+)", row.name), row.rest.split()
    if not name or len(keys) not in (0, len(codes)):
        row.fail(f"{len(codes)} commands need a name that ends in a number, and a key for each or none")
    return [dataclasses.replace(row, name=f"{name[1]}{int(name[2]) + i}", id=code, rest="".join(keys[i:i + 1]))
            for i, code in enumerate(codes)]


def get_numbers(command):
    """Those that its texts show: the last one of its name comes first."""
    return re.findall(r"\d+", command.name)[::-1]


def word_commands(commands):
    """Gives each its name and description. Those of a kind, such as SKILL1 and SKILL9, share the words of the first."""
    words = {}
    for row in commands:
        codes = next((codes for codes in COMMAND_TEXTS if row.id in codes), None)
        if not codes:
            row.fail(f"a new command has a code from {NEW_COMMANDS[0]} to {NEW_COMMANDS[-1]}")
        kind = re.sub(r"\d+", "#", row.name)
        words[kind] = row.translations or words.get(kind, {})
        wordings = {language: wording.split(" | ") for language, wording in words[kind].items()}
        if not {"en", "de"} <= wordings.keys() or any(len(wording) != 2 for wording in wordings.values()):
            row.fail("a command needs the lines 'en  NAME | WHAT IT DOES' and 'de  NAME | WHAT IT DOES'")
        number = (get_numbers(row) or [""])[0]
        for column in range(2):
            texts = {language: wording[column].replace("#", number) for language, wording in wordings.items()}
            id = COMMAND_TEXTS[codes] + column * len(codes) + codes.index(row.id)
            row.texts += (Row(row.table, row.line, "text", "-", id, texts.pop("en"), texts),)


def read_table(table):
    rows = []
    for number, line in enumerate(table.read_text(encoding="utf-8").splitlines(), 1):
        line = line.rstrip()
        if not line or line.lstrip().startswith("#"):
            continue
        if match := ROW.fullmatch(line):
            id, *more_ids = read_ids(match[3])
            row = Row(table, number, match[1], match[2], id, match[4] or "")
            stage, _, rest = row.rest.partition(" ")
            if row.kind != "text" and stage in STAGES:
                row.flags, row.rest = STAGES[stage], rest.lstrip()
            # The copies share the translations that follow.
            if row.kind == "command" and more_ids:
                rows += read_series(row, [id, *more_ids])
            else:
                rows += [row, *(dataclasses.replace(row, name="-", id=id) for id in more_ids)]
        elif (match := TRANSLATION.fullmatch(line)) and rows and rows[-1].kind in ("text", "command"):
            if match[1] in rows[-1].translations:
                rows[-1].fail(f"the text has two wordings in '{match[1]}'")
            rows[-1].translations[match[1]] = match[2] or ""
        else:
            sys.exit(f"{table}:{number}: error: expected a kind, a name and an id, or a text's translation")
    commands = [row for row in rows if row.kind == "command"]
    word_commands(commands)
    return rows + [text for row in commands for text in row.texts]


def check_unique(rows):
    seen = {}
    for row in rows:
        if row.kind == "text" and row.id >= TEXTS:
            row.fail(f"the files of texts end at {TEXTS - 1}")
        kind = "text id" if row.kind == "text" else "code" if row.kind in COMMAND_KINDS else "file id"
        keys = [(kind, row.id)] + [("name", row.name)] * (row.name != "-")
        if row.kind == "command":
            keys += (("key", key) for key in row.rest.split())
        for key in keys:
            first = seen.setdefault(key, row)
            if first is not row:
                row.fail(f"this {key[0]} stands in {first.table}:{first.line} already")


def count_parameters(wording):
    return [max(map(int, re.findall(rf"%{kind}(\d)%", wording)), default=0) for kind in ("num", "str")]


def get_text_type(row):
    if not row.rest and row.name != "-":
        row.fail("the text has no wording")
    if "de" not in row.translations and re.search("[a-z]{2}", MARKS.sub("", row.rest)):
        row.fail("the text has no German wording, a line 'de  WORDING' below it")
    numbers, texts = count_parameters(row.rest)
    for language, wording in row.translations.items():
        if any(own > english for own, english in zip(count_parameters(wording), (numbers, texts))):
            row.fail(f"'{language}' shows a parameter that the English wording lacks")
    return f"TTextId<{numbers}, {texts}>"


def read_picture(row):
    """Returns the PictureAsset's initialiser and the painter."""
    match = PICTURE.fullmatch(row.rest) or row.fail("expected WIDTHxHEIGHT, a cut or none, and a painter")
    width, height, x, y = (int(match[i] or 1) for i in (1, 2, 5, 6))
    if not (0 < x <= width and 0 < y <= height):
        row.fail("the picture has no room for its cells")
    columns, lines, cell_width, cell_height = x, y, width // x, height // y
    if match[4] == "":  # cell=
        columns, lines, cell_width, cell_height = cell_width, cell_height, x, y
    elif any(side < 4 or side & (side - 1) for side in (width, height)):
        row.fail("a texture's sides are powers of two, from 4")
    border = f"{round(width / 3)},{round(height / 3)}" if match[3] == "thirds" else match[3] or "0"
    border = ", ".join((border.split(",") * 4)[:4])
    return (f"{{{row.id:#x}, {{{width}, {height}}}, {{{border}}}, {{{columns}, {lines}}}, "
            f"{{{cell_width}, {cell_height}}}}}", match[7])


def make_header(table, rows):
    lines = [f"// Made from {table}: change that.", "#pragma once", '#include "Base/File/Asset.h"']
    if any(row.kind == "text" for row in rows):
        lines.append('#include "Engine/Text/CodedString.h"')
    for row in rows:
        if row.kind in COMMAND_KINDS:
            continue
        if row.kind == "text":
            constant = f"{get_text_type(row)} {row.name}{{{row.id}}}"
        elif row.kind == "picture":
            constant = f"PictureAsset {row.name}{read_picture(row)[0]}"
        else:
            constant = f"FileId {row.name} = {row.id:#x}"
        if row.name != "-":
            lines.append(f"inline constexpr {constant};")
    return lines + make_commands([row for row in rows if row.kind in COMMAND_KINDS])


def get_keys(row):
    """What the C++ code calls F, F5 or PAGE_UP."""
    for key in row.rest.split():
        if re.fullmatch("[0-9A-Z]", key):
            yield f"'{key}'"
        elif re.fullmatch(r"F\d+", key):
            yield f"KEY_F1 + {int(key[1:]) - 1}"
        elif re.search(rf"\bKEY_{re.escape(key)}\b", KEYS.read_text(encoding="utf-8")):
            yield f"KEY_{key}"
        else:
            row.fail(f"{KEYS} has no KEY_{key}")


def make_commands(rows):
    """Their codes, and the tables of Source/Vq/Const/Keys/ConstCommand.h."""
    if not rows:
        return []
    commands = sorted((row for row in rows if row.kind == "command"), key=lambda row: row.id)
    lines = ['#include "Vq/Const/Keys/ConstCommand.h"',
             "enum EConstKey : uint32_t {", *(f"    {row.name} = {row.id}," for row in rows), "};",
             "inline constexpr ConstCommand CONST_COMMANDS[] = {"]
    for row in commands:
        name, description = row.texts
        numbers = ", ".join(get_numbers(row)[:count_parameters(name.rest)[0]])
        lines.append(f"    {{{row.name}, {name.id}, {description.id}, {{{numbers}}}}},")
    return [*lines, "};", "inline constexpr ConstDefaultKey CONST_DEFAULT_KEYS[] = {",
            *(f"    {{{key}, {row.name}}}," for row in commands for key in get_keys(row)), "};"]


def quote(text):
    return f'R"~({text})~"'


def read_painters():
    """For each function below WINDOWS, all sources of its folder, which it can be made from."""
    painters = collections.defaultdict(str)
    for folder in sorted({path.parent for path in WINDOWS.rglob("*.cpp")}):
        sources = "".join(path.read_text(encoding="utf-8") for path in sorted(folder.iterdir()) if path.is_file())
        for name in set(re.findall(r"^\w+ (\w+)\(", sources, re.MULTILINE)):
            painters[name] += sources
    return painters


def make_file(row, painters):
    """Returns what must be declared, the expression that makes the file, and all that the file depends on, less the
    kits below Sandbox/Content."""
    if row.kind == "picture":
        picture, painter = read_picture(row)
        if painter.endswith(".jpg"):
            if not (PHOTOS / painter).is_file():
                row.fail("there is no such photo")
            shown = re.search(r"shown=(\d+)x(\d+)", row.rest)
            dims = f", {{{shown[1]}, {shown[2]}}}" if shown else ""
            return "", f'AssetMakePhoto({picture}, "{painter.removesuffix(".jpg")}"{dims})', row.rest
        density = 2 if "@2x" in row.rest else 1
        return (f"void {painter}(CCanvas&);", f"AssetMakePicture({picture}, {density}, {painter})",
                row.rest + painters[painter])
    if row.kind == "form":
        source = row.table.parent / row.rest
        text = source.read_text(encoding="utf-8") if source.is_file() else row.fail(f"there is no {source}")
        return "", f"AssetMakeForm({quote(text)})", text
    if not re.fullmatch(r"\w+", row.rest):
        row.fail("expected the function that makes the file")
    recipe = row.rest + painters[row.rest]
    if row.kind == "sound":
        return f"CSynth {row.rest}();", f"{row.rest}().Encode()", recipe
    return f"ByteArray {row.rest}();", f"{row.rest}()", recipe


def make_list(rows):
    declarations, texts, files, painters = set(), [], [], read_painters()
    for row in rows:
        if row.kind in COMMAND_KINDS:
            continue
        if row.kind == "text":
            for language, wording in ({"en": row.rest} | row.translations).items():
                wording = wording.replace(r"\n", "\n").replace(r"\s", " ")
                texts.append(f"    {{{row.id}, TEXT_LANGUAGE_{LANGUAGES[language]}, u{quote(wording)}}},")
            continue
        declaration, expression, recipe = make_file(row, painters)
        declarations.add(declaration)
        files.append(f'    {{{row.id:#x}, "{row.name}", {row.flags}, {zlib.crc32(recipe.encode())}u, '
                     f"[] {{ return {expression}; }}}},")
    return ["// Made from all tables of assets: change those.", '#include "Sandbox/Content/Assets/AssetList.h"',
            *sorted(declarations),
            "static constexpr AssetText s_texts[] = {", *texts, "};",
            "static constexpr AssetFile s_files[] = {", *files, "};",
            "std::span<const AssetText> AssetGetTexts() { return s_texts; }",
            "std::span<const AssetFile> AssetGetFiles() { return s_files; }"]


def make_photos():
    """In a file of their own, which rarely changes."""
    escapes = [f"\\{byte:o}" for byte in range(256)]
    photos = {path.stem: path.read_bytes() for path in sorted(PHOTOS.glob("*.jpg"))}
    return ['#include "Sandbox/Content/Photos/Photos.h"', "static constexpr PhotosFile s_files[] = {",
            *(f'    {{"{name}", {{"{"".join(map(escapes.__getitem__, photo))}", {len(photo)}}}}},'
              for name, photo in photos.items()), "};",
            "std::span<const PhotosFile> PhotosGetAll() { return s_files; }",
            f"uint32_t PhotosGetDigest() {{ return {zlib.crc32(b''.join(photos.values()))}u; }}"]


def write(path, lines):
    text = "\n".join(lines) + "\n"
    if not path.is_file() or path.read_text(encoding="utf-8") != text:
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(text, encoding="utf-8")


def main(output, *tables):
    tables = {table: read_table(table) for table in map(pathlib.Path, tables)}
    every_row = [row for rows in tables.values() for row in rows]
    check_unique(every_row)
    for table, rows in tables.items():
        write(pathlib.Path(output, str(table.parent).removeprefix("Source/"), "Assets.h"), make_header(table, rows))
    write(pathlib.Path(output, "AssetTables.cpp"), make_list(every_row))
    write(pathlib.Path(output, "AssetPhotos.cpp"), make_photos())


main(*sys.argv[1:])
