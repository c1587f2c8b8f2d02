// What the browser's C library declares and does not have. Nothing needs a real answer.
#include <EGL/egl.h>
#include <execinfo.h>
#include <link.h>
#include <sched.h>
#include <sys/file.h>
#include <sys/resource.h>

#include <algorithm>
#include <thread>

extern "C" {

int backtrace(void**, int) { return 0; }
char** backtrace_symbols(void* const*, int) { return nullptr; }
int dl_iterate_phdr(int (*)(dl_phdr_info*, size_t, void*), void*) { return 0; }
int sigaltstack(const void*, void*) { return 0; }
int flock(int, int) { return 0; }
int syncfs(int) { return 0; }
EGLBoolean eglSurfaceAttrib(EGLDisplay, EGLSurface, EGLint, EGLint) { return EGL_FALSE; }
int setpriority(int, id_t, int) { return 0; }

/** A thread begins at once only if the page has it ready, so there are not to be many. */
int sched_getaffinity(pid_t, size_t size, cpu_set_t* processors) {
    CPU_ZERO_S(size, processors);
    const unsigned count = std::min(4u, std::thread::hardware_concurrency());
    for (unsigned i = 0; i < count; ++i) CPU_SET_S(i, size, processors);
    return 0;
}
int __sched_cpucount(size_t size, const cpu_set_t* processors) {
    int count = 0;
    for (size_t i = 0; i < 8 * size; ++i) count += CPU_ISSET_S(i, size, processors) ? 1 : 0;
    return count;
}
}
