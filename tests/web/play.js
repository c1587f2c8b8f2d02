#!/usr/bin/env node
// play.js FOLDER [PICTURES]: serves the web page in FOLDER and plays it in a browser without a window.
'use strict';
const {spawn} = require('child_process');
const http = require('http');
const fs = require('fs');
const path = require('path');
const {Browser, sleep} = require('./Browser.js');

const [folder, pictures = path.join(folder, '../page-pictures')] = process.argv.slice(2);
const MOST_BYTES_TO_MENU = 15e6;

function serve(...command) {
    const server = spawn(command[0], command.slice(1), {stdio: ['ignore', 'pipe', 'ignore']});
    return new Promise(done => server.stdout.once('data', text => done({server, address: /http:[^\s)]+/.exec(text)[0]})));
}

const story = (...lines) => encodeURIComponent(
    Buffer.from(['INCLUDE trn:game:1:asset:story:header', ...lines].join('\n')).toString('base64'));

const tests = {
    async 'from the welcome to the first answers'(open, address) {
        const page = await open(address);
        await page.see('Take your seat');
        await page.picture(path.join(pictures, 'welcome.png'));
        await page.pressAway('Take your seat');
        await page.see('Start');
        console.log(`  the menu stands after ${page.files} files, ${(page.bytes / 1e6).toFixed(1)} MB`);
        if (page.bytes > MOST_BYTES_TO_MENU) throw new Error('that is too much for a phone');
        await page.picture(path.join(pictures, 'menu.png'));
        await page.press('Start');
        await page.pressUntil('Next', 'AvatarNameCreator');
        // By the phone's keyboard, which opens for a field of the page.
        await page.press('Tag/Field');
        await page.wait('the keyboard does not open', () => page.evaluate("document.activeElement.id === 'keyboard'"));
        await page.type('Mio');
        await page.strike('Backspace', 8);
        await page.type('a');
        await page.see('Mia');
        await page.pressAway('AvatarNameCreator/Confirm', 'AvatarNameCreator');
        await page.pressUntil('Footer/Confirm', 'Yes');
        await page.pressAway('Yes');
        for (let i = 0; i < 2; ++i) {
            await page.pressUntil('Next', 'Answer');
            await page.picture(path.join(pictures, `answers-${i + 1}.png`));
            await page.pressAway('Answer');
        }
        await page.turn(844, 390);
        await sleep(1);
        await page.picture(path.join(pictures, 'turned.png'));
    },

    async 'a link plays its scene in its language, and its letters come'(open, address) {
        const scene = story(...[1, 2, 3, 4].map(number => `INCLUDE trn:game:1:data:scene:${number}`), '-> aboard');
        const page = await open(`${address}?language=ja_JP&sceneFile=${scene}`, {width: 844, height: 390});
        await page.see('二十一時四十分、二番線。オーレリア号の扉が、お客様の後ろで、ため息をついて閉まります。');
        const isThere = "FS.analyzePath('/fonts/ja-Regular0.otf').exists";
        await page.wait('the Japanese font does not come', () => page.evaluate(isThere));
        if (!await page.evaluate('Math.abs(canvas.width / canvas.height - innerWidth / innerHeight) < 0.02')) {
            throw new Error('the picture is stretched');
        }
        await sleep(1);
        await page.picture(path.join(pictures, 'link.png'));
    },

    async 'a lost connection holds the story up, and does not end it'(open, address) {
        const page = await open(address);
        await page.see('Take your seat');
        await page.pressAway('Take your seat');
        await page.press('Start');
        await page.connect(false);
        await page.see('No connection');
        await sleep(4);
        await page.connect(true);
        await page.pressAway('Localized/Close', 'No connection');
        await page.see('Next');
    },

    async 'requests report progress, keep their limits, and end when nobody wants them'(open, address) {
        // Ten pieces, of which five come at once.
        let closed = 0, form = '';
        const slow = http.createServer((request, answer) => {
            answer.setHeader('Access-Control-Allow-Origin', '*');
            if (request.method === 'POST') {
                request.on('data', bytes => { form += bytes; }).on('end', () => answer.end('thanks'));
                return;
            }
            request.on('close', () => ++closed);
            answer.setHeader('Content-Length', 100);
            answer.write('x'.repeat(50));
        });
        await new Promise(done => slow.listen(0, '127.0.0.1', done));
        const page = await open(address);
        await page.see('Take your seat');
        const ask = (text, timeout, stallTimeout) => page.evaluate(`Module.ccall('SendRequest', null,
            ['string', 'string', 'number', 'number'],
            ['http://127.0.0.1:${slow.address().port}/', '${text}', ${timeout}, ${stallTimeout}])`);
        const end = wanted => page.wait(`no "${wanted}"`, async () =>
            (await page.evaluate("Module.ccall('RequestEnd', 'string')")).includes(wanted));

        await ask('', 0, 0);
        await page.wait('there is no progress', async () => await page.evaluate('Module._RequestProgress()') === 50);
        await page.evaluate('Module._CancelRequest()');
        await end('The operation was cancelled');
        await page.wait('the connection stays open', () => closed === 1);
        await ask('', 1, 0);
        await end('it took longer than 1 seconds');
        await ask('', 0, 1);
        await end('nothing came for 1 seconds');
        await ask('Grüße', 0, 0);
        await end('200 thanks');
        if (!/name="text"; filename="a %22name%22.txt"\r\n\r\nGrüße\r\n--/.test(form)) throw new Error('the form came as ' + form);
        slow.close();
    },

    async 'a log that the game leaves is downloaded'(open, address) {
        const page = await open(address);
        await page.see('Take your seat');
        await page.evaluate(`Module.download = (name, bytes) => { window.downloaded = name + ': ' + new TextDecoder().decode(bytes); };
            FS.writeFile('/home/web_user/.local/share/' + document.title + '/log.txt', 'All is well.')`);
        await page.wait('nothing is downloaded', () => page.evaluate("window.downloaded === 'log.txt: All is well.'"));
    },

    async 'a server without the two headers is told so'(open) {
        const {server, address} = await serve('python3', '-um', 'http.server', '--directory', folder, '0');
        const page = await open(address.replace('0.0.0.0', 'localhost'));
        await page.wait('the page says nothing', () => page.evaluate(
            "document.body?.innerText.includes('Cross-Origin-Embedder-Policy: require-corp')"));
        server.kill();
    },
};

(async () => {
    fs.mkdirSync(pictures, {recursive: true});
    const {server, address} = await serve(path.join(__dirname, '../../scripts/web/serve'), folder, '0');
    const browser = new Browser();
    let failed = false;
    for (const [name, test] of Object.entries(tests)) {
        if (!name.includes(process.env.ONLY ?? '')) continue;
        const start = Date.now();
        let page;
        try {
            await test(async (...where) => page = await browser.open(...where), address);
            console.log(`passed: ${name}, ${Math.round((Date.now() - start) / 1000)} s`);
        } catch (error) {
            failed = true;
            const picture = path.join(pictures, 'failed.png');
            await page.picture(picture);
            console.log(`FAILED: ${name}: ${error.message}\n${page.log.slice(-20).join('\n')}\nIt looks like ${picture}`);
        }
        await page.close();
    }
    await browser.close();
    server.kill();
    process.exit(failed ? 1 : 0);
})();
