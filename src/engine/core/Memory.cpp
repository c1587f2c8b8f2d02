#include "engine/core/Memory.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace engine {

void ReturnFreeMemory() {
#ifdef __GLIBC__
    malloc_trim(0);
#endif
}

}  // namespace engine
