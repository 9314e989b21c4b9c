// Part of every program that is built with the sanitizers: what they needn't tell about the system's
// libraries.

extern "C" {

// Graphics drivers and the sound system keep some memory until the process ends.
const char* __lsan_default_suppressions() {
    return "leak:libdbus-1.so\n"
           "leak:swrast_dri.so\n"
           "leak:libasound.so\n";
}

// They are not built with the thread sanitizer, which so misses how their threads wait for each other.
const char* __tsan_default_suppressions() {
    return "race:libglib-2.0.so\n"
           "race:libgio-2.0.so\n"
           "called_from_lib:swrast_dri.so\n"
           "race:swrast_dri.so\n"
           "mutex:swrast_dri.so\n"
           "race:libLLVM\n"  // compiles for the software renderer
           "mutex:__register_frame_info\n";
}

// Its search for deadlocks misreads the X libraries, and the software renderer's compiler overflows it.
const char* __tsan_default_options() { return "detect_deadlocks=0"; }

// The sanitizer guesses where the thread variables of such libraries lie, and a wrong guess ends it.
const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

// A library that is gone has no name in the reports, so all of them stay.
int dlclose(void*) { return 0; }
}
