#include "engine/text/JapanesePhrases.h"

#include <algorithm>

namespace engine {
namespace {

using View = std::u16string_view;

enum class Kind { Sign, Digit, Hiragana, Katakana, Kanji };
/** At a joint only long phrases are broken. */
enum class Rest { None, Joint, Phrase };

constexpr size_t LONG_PHRASE = 8;

Kind KindOf(char16_t letter) {
    if (letter >= 0x3041 && letter <= 0x309f) return Kind::Hiragana;
    if (u_isdigit(letter)) return Kind::Digit;
    if ((letter >= 0x4e00 && letter <= 0x9fff) || letter == u'々') return Kind::Kanji;
    // Foreign letters stand in a sentence as katakana do.
    return u_isalpha(letter) ? Kind::Katakana : Kind::Sign;
}

bool Has(View letters, char16_t letter) { return letters.find(letter) != letters.npos; }

/** Behind them a new word can begin. */
constexpr View PARTICLES[] = {u"は",   u"が",   u"を",   u"に",     u"へ",     u"も",     u"の",    u"と",
                              u"で",   u"から", u"まで", u"より",   u"だけ",   u"しか",   u"ほど",  u"でも",
                              u"ても", u"では", u"ので", u"のに",   u"けど",   u"なら",   u"たら",  u"ば",
                              u"て",   u"って", u"など", u"ながら", u"ばかり", u"くらい", u"として"};

/** They take no endings: what follows is another word. */
constexpr View ADVERBS[] = {u"もう", u"まだ", u"もっと", u"ずっと", u"とても", u"いちばん"};

/** Behind に they are the verb なる, "become", or なさる, "do". */
constexpr View BECOME[] = {u"なっ", u"なり", u"なる", u"なれ", u"なられ", u"なさ"};

/** Particles and endings that go on with any word before them, particles too. */
constexpr View TIED[] = {u"から",   u"まで",   u"より", u"だけ", u"しか", u"ほど", u"など", u"なら",   u"くらい",
                         u"ぐらい", u"ばかり", u"なが", u"けど", u"けれ", u"です", u"でし", u"だっ",   u"だろ",
                         u"でも",   u"では",   u"には", u"とは", u"ので", u"のに", u"のよ", u"かし",   u"かな",
                         u"かも",   u"じゃ",   u"なん", u"なの", u"さえ", u"って", u"んだ", u"んで",   u"んじ",
                         u"よう",   u"みた",   u"らし", u"ござ", u"さん", u"さま", u"くん", u"ちゃん", u"たち",
                         u"ども",   u"ずつ",   u"ごと", u"ぶり", u"だよ", u"だね", u"よね", u"きり",   u"すか",
                         u"すね",   u"すよ",   u"せん", u"いえ", u"かね", u"かよ", u"なあ"};

/** Endings and helpers of verbs and nouns. Behind は, が, に and も they are words of their own. */
constexpr View ENDINGS[] = {u"ます", u"まし", u"ませ", u"たい", u"たく", u"たか", u"たけ", u"ない", u"なく", u"なか",
                            u"なけ", u"なき", u"ねえ", u"られ", u"れる", u"せる", u"させ", u"そう", u"はず", u"つも",
                            u"こと", u"もの", u"もん", u"わけ", u"とき", u"ころ", u"ため", u"まま", u"ほう", u"いる",
                            u"いた", u"いて", u"いま", u"ある", u"あり", u"おる", u"おり", u"おき", u"おい", u"しま",
                            u"くる", u"くれ", u"くだ", u"もら", u"ちょ", u"しょ", u"する", u"した", u"すぎ", u"はじ",
                            u"つづ", u"ほし", u"たり", u"たら", u"やん", u"ごろ", u"じゅ", u"あげ", u"みよ", u"みる",
                            u"がた", u"がち", u"あっ", u"なさ", u"たん"};

template <size_t COUNT>
bool IsOneOf(const View (&words)[COUNT], View word) {
    return std::find(std::begin(words), std::end(words), word) != std::end(words);
}

template <size_t COUNT>
bool BeginsWithOneOf(const View (&words)[COUNT], View text) {
    return std::any_of(std::begin(words), std::end(words), [&](View word) { return text.starts_with(word); });
}

/** Two neighbouring words, as the dictionary cuts a text. */
struct Words {
    /** All that stands before them. */
    View Before;
    View Last, Next;
    /** From the second one on. */
    View Rest;

