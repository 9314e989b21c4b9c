// The precompiled headers need a file to be compiled with: see Folders.cmake.
