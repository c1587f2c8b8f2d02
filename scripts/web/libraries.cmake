# What Debian has only for Linux, as one project for the web. The libraries' own build files ask the compiler hundreds of
# questions, which takes longer than compiling; the answers are the same each time and stand here.
cmake_minimum_required(VERSION 3.20)
project(libraries C CXX)
set(CMAKE_CXX_STANDARD 17)

# library(NAME FOLDER FILES...) leaves the folder's whole path in NAME_SOURCE.
function(library name folder)
    file(GLOB folder ${PROJECT_SOURCE_DIR}/${folder})
    list(TRANSFORM ARGN PREPEND ${folder}/)
    file(GLOB files ${ARGN})
    add_library(${name} STATIC ${files})
    target_include_directories(${name} PRIVATE ${folder})
    install(TARGETS ${name} DESTINATION lib)
    set(${name}_SOURCE ${folder} PARENT_SCOPE)
endfunction()
function(leave_out target expression)
    get_target_property(files ${target} SOURCES)
    list(FILTER files EXCLUDE REGEX "${expression}")
    set_property(TARGET ${target} PROPERTY SOURCES ${files})
endfunction()

# The longest file of all comes first.
library(harfbuzz harfbuzz-* src/harfbuzz.cc)
target_compile_definitions(harfbuzz PRIVATE HAVE_PTHREAD HAVE_UNISTD_H HAVE_SYS_MMAN_H)
install(DIRECTORY ${harfbuzz_SOURCE}/src/ DESTINATION include/harfbuzz FILES_MATCHING PATTERN hb*.h)

