#include "Vq/Account/Cli/AccountCliTemplate.h"

#include "Base/Os/DiskFile.h"
#include "Base/Os/Exe.h"
#include "Base/Os/Path.h"
#include "Base/Rtl/Str.h"
#include "Vq/Account/Cli/AccountState.h"

using Record = AccountTemplateRecord;

static constexpr char16_t SEPARATOR = u'\\';
static constexpr std::string_view EXTENSION = ".txt";
static constexpr size_t NAME_UNITS_MAX = 259;
static constexpr size_t READ_BYTES_MAX = 1024;  // far more than a code has; a file may have notes after it

std::u16string AccountCliTemplateCleanName(std::u16string_view name) {
    std::u16string clean;
    clean.reserve(name.size());
    for (const char16_t unit : name) {
        const bool isBanned = unit < u' ' || std::u16string_view(u".*:/<>|\"?").find(unit) != name.npos;
        const bool leads = clean.empty() && (unit == u' ' || unit == SEPARATOR);
        const bool endsEmptyStep = unit == SEPARATOR && clean.ends_with(SEPARATOR);
        if (!isBanned && !leads && !endsEmptyStep && clean.size() < NAME_UNITS_MAX) clean += unit;
    }
    clean.erase(clean.find_last_not_of(u" \\") + 1);
    return clean;
}

std::string AccountCliTemplateGetDirPath(EAccountTemplateType type) {
    static constexpr const char* FOLDERS[ACCOUNT_TEMPLATE_TYPES] = {"Templates/Skills",
                                                                    "Templates/Equipment"};
    ASSERT(type < ACCOUNT_TEMPLATE_TYPES);
    return PathCombine(InGetUserDataPath(), FOLDERS[type]);
}

// Names and files

static std::u16string GetKey(EAccountTemplateType type, std::u16string_view name) {
    return StrLower(static_cast<char16_t>(u'0' + type) + std::u16string(name));
}

// Makes the record of a path. The name is the path without the first `rootSize` and the last `suffixSize`
// bytes.
static Record MakeRecord(EAccountTemplateType type, std::string path, size_t rootSize, size_t suffixSize) {
    std::u16string name =
        StrFromUtf8(std::string_view(path).substr(rootSize, path.size() - rootSize - suffixSize));
    std::erase(name, SEPARATOR);  // of a file that somebody else named
    std::ranges::replace(name, u'/', SEPARATOR);
    name = AccountCliTemplateCleanName(name);
    return {.type = type, .key = GetKey(type, name), .name = std::move(name), .path = std::move(path)};
}

// The folder's entry that has this name in any case, or else the name as given.
static std::string FindOnDisk(const std::string& folder, std::string_view name, uint32_t flags) {
    const std::string wanted = folder + '/' + std::string(name);
    const TArray<PathEntry> found = PathFindFiles(wanted, flags);
    return found.IsEmpty() || std::ranges::count(found, wanted, &PathEntry::path) ? wanted : found[0].path;
}

// The record for a template of this name. Existing folders keep their case, and so does an existing file
// unless `takesCase`.
static Result<Record> PlaceRecord(EAccountTemplateType type, std::u16string_view typedName, bool takesCase) {
    const std::string name = StrToUtf8(AccountCliTemplateCleanName(typedName));
    if (name.empty()) return FailCode(ACCOUNT_TEMPLATE_ERROR_NAME, "A template needs a name");
    const std::string root = AccountCliTemplateGetDirPath(type);
    std::string path = root;
    std::string_view rest = name;
    for (size_t end; (end = rest.find('\\')) != rest.npos; rest.remove_prefix(end + 1))
        path = FindOnDisk(path, rest.substr(0, end), PATH_FIND_DIRECTORIES);
    const std::string file = std::string(rest).append(EXTENSION);
    path = takesCase ? path + '/' + file : FindOnDisk(path, file, PATH_FIND_FILES);
    return MakeRecord(type, path, root.size(), EXTENSION.size());
}

template <class T>
static Result<T> OfFile(Result<T> result) {
    if (!result) return Failure{result.GetFailure().text, ACCOUNT_TEMPLATE_ERROR_FILE};
    return result;
}