    char16_t SecondOfNext() const { return Rest.size() > 1 ? Rest[1] : u' '; }
};

/** 取り|出す, かけ|直す, きつね|色, 間に|合う, 気に|入る: the second half of one word, with a single kanji. */
bool GoesOnInKanji(const Words& words) {
    const char16_t second = words.SecondOfNext();
    if (KindOf(second) == Kind::Kanji) return false;
    if (IsOneOf(PARTICLES, words.Last))
        return words.Last == u"に" && ((words.Before.ends_with(u'間') && words.Next[0] == u'合') ||
                                       (words.Before.ends_with(u'気') && words.Next[0] == u'入'));
    const bool isNoun = KindOf(second) != Kind::Hiragana || Has(u"はがをにのでともへやかだじな", second);
    // Nouns follow adjectives and whole verbs. A verb that ends in i or e goes on in the next one.
    return isNoun ? !Has(u"いなたるう", words.Last.back()) : Has(u"いきぎしちびみりえけげせべめれ", words.Last.back());
}

/** The dictionary cuts verbs that it does not know into single letters: a particle tells where one begins. */
Rest InHiragana(const Words& words) {
    const View last = words.Last;
    const char16_t first = words.Next[0];
    // No Japanese word begins with these.
    if (Has(u"らりるれろんっゃゅょ", first)) return Rest::None;
    // It ends a phrase (海へ|行く), unless another particle follows (海への道).
    if (last == u"へ" && words.Next.size() == 1 && Has(u"のはもと", first)) return Rest::None;
    if (last == u"を" || last == u"へ" || (last == u"に" && BeginsWithOneOf(BECOME, words.Rest))) return Rest::Phrase;
    if (IsOneOf(ADVERBS, last) && words.Next.size() > 1 && !BeginsWithOneOf(TIED, words.Rest)) return Rest::Phrase;

    const bool beginsText = words.Before.empty() || KindOf(words.Before.back()) == Kind::Sign;
    const bool isParticle = IsOneOf(PARTICLES, last) && !(beginsText && last.size() == 1);
    if (!isParticle && (last.size() < 3 || Has(u"はがをにのでともへてだ", first))) return Rest::None;
    if (last == words.Next || BeginsWithOneOf(TIED, words.Rest)) return Rest::None;
    const bool isCase = last.size() == 1 && Has(u"はがにも", last[0]);
    if (!isCase && BeginsWithOneOf(ENDINGS, words.Rest)) return Rest::None;
    if (words.Next.size() > 1) return Rest::Phrase;

    if (!isParticle || !Has(u"いうおごこひふまみ", first) || Has(u"てでば", last.back())) return Rest::None;
    const bool isPolite = Has(u"おご", first) && KindOf(words.SecondOfNext()) == Kind::Kanji;
    return isPolite ? Rest::Phrase : Rest::Joint;
}

/** Each part of a compound has two signs or more, and numbers keep what they count. */
bool IsJointOfCompound(const Words& words, Kind left, Kind right) {
    return (left == Kind::Kanji || right == Kind::Kanji) && right != Kind::Digit && words.Last.size() > 1 &&
           words.Next.size() > 1 && KindOf(words.Next[1]) == right &&
           !Has(u"一二三四五六七八九十百千万何", words.Last.back());
}

Rest Between(const Words& words) {
    const Kind left = KindOf(words.Last.back()), right = KindOf(words.Next[0]);
    const bool isQuoted = Has(u"」』）”", words.Last.back());
    if (left == Kind::Sign) return isQuoted && right == Kind::Hiragana ? Rest::None : Rest::Phrase;
    if (right == Kind::Sign) return Rest::Phrase;
    if (words.Last == u"お" || words.Last == u"ご") return Rest::None;
    if (right == Kind::Hiragana) return left == Kind::Hiragana ? InHiragana(words) : Rest::None;
    if (left == Kind::Hiragana) return right == Kind::Kanji && GoesOnInKanji(words) ? Rest::None : Rest::Phrase;
    return IsJointOfCompound(words, left, right) ? Rest::Joint : Rest::None;
}

}  // namespace

std::vector<size_t> FindJapanesePhrases(View text, icu::BreakIterator& words) {
    std::vector<size_t> phrases, joints;
    const auto endPhrase = [&](size_t end) {
        const size_t start = phrases.empty() ? 0 : phrases.back();
        if (end - start > LONG_PHRASE) phrases.insert(phrases.end(), joints.begin(), joints.end());
        joints.clear();
    };
    size_t last = 0, next = text.empty() ? 0 : size_t(words.next());
    while (next < text.size()) {
        const size_t end = size_t(words.next());
        const Rest rest = Between(
            {text.substr(0, last), text.substr(last, next - last), text.substr(next, end - next), text.substr(next)});
        if (rest == Rest::Joint) joints.push_back(next);
        if (rest == Rest::Phrase) {
            endPhrase(next);
            phrases.push_back(next);
        }
        last = next;
        next = end;
    }
    endPhrase(text.size());
    return phrases;
}

}  // namespace engine