library(icuuc icu/source common/*.cpp)
library(icudata icu/source stubdata/*.cpp)
# Of this part the game wants regular expressions and the order of letters; dates and numbers are most of it.
library(icui18n icu/source i18n/regex*.cpp i18n/rematch.cpp i18n/repattrn.cpp i18n/uregex*.cpp i18n/ucln_in.cpp
        i18n/col*.cpp i18n/uitercollationiterator.cpp i18n/utf*collationiterator.cpp i18n/rulebasedcollator.cpp
        i18n/sortkey.cpp i18n/bocsu.cpp i18n/ucol.cpp i18n/ucol_res.cpp i18n/ucoleitr.cpp)
foreach(part icuuc icudata icui18n)
    target_compile_definitions(${part} PRIVATE U_STATIC_IMPLEMENTATION U_ATTRIBUTE_DEPRECATED= ICU_DATA_DIR="/icu"
        UCONFIG_NO_LEGACY_CONVERSION=1 UCONFIG_NO_IDNA=1)
    target_include_directories(${part} PRIVATE ${icuuc_SOURCE}/common ${icuuc_SOURCE}/i18n)
    # Most of the time goes into the same few headers.
    target_precompile_headers(${part} PRIVATE <unicode/utypes.h> <unicode/unistr.h> <unicode/uniset.h> <unicode/locid.h>)
endforeach()
target_compile_definitions(icuuc PRIVATE U_COMMON_IMPLEMENTATION)
target_compile_definitions(icudata PRIVATE U_COMMON_IMPLEMENTATION)
target_compile_definitions(icui18n PRIVATE U_I18N_IMPLEMENTATION)
# They choose what the system's headers offer.
foreach(file putil umutex cwchar static_unicode_sets)
    set_source_files_properties(${icuuc_SOURCE}/common/${file}.cpp PROPERTIES SKIP_PRECOMPILE_HEADERS ON)
endforeach()
install(DIRECTORY ${icuuc_SOURCE}/common/unicode ${icuuc_SOURCE}/i18n/unicode DESTINATION include)

library(SDL2 SDL2-* src/*.c)
foreach(part atomic audio audio/dummy audio/disk audio/emscripten cpuinfo events file filesystem/emscripten haptic
        haptic/dummy joystick joystick/emscripten joystick/virtual libm loadso/dlopen loadso/dummy locale
        locale/emscripten misc misc/emscripten power power/emscripten render render/opengles2 render/software sensor
        sensor/dummy stdlib thread thread/pthread thread/generic timer timer/unix video video/dummy video/emscripten
        video/yuv2rgb)
    file(GLOB files ${SDL2_SOURCE}/src/${part}/*.c)
    target_sources(SDL2 PRIVATE ${files})
endforeach()
# Those that threads replace.
leave_out(SDL2 "thread/generic/SDL_(sysmutex|syssem|systhread|systls|syscond|sysrwlock).c")
target_include_directories(SDL2 PRIVATE ${SDL2_SOURCE}/include ${SDL2_SOURCE}/src ${SDL2_SOURCE}/src/video/khronos)
install(DIRECTORY ${SDL2_SOURCE}/include/ DESTINATION include/SDL2)

library(z zlib-* *.c)
target_compile_definitions(z PRIVATE HAVE_UNISTD_H HAVE_STDARG_H)
install(FILES ${z_SOURCE}/zlib.h ${z_SOURCE}/zconf.h DESTINATION include)

library(png16 libpng-* png*.c)
leave_out(png16 "pngtest.c")
configure_file(${png16_SOURCE}/scripts/pnglibconf.h.prebuilt ${png16_SOURCE}/pnglibconf.h COPYONLY)
target_include_directories(png16 PRIVATE ${z_SOURCE})
install(FILES ${png16_SOURCE}/png.h ${png16_SOURCE}/pngconf.h ${png16_SOURCE}/pnglibconf.h DESTINATION include)

# The game reads pictures of these two kinds, and writes none.
library(jpeg libjpeg-turbo-* jd*.c jidct*.c jquant*.c jcomapi.c jerror.c jutils.c jmemmgr.c jmemnobs.c jaricom.c
        jsimd_none.c)
leave_out(jpeg "/(jdcol565|jdcolext|jdmrg565|jdmrgext|jdatadst|jdatadst-tj|jdatasrc-tj).c")
set(JPEG_LIB_VERSION 62)
set(LIBJPEG_TURBO_VERSION_NUMBER 0)
set(D_ARITH_CODING_SUPPORTED ON)
set(MEM_SRCDST_SUPPORTED ON)
set(BITS_IN_JSAMPLE 8)
set(INLINE inline)
set(THREAD_LOCAL _Thread_local)
set(SIZE_T 4)
foreach(file jconfig jconfigint jversion)
    configure_file(${jpeg_SOURCE}/${file}.h.in ${jpeg_SOURCE}/${file}.h)
endforeach()
install(FILES ${jpeg_SOURCE}/jpeglib.h ${jpeg_SOURCE}/jconfig.h ${jpeg_SOURCE}/jmorecfg.h ${jpeg_SOURCE}/jerror.h
        DESTINATION include)

library(webp libwebp-* src/dec/*.c src/dsp/*.c src/utils/*.c)
leave_out(webp "_(sse2|sse41|neon|msa|mips32|mips_dsp_r2).c")
leave_out(webp "/(enc|cost|ssim|lossless_enc|[a-z_]*encode_utils|bit_writer_utils).c")
target_compile_definitions(webp PRIVATE WEBP_USE_THREAD)
install(DIRECTORY ${webp_SOURCE}/src/webp DESTINATION include FILES_MATCHING PATTERN *.h)

library(mpg123 mpg123-* src/libmpg123/*.c src/compat/compat.c src/compat/compat_str.c)
leave_out(mpg123 "_(altivec|arm|i386|i486).c|/(calctables|dither|testcpu).c")
file(WRITE ${mpg123_SOURCE}/src/config.h "")
target_compile_definitions(mpg123 PRIVATE OPT_GENERIC REAL_IS_FLOAT ACCURATE_ROUNDING FRAME_INDEX GAPLESS IEEE_FLOAT
    INDEX_SIZE=1000 USE_NEW_HUFFTABLE SIZEOF_OFF_T=8 HAVE_ATOLL HAVE_DIRENT_H HAVE_INTTYPES_H HAVE_STRERROR
    HAVE_STRINGS_H HAVE_SYS_TYPES_H HAVE_SYS_STAT_H HAVE_UNISTD_H)
target_include_directories(mpg123 PRIVATE ${mpg123_SOURCE}/src ${mpg123_SOURCE}/src/include)
install(FILES ${mpg123_SOURCE}/src/include/mpg123.h ${mpg123_SOURCE}/src/include/fmt123.h DESTINATION include)

library(freetype freetype-*
        src/base/ftbase.c src/base/ftbbox.c src/base/ftbdf.c src/base/ftbitmap.c src/base/ftcid.c src/base/ftdebug.c
        src/base/ftfstype.c src/base/ftgasp.c src/base/ftglyph.c src/base/ftgxval.c src/base/ftinit.c src/base/ftmm.c
        src/base/ftotval.c src/base/ftpatent.c src/base/ftpfr.c src/base/ftstroke.c src/base/ftsynth.c
        src/base/fttype1.c src/base/ftwinfnt.c builds/unix/ftsystem.c src/autofit/autofit.c src/bdf/bdf.c
        src/bzip2/ftbzip2.c src/cache/ftcache.c src/cff/cff.c src/cid/type1cid.c src/gzip/ftgzip.c src/lzw/ftlzw.c
        src/pcf/pcf.c src/pfr/pfr.c src/psaux/psaux.c src/pshinter/pshinter.c src/psnames/psnames.c
        src/raster/raster.c src/sdf/sdf.c src/sfnt/sfnt.c src/smooth/smooth.c src/svg/svg.c src/truetype/truetype.c
        src/type1/type1.c src/type42/type42.c src/winfonts/winfnt.c)
target_compile_definitions(freetype PRIVATE FT2_BUILD_LIBRARY FT_CONFIG_OPTION_SYSTEM_ZLIB FT_CONFIG_OPTION_USE_PNG
    HAVE_FCNTL_H HAVE_UNISTD_H)
target_include_directories(freetype PRIVATE ${freetype_SOURCE}/include ${z_SOURCE} ${png16_SOURCE})
install(DIRECTORY ${freetype_SOURCE}/include/ DESTINATION include/freetype2 FILES_MATCHING PATTERN *.h)

library(expat libexpat-*/expat lib/*.c)
leave_out(expat "xmltok_(impl|ns).c")
file(WRITE ${expat_SOURCE}/expat_config.h "")
target_compile_definitions(expat PRIVATE BYTEORDER=1234 XML_CONTEXT_BYTES=1024 XML_DEV_URANDOM XML_DTD XML_NS
    HAVE_UNISTD_H HAVE_FCNTL_H)
install(FILES ${expat_SOURCE}/lib/expat.h ${expat_SOURCE}/lib/expat_external.h DESTINATION include)

library(fontconfig fontconfig-* src/*.c)
leave_out(fontconfig "fcarch.c|fcwindows.c")
foreach(file config.h src/fcalias.h src/fcaliastail.h src/fcftalias.h src/fcftaliastail.h)
    file(WRITE ${fontconfig_SOURCE}/${file} "")
endforeach()
# A table of names, which is cut out of a file for the preprocessor.
execute_process(
    COMMAND clang-19 -E -P -I. src/fcobjshash.gperf.h
    COMMAND sed "/CUT_OUT_BEGIN/,/CUT_OUT_END/d; s/^ *//; s/ *, */,/; /^$/d"
    COMMAND gperf --pic -m 100 --output-file=src/fcobjshash.h
    WORKING_DIRECTORY ${fontconfig_SOURCE} COMMAND_ERROR_IS_FATAL ANY)