static Result<void> MakeFolderOf(const Record& record) {
    return OfFile(PathCreateDirectory(record.path.substr(0, record.path.rfind('/'))));
}

static Result<std::string> ReadBeginning(const std::string& path) {
    TRY(DiskFileGetInfo(path));
    const std::unique_ptr<IDiskFile> file = TRY(DiskFileOpen(path, DISK_FILE_READ));
    std::string text(std::min<uint64_t>(file->GetSize(), READ_BYTES_MAX), '\0');
    TRY(file->Read(0, std::as_writable_bytes(std::span(text))));
    return text;
}

static Result<void> Read(Record& record) {
    if (record.data) return {};
    const std::u16string code = StrFromUtf8(TRY(OfFile(ReadBeginning(record.path))));
    if (record.type == ACCOUNT_TEMPLATE_TYPE_SKILL)
        record.data = AccountTemplateDecodeSkill(code);
    else
        record.data = AccountTemplateDecodeEquip(code);
    if (!record.data) return FailCode(ACCOUNT_TEMPLATE_ERROR_CODE, "%s holds no template", record.path);
    return {};
}

// Listing

static void List(AccountTemplateTable& table, EAccountTemplateType type, std::string_view suffix,
                 uint32_t flags) {
    const std::string root = AccountCliTemplateGetDirPath(type);
    // "Healer 1.2.txt" is listed as "Healer 12", too, but only where no file has that very name.
    const auto isNamedSo = [&](const Record& record) {
        return record.path.size() == root.size() + 1 + StrToUtf8(record.name).size() + suffix.size();
    };
    for (PathEntry& entry : PathFindFiles((root + "/*").append(suffix), flags | PATH_FIND_RECURSIVE)) {
        Record record = MakeRecord(type, std::move(entry.path), root.size(), suffix.size());
        if (record.name.empty()) continue;
        if (Record* const known = table.FindByName(record.key); !known) {
            table.Add(std::move(record));
        } else if (isNamedSo(record) && !isNamedSo(*known)) {
            known->name = std::move(record.name);
            known->path = std::move(record.path);
        }
    }
}

void AccountCliTemplateLoad(EAccountTemplateType type) {
    if (AccountCliTemplateIsReady(type)) return;
    AccountState& state = AccountGetState();
    List(state.folders, type, {}, PATH_FIND_DIRECTORIES);
    List(state.templates, type, EXTENSION, PATH_FIND_FILES);
    state.isLoaded[type] = true;
    FrameBroadcastMsg(UI_MSG_TEMPLATES_LOADED, type);
}

bool AccountCliTemplateIsReady(EAccountTemplateType type) {
    ASSERT(type < ACCOUNT_TEMPLATE_TYPES);
    return AccountGetState().isLoaded[type];
}

// Adds the record, and the records of new folders.
static void Remember(Record record) {
    AccountState& state = AccountGetState();
    if (record.name.find(SEPARATOR) != record.name.npos)
        List(state.folders, record.type, {}, PATH_FIND_DIRECTORIES);
    FrameBroadcastMsg(UI_MSG_TEMPLATE_ADDED, state.templates.Add(std::move(record)).id);
}

static void Forget(uint32_t id) {
    AccountGetState().templates.Remove(id);
    FrameBroadcastMsg(UI_MSG_TEMPLATE_REMOVED, id);
}

void AccountCliTemplateUnload(EAccountTemplateType type) {
    ASSERT(type < ACCOUNT_TEMPLATE_TYPES);
    AccountState& state = AccountGetState();
    for (uint32_t cursor = 0; const Record* folder = state.folders.Next(cursor);)
        if (folder->type == type) state.folders.Remove(folder->id);
    for (uint32_t cursor = 0; const Record* record = state.templates.Next(cursor);)
        if (record->type == type) Forget(record->id);
    state.isLoaded[type] = false;
}

static bool FindNext(const AccountTemplateTable& table, EAccountTemplateType type, std::u16string_view folder,
                     uint32_t& id) {
    for (uint32_t cursor = id + 1; const Record* record = table.Next(cursor);) {
        const std::u16string& name = record->name;
        if (record->type == type && name.starts_with(folder) &&
            name.find(SEPARATOR, folder.size()) == name.npos) {
            id = record->id;
            return true;
        }
    }
    id = 0;
    return false;
}

