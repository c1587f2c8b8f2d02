'use strict';
// Fetches the game, shows how far it is, and says in words why it cannot be played. make-page puts this into index.html,
// and names there the folders with the other `parts`: each version has its own, so nobody ever gets two that do not fit.

const cover = document.getElementById('cover');
const canvas = document.getElementById('canvas');

const HEADERS = '<code>Cross-Origin-Opener-Policy: same-origin\nCross-Origin-Embedder-Policy: require-corp</code>';
const WORDS = {
    en: {
        address: 'The game needs an address that begins with <code>https://</code>.',
        headers: 'The server of this page does not let the game use more than one thread. It has to send these two ' +
            'headers with the page:\n' + HEADERS,
        lacks: 'This browser cannot play the game. It lacks',
        missing: 'The game could not be loaded. Something did not come:',
        stopped: 'The game had to stop.',
        end: 'Thank you for playing.',
        graphics: 'The browser needs its graphics memory for something else. The game goes on as soon as it is free again.',
        again: 'Try again',
        more: 'Play again',
    },
    de: {
        address: 'Das Spiel braucht eine Adresse, die mit <code>https://</code> beginnt.',
        headers: 'Der Server dieser Seite erlaubt dem Spiel nur einen einzigen Thread. Er muss mit der Seite diese beiden ' +
            'Kopfzeilen schicken:\n' + HEADERS,
        lacks: 'Dieser Browser kann das Spiel nicht spielen. Ihm fehlt',
        missing: 'Das Spiel konnte nicht geladen werden. Etwas ist nicht angekommen:',
        stopped: 'Das Spiel musste anhalten.',
        end: 'Danke fürs Mitspielen.',
        graphics: 'Der Browser braucht seinen Grafikspeicher gerade für etwas anderes. Sobald er wieder frei ist, ' +
            'geht es weiter.',
        again: 'Noch einmal versuchen',
        more: 'Noch einmal spielen',
    },
    ja: {
        address: 'このゲームには、<code>https://</code>で始まるアドレスが必要です。',
        headers: 'このページのサーバーでは、ゲームが複数のスレッドを使えません。ページと一緒に、次の二つのヘッダーを送る必要があります。\n' +
            HEADERS,
        lacks: 'このブラウザーでは遊べません。足りないもの：',
        missing: 'ゲームを読み込めませんでした。届かなかったもの：',
        stopped: 'ゲームが止まってしまいました。',
        end: '遊んでくれて、ありがとうございました。',
        graphics: 'ブラウザーがグラフィックメモリーをほかのことに使っています。空きしだい、続きが始まります。',
        again: 'もう一度試す',
        more: 'もう一度遊ぶ',
    },
};
let words;
/** "de-AT" or "de_DE". */
function setLanguage(wish) {
    const language = wish.slice(0, 2).toLowerCase();
    words = WORDS[language] || WORDS.en;
    document.documentElement.lang = WORDS[language] ? language : 'en';
}
setLanguage(new URLSearchParams(location.search).get('language') || navigator.language);

function say(html, detail = '', ...buttons) {
    const text = document.createElement('p');
    text.innerHTML = html + (detail && '\n<code></code>');
    if (detail) text.lastChild.textContent = detail;
    const title = document.createElement('h1');
    title.textContent = document.title;
    cover.replaceChildren(title, text, ...buttons);
    cover.hidden = false;
}

function again(text) {
    const button = document.createElement('button');
    button.textContent = text;
    button.onclick = () => location.reload();
    return button;
}

/** The browser's own question, since nothing is left of a journey after the page is. */
const askBeforeLeaving = leaving => {
    leaving.preventDefault();
    leaving.returnValue = true;
};

let hasEnded = false;
/** The first reason counts. Others may follow from it. */
function end(...what) {
    if (hasEnded) return;
    hasEnded = true;
    removeEventListener('beforeunload', askBeforeLeaving);
    say(...what);
}

function fail(reason) {
    console.error(reason);
    end(words.stopped, String(reason && reason.message || reason), again(words.again));
}

