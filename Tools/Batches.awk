# Batches.awk FILE...: sorts source files into batches for the compiler, one on each line, with semicolons between.
# What a file hides in its unnamed namespace is shared by its whole batch, and would silently take part in the others'
# calls. So no two files of a batch have a hidden name in common.
#     -v size=6         holds at most so many files
#     -v batch=OUTPUT   writes one batch of all the files, and fails where they have grown a common name since
function Note(name) {
    if (name == "") return
    if (hidden) hides[file, name] = 1
    if (!((file, name) in has)) names[file] = names[file] name " "
    has[file, name] = 1
}

# Notes the names that a declaration has besides its first, as in "float ROW = 1, EDGE = 2;".
function NoteOthers(text,    name) {
    while (match(text, /(^ +|, )[A-Za-z0-9_]+(\[[^]]*\])* ?[={;]/)) {
        name = substr(text, RSTART, RLENGTH)
        text = substr(text, RSTART + RLENGTH)
        sub(/^[ ,]+/, "", name)
        sub(/[^A-Za-z0-9_].*/, "", name)
        Note(name)
    }
}

# Returns a name that one of the files hides and the other has too.
function FindCommon(one, other,    list, count, i) {
    count = split(names[one], list, " ")
    for (i = 1; i <= count; ++i)
        if (((other, list[i]) in has) && (((one, list[i]) in hides) || ((other, list[i]) in hides))) return list[i]
    return ""
}

FNR == 1 { file = FILENAME; files[++count] = file; unnamed = enumerators = 0 }
# The macros of X11 would break other files' headers.
/^#include <X11\// { alone[file] = 1 }
/^namespace {/ { unnamed = 1 }
/^}  \/\/ namespace$/ { unnamed = 0 }
/^#define / { hidden = 1; sub(/\(.*/, "", $2); Note($2) }

# The code is formatted, so what isn't indented is a declaration of the file.
/^[A-Za-z]/ { isVariable = !/^(namespace|using|template|struct|class|enum|extern)/ && !/^[^=]*\(/ }
isVariable { hidden = 1; NoteOthers($0) }
/;( *\/\/.*)?$/ { isVariable = 0 }
# A table whose type has no name has its own behind the type.
/^} [A-Za-z0-9_]+(\[[^]]*\])* ?[=;]/ { hidden = unnamed; sub(/[^A-Za-z0-9_].*/, "", $2); Note($2) }
/^[A-Za-z]/ && !/^(namespace|TEST|INSTANTIATE|static_assert|extern|using namespace)/ {
    hidden = unnamed || /^(static|constexpr|const) /
    line = $0
    while (sub(/<[^<>]*>/, "", line)) {}
    sub(/^template /, "", line)
    enumerators = line ~ /^enum [^c]/
    if (match(line, /^(struct|class|union|enum|enum class) [A-Za-z0-9_]+/) || match(line, /^using [A-Za-z0-9_]+/))
        line = substr(line, 1, RLENGTH)
    else if (match(line, /[A-Za-z0-9_:]+(\[[^]]*\])* ?[=({;]/))
        line = substr(line, RSTART, RLENGTH)
    else
        next
    sub(/(\[[^]]*\])* ?[=({;]$/, "", line)
    sub(/^.* /, "", line)
    if (line !~ /::|^operator/) Note(line)
}
enumerators {
    line = $0
    sub(/\/\/.*/, "", line)
    sub(/^[^{]*{/, "", line)
    enumerators = line !~ /}/
    sub(/}.*/, "", line)
    values = split(line, value, ",")
    for (i = 1; i <= values; ++i)
        if (match(value[i], /[A-Za-z][A-Za-z0-9_]*/)) Note(substr(value[i], RSTART, RLENGTH))
}

END {
    if (batch) {
        for (i = 1; i <= count; ++i)
            for (j = 1; j < i; ++j)
                if (common = FindCommon(files[i], files[j])) {
                    print files[j] " and " files[i] " are compiled together, and both have " common \
                        ". Give one a better name; or run cmake again, which parts them." > "/dev/stderr"
                    exit 1
                }
        for (i = 1; i <= count; ++i) print "#include \"" files[i] "\"" > batch
        exit
    }
    for (i = 1; i <= count; ++i) {
        for (b = alone[files[i]] ? batches + 1 : 1; b <= batches; ++b) {
            if (held[b] >= size) continue
            members = split(batched[b], member, ";")
            for (m = 1; m <= members && !FindCommon(files[i], member[m]); ++m) {}
            if (m > members) break
        }
        if (b > batches) batches = b
        batched[b] = batched[b] (held[b]++ ? ";" : "") files[i]
        if (alone[files[i]]) held[b] = size
    }
    for (b = 1; b <= batches; ++b) print batched[b]
}
