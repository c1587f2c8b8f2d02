'use strict';
// Fetches the game, shows how far it is, and says in words why it cannot be played.

const cover = document.getElementById('cover');
const canvas = document.getElementById('canvas');

function say(html, ...buttons) {
    cover.innerHTML = '<h1>' + document.title + '</h1><p>' + html + '</p>';
    cover.append(...buttons);
    cover.hidden = false;
}

function again(text) {
    const button = document.createElement('button');
    button.textContent = text;
    button.onclick = () => location.reload();
    return button;
}

/** The file's bytes. They lie packed on the server, so that one that does not pack by itself sends no more. */
async function load(file, came) {
    const answer = await fetch(file);
    if (!answer.ok) throw new Error(file + ': ' + answer.status);
    const counted = answer.body.pipeThrough(new TransformStream({
        transform(piece, next) { came(piece.length); next.enqueue(piece); },
    }));
    const packed = new Uint8Array(await new Response(counted).arrayBuffer());
    // Some servers send what they take for packed in a way that the browser unpacks.
    if (packed[0] !== 0x1f || packed[1] !== 0x8b) return packed.buffer;
    return new Response(new Blob([packed]).stream().pipeThrough(new DecompressionStream('gzip'))).arrayBuffer();
}

/** Browsers let a page be heard from the first touch on, and nobody wants to hear one that lies behind others. */
function keepSound() {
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

/** A phone opens its keyboard for a field that has the focus, on some only while a finger lifts. */
function keepKeyboard() {
    const field = document.getElementById('keyboard');
    // There is always something to delete.
    const EMPTY = '\u200b'.repeat(40);
    let wanted = false, before = [];
    const reset = () => {
        field.value = EMPTY;
        before = Array.from(EMPTY);
        field.setSelectionRange(EMPTY.length, EMPTY.length);
    };
    const open = () => {
        if (!wanted || document.activeElement === field) return;
        field.focus({preventScroll: true});
        reset();
    };
    field.addEventListener('input', () => {
        const now = Array.from(field.value);
        let same = 0;
        while (same < now.length && now[same] === before[same]) ++same;
        Module.ccall('TypeOnPage', null, ['number', 'string'], [before.length - same, now.slice(same).join('')]);
        before = now;
        if (now.length < 10) reset();
    });
    // The game hears of the others by itself, but of what belongs to this field only once.
    for (const event of ['keydown', 'keypress', 'keyup']) {
        field.addEventListener(event, key => {
            key.stopPropagation();
            if (event === 'keydown' && key.key === 'Enter' && !key.isComposing) Module.ccall('ReturnOnPage');
        });
    }
    document.addEventListener('touchend', open, true);
    return isWanted => {
        wanted = isWanted && matchMedia('(pointer: coarse)').matches;
        wanted ? open() : field.blur();
    };
}

function download(name, bytes) {
    const link = document.createElement('a');
    link.href = URL.createObjectURL(new Blob([bytes]));
    link.download = name;
    link.click();
    setTimeout(() => URL.revokeObjectURL(link.href), 60000);
}

async function start() {
    const sizes = await (await fetch('sizes.json')).json();
    const all = Object.values(sizes).reduce((sum, size) => sum + size, 0);
    const progress = document.getElementById('progress');
    const came = size => { progress.value += size / all; };
    const [program, files] = await Promise.all(['game.wasm.gz', 'game.data.gz'].map(file => load(file, came)));
    keepSound();
    window.Module = {
        canvas,
        showKeyboard: keepKeyboard(),
        download,
        arguments: ['--page', location.href],
        instantiateWasm(imports, ready) {
            WebAssembly.instantiate(program, imports).then(made => ready(made.instance, made.module), fail);
            return {};
        },
        getPreloadedPackage: () => files,
        /** The game calls it with its last frame. */
        showEnd(reason) {
            reason ? fail(reason) : say('Thank you for playing.', again('Play again'));
        },
        onAbort: fail,
        onRuntimeInitialized() { cover.hidden = true; },
    };
    for (const file of ['files.js', 'game.js']) {
        await new Promise((done, failed) => {
            const script = document.createElement('script');
            Object.assign(script, {src: file, onload: done, onerror: () => failed(new Error(file))});
            document.body.append(script);
        });
    }
}

function fail(reason) {
    console.error(reason);
    const text = document.createElement('span');
    text.textContent = String(reason && reason.message || reason);
    say('The game had to stop.\n' + text.innerHTML, again('Try again'));
}

if (!window.isSecureContext) {
    say('The game needs an address that begins with <code>https://</code>.');
} else if (!window.crossOriginIsolated) {
    say('The server of this page does not let the game use more than one thread. It has to send these two headers ' +
        'with every file:\n<code>Cross-Origin-Opener-Policy: same-origin\nCross-Origin-Embedder-Policy: require-corp</code>');
} else if (!document.createElement('canvas').getContext('webgl2')) {
    say('This browser cannot draw the game: it lacks WebGL 2.');
} else {
    start().catch(fail);
}
