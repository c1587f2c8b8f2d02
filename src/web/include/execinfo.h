#pragma once

/** A browser shows nobody where the program is. All of these answer with nothing. */
extern "C" {
int backtrace(void** frames, int most);
char** backtrace_symbols(void* const* frames, int count);
}