bool AccountCliTemplateFindNext(EAccountTemplateType type, std::u16string_view folder, uint32_t& id) {
    return FindNext(AccountGetState().templates, type, folder, id);
}

bool AccountCliTemplateDirFindNext(EAccountTemplateType type, std::u16string_view folder, uint32_t& dirId) {
    return FindNext(AccountGetState().folders, type, folder, dirId);
}

std::u16string_view AccountCliTemplateGetName(uint32_t id) {
    const std::u16string_view name = AccountGetState().templates.Get(id).name;
    return name.substr(name.rfind(SEPARATOR) + 1);
}

std::u16string_view AccountCliTemplateGetFolder(uint32_t id) {
    const std::u16string_view name = AccountGetState().templates.Get(id).name;
    return name.substr(0, name.rfind(SEPARATOR) + 1);
}

std::u16string_view AccountCliTemplateGetDirName(uint32_t dirId) {
    return AccountGetState().folders.Get(dirId).name;
}
EAccountTemplateType AccountCliTemplateGetType(uint32_t id) {
    return AccountGetState().templates.Get(id).type;
}

// Reading and changing

template <EAccountTemplateType TYPE>
static Result<std::variant_alternative_t<TYPE, AccountTemplateData>> GetData(uint32_t id) {
    Record& record = AccountGetState().templates.Get(id);
    ASSERT(record.type == TYPE);
    TRY(Read(record));
    return std::get<TYPE>(*record.data);
}

Result<AccountTemplateDataSkill> AccountCliTemplateGetSkill(uint32_t id) {
    return GetData<ACCOUNT_TEMPLATE_TYPE_SKILL>(id);
}
Result<AccountTemplateDataEquip> AccountCliTemplateGetEquip(uint32_t id) {
    return GetData<ACCOUNT_TEMPLATE_TYPE_EQUIP>(id);
}

Result<void> AccountCliTemplateSave(std::u16string_view name, const AccountTemplateData& data) {
    Record fresh = TRY(PlaceRecord(EAccountTemplateType(data.index()), name, false));
    const auto code = std::visit([](const auto& each) { return AccountTemplateEncode(each); }, data);
    if (!code) return FailCode(ACCOUNT_TEMPLATE_ERROR_CODE, "No code can hold the template");

    const std::string text = StrToUtf8(*code);
    TRY(MakeFolderOf(fresh));
    TRY(OfFile(DiskFileReplace(fresh.path, std::as_bytes(std::span(text)))));
    fresh.data = data;
    if (Record* const known = AccountGetState().templates.FindByName(fresh.key)) {
        known->path = std::move(fresh.path);
        known->data = std::move(fresh.data);
        FrameBroadcastMsg(UI_MSG_TEMPLATE_CHANGED, known->id);
    } else {
        Remember(std::move(fresh));
    }
    return {};
}

// Renames the file, so that there is a file at every moment.
Result<void> AccountCliTemplateRename(uint32_t id, std::u16string_view newName) {
    AccountTemplateTable& templates = AccountGetState().templates;
    Record& old = templates.Get(id);
    const bool changesCase = GetKey(old.type, AccountCliTemplateCleanName(newName)) == old.key;
    Record fresh = TRY(PlaceRecord(old.type, newName, changesCase));
    TRY(Read(old));
    const Record* namesake = templates.FindByName(fresh.key);
    if (namesake && namesake != &old)
        return FailCode(ACCOUNT_TEMPLATE_ERROR_FILE, "Another template has that name");
    TRY(MakeFolderOf(fresh));
    TRY(OfFile(DiskFileMove(old.path, fresh.path)));

    if (namesake) {
        old.name = fresh.name;
        old.path = fresh.path;
        FrameBroadcastMsg(UI_MSG_TEMPLATE_CHANGED, id);
    } else {
        fresh.data = old.data;
        Remember(std::move(fresh));
        Forget(id);
    }
    return {};
}

Result<void> AccountCliTemplateDelete(uint32_t id) {
    TRY(OfFile(DiskFileDelete(AccountGetState().templates.Get(id).path)));
    Forget(id);
    return {};
}