/** A browser that kept this page from before an update asks for files that are gone, or that it has kept, too. */
async function isOutdated() {
    const now = await fetch(location.href, {cache: 'no-store'});
    return now.ok && !(await now.text()).includes(JSON.stringify(parts));
}

/** The file's bytes. They lie packed on the server, so that one that does not pack by itself sends no more. */
async function load(file, came) {
    const answer = await fetch(`${parts.program}/${file}.gz`);
    if (!answer.ok) throw new Error(`${file}: ${answer.status}`);
    const counted = answer.body.pipeThrough(new TransformStream({
        transform(piece, next) { came(piece.length); next.enqueue(piece); },
    }));
    const packed = new Uint8Array(await new Response(counted).arrayBuffer());
    // Some servers answer with a page where a file is missing.
    if (packed[0] === '<'.charCodeAt(0)) throw new Error(`${file}: text/html`);
    // Some servers send what they take for packed in a way that the browser unpacks.
    if (packed[0] !== 0x1f || packed[1] !== 0x8b) return packed.buffer;
    return new Response(new Blob([packed]).stream().pipeThrough(new DecompressionStream('gzip'))).arrayBuffer();
}

/** Browsers let a page be heard from the first touch on, and nobody wants to hear one that lies behind others. */
function keepSound() {
    if (!window.AudioContext) return;
    const outputs = [];
    const follow = () => outputs.forEach(output => {
        document.hidden ? output.suspend() : output.state !== 'running' && output.resume().catch(() => {});
    });
    window.AudioContext = class extends AudioContext {
        constructor(...options) {
            super(...options);
            outputs.push(this);
        }
    };
    for (const event of ['touchend', 'click', 'keydown']) document.addEventListener(event, follow, true);
    document.addEventListener('visibilitychange', follow);
}

/**
 * The game takes all keys and turns of the wheel. Those by which people reload or enlarge a page stay the browser's. It
 * always hears when one is let go: it may have heard it go down.
 */
function keepBrowserKeys() {
    for (const event of ['keydown', 'keypress', 'wheel']) {
        window.addEventListener(event, input => {
            if (input.ctrlKey || input.metaKey || input.altKey || /^F\d/.test(input.key)) input.stopImmediatePropagation();
        }, true);
    }
}

/** Text comes by a field of the page: phones open their keyboard for nothing else, and input methods write nowhere else. */
function keepKeyboard() {
    const field = document.getElementById('keyboard');
    // There is always something to delete.
    const EMPTY = '\u200b'.repeat(40);
    // As the eye counts, and so does the game: a flag is one.
    const lettersOf = text =>
        Array.from(Intl.Segmenter ? new Intl.Segmenter().segment(text) : text, part => part.segment || part);
    let wanted = false, before = [];
    const reset = () => {
        field.value = EMPTY;
        before = lettersOf(EMPTY);
        field.setSelectionRange(EMPTY.length, EMPTY.length);
    };
    const open = () => {
        field.focus({preventScroll: true});
        reset();
    };
    field.addEventListener('input', () => {
        const now = lettersOf(field.value);
        let same = 0;
        while (same < now.length && now[same] === before[same]) ++same;
        Module.ccall('TypeOnPage', null, ['number', 'string'], [before.length - same, now.slice(same).join('')]);
        before = now;
        if (now.length < 10) reset();
    });
    // The game hears of keys by itself. Those by which somebody writes belong to the field, those that move about to the game.
    for (const event of ['keydown', 'keypress']) {
        field.addEventListener(event, key => {
            const isComposing = key.isComposing || key.keyCode === 229;
            if (!isComposing && /^(Arrow|Home|End|Delete|Tab|Escape|Shift)/.test(key.key)) return key.preventDefault();
            key.stopPropagation();
            if (event === 'keydown' && key.key === 'Enter' && !isComposing) Module.ccall('ReturnOnPage');
        });
    }
    // Some phones open it only for a focus that is given while a finger lifts. The game asks earlier.
    document.addEventListener('touchend', () => {
        if (!wanted) return;
        field.blur();
        open();
    }, true);
    // A mouse would take the focus away.
    canvas.addEventListener('mousedown', press => { if (wanted) press.preventDefault(); });
    return (isWanted, x, y) => {
        wanted = isWanted;
        // There input methods show what they offer. Phones would move the page.
        if (!matchMedia('(pointer: coarse)').matches) Object.assign(field.style, {left: `${100 * x}%`, top: `${100 * y}%`});
        wanted ? open() : field.blur();
    };
}

