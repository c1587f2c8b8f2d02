#pragma once

#include <boost/describe.hpp>
#include <cstdint>

#include "framework/Game.h"

namespace game {

/** Files name languages like this; saved games hold the numbers. */
enum class Languages : int32_t {
    en_US = 0,
    es_ES = 1,
    de_DE = 2,
    fr_FR = 3,
    it_IT = 4,
    ja_JP = 5,
    pt_PT = 6,
    ru_RU = 7,
    zh_CN = 8,
    id_ID = 9,
    ur_PK = 10,
    hi_IN = 11,
    ar_SA = 12,
    pa_IN = 13,
    jv_ID = 14,
    te_IN = 15,
    mr_IN = 16,
    ta_IN = 17,
    vi_VN = 18,
    ko_KR = 19,
    bn_BD = 20,
    pl_PL = 21,
    tr_TR = 22,
    fa_IR = 23,
    uk_UA = 24,
    ro_RO = 25,
    nl_NL = 26,
    hu_HU = 27,
    sv_SE = 28,
    fi_FI = 29,
    el_GR = 30,
    pt_BR = 31,
    zh_Hant = 32,
    es_419 = 33,
    /** The player has not chosen. */
    None = INT32_MAX
};
BOOST_DESCRIBE_ENUM(Languages, en_US, es_ES, de_DE, fr_FR, it_IT, ja_JP, pt_PT, ru_RU, zh_CN, id_ID, ur_PK, hi_IN,
                    ar_SA, pa_IN, jv_ID, te_IN, mr_IN, ta_IN, vi_VN, ko_KR, bn_BD, pl_PL, tr_TR, fa_IR, uk_UA, ro_RO,
                    nl_NL, hu_HU, sv_SE, fi_FI, el_GR, pt_BR, zh_Hant, es_419, None)

}  // namespace game