target_compile_definitions(fontconfig PRIVATE FC_CACHEDIR="/tmp/fonts" CONFIGDIR="/etc/fonts/conf.d"
    FONTCONFIG_PATH="/etc/fonts" FC_TEMPLATEDIR="/etc/fonts" FC_DEFAULT_FONTS="<dir>/fonts</dir>" FC_GPERF_SIZE_T=size_t
    FLEXIBLE_ARRAY_MEMBER= SIZEOF_VOID_P=4 ALIGNOF_VOID_P=4 ALIGNOF_DOUBLE=8 HAVE_DIRENT_H HAVE_FCNTL_H
    HAVE_FT_DONE_MM_VAR HAVE_FT_GET_BDF_PROPERTY HAVE_FT_GET_PS_FONT_INFO HAVE_FT_GET_X11_FONT_FORMAT
    HAVE_INTEL_ATOMIC_PRIMITIVES HAVE_LINK HAVE_LSTAT HAVE_MKSTEMP HAVE_PTHREAD HAVE_RANDOM HAVE_READLINK HAVE_STRERROR
    HAVE_STRUCT_DIRENT_D_TYPE HAVE_SYS_PARAM_H HAVE_SYS_STAT_H HAVE_SYS_TYPES_H HAVE_UNISTD_H)
target_include_directories(fontconfig PRIVATE ${freetype_SOURCE}/include ${expat_SOURCE}/lib)
install(DIRECTORY ${fontconfig_SOURCE}/fontconfig DESTINATION include FILES_MATCHING PATTERN *.h)