/** Mostly it comes back before anybody looks; sometimes never. */
function keepGraphics() {
    let waiting = [];
    const sayAfter = (seconds, ...buttons) =>
        setTimeout(() => !hasEnded && say(words.graphics, '', ...buttons), 1000 * seconds);
    canvas.addEventListener('webglcontextlost', () => { waiting = [sayAfter(3), sayAfter(30, again(words.again))]; });
    canvas.addEventListener('webglcontextrestored', () => {
        waiting.forEach(clearTimeout);
        cover.hidden = !hasEnded;
    });
}

function download(name, bytes) {
    const link = document.createElement('a');
    link.href = URL.createObjectURL(new Blob([bytes]));
    link.download = name;
    link.click();
    setTimeout(() => URL.revokeObjectURL(link.href), 60000);
}

async function start() {
    // What was reloaded is what the server has.
    const [visit] = performance.getEntriesByType('navigation');
    if (visit.type !== 'reload' && await isOutdated()) return location.reload();

    const progress = document.getElementById('progress');
    const came = size => { progress.value += size / parts.size; };
    const [program, data, ...scripts] =
        await Promise.all(['game.wasm', 'game.data', 'files.js', 'game.js'].map(file => load(file, came)));
    // As the page's own, they need no headers from the server, not even as threads.
    const [files, code] = scripts.map(script => URL.createObjectURL(new Blob([script], {type: 'text/javascript'})));

    const place = new URL('.', location.href).href;
    keepSound();
    keepBrowserKeys();
    keepGraphics();
    window.Module = {
        canvas,
        showKeyboard: keepKeyboard(),
        download,
        arguments: ['--page', location.href, '--content', place + parts.content],
        mainScriptUrlOrBlob: code,
        instantiateWasm(imports, ready) {
            WebAssembly.instantiate(program, imports).then(made => ready(made.instance, made.module), fail);
            return {};
        },
        getPreloadedPackage: () => data,
        preMainLoop() { isInFrame = true; },
        postMainLoop() { isInFrame = false; },
        /** The game calls it with its first frame. */
        showGame() {
            isPlaying = true;
            cover.hidden = true;
        },
        setLanguage,
        /** As soon as there is something to lose. */
        holdPage() { addEventListener('beforeunload', askBeforeLeaving); },
        /** And with its last one. */
        showEnd(reason) {
            reason ? fail(reason) : end(words.end, '', again(words.more));
        },
        onAbort: fail,
    };
    for (const src of [files, code]) {
        await new Promise((done, failed) => {
            const script = document.createElement('script');
            Object.assign(script, {src, onload: done, onerror: failed});
            document.body.append(script);
        });
    }
}

// Without the rest of a frame, or without a thread, whose error comes as an event, the game does not go on.
let isPlaying = false, isInFrame = false;
const isFatal = error =>
    !isPlaying || isInFrame || error instanceof WebAssembly.RuntimeError || error instanceof ErrorEvent;
addEventListener('error', event => { if (isFatal(event.error)) fail(event.error || event.message); });
addEventListener('unhandledrejection', event => { if (isFatal(event.reason)) fail(event.reason); });

const needs = {
    SharedArrayBuffer: window.SharedArrayBuffer,
    DecompressionStream: window.DecompressionStream,
    'WebGL 2': document.createElement('canvas').getContext('webgl2'),
};
const lacking = Object.keys(needs).filter(name => !needs[name]);
if (!window.isSecureContext) {
    say(words.address);
} else if (!window.crossOriginIsolated) {
    say(words.headers);
} else if (lacking.length) {
    say(words.lacks, lacking.join(', '));
} else {
    start().catch(error => {
        console.error(error);
        end(words.missing, error.message, again(words.again));
    });
}
