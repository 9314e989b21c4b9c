// The catalogue as the file server's content.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Server/File/FileServer.h"

// The catalogue outlives what is returned.
FileServerContent FileServerGetContent(const CCatalog& catalog);

// The archive files that a model or a map names, each once. What others name is fetched when it is opened.
TArray<FileId> FileServerFindDependencies(std::span<const std::byte> file);
