'use strict';
// A browser without a window that shows a page as a phone does, and what a player can do there.
const {spawn} = require('child_process');
const fs = require('fs');
const os = require('os');
const path = require('path');

const PATIENCE = 60;
const sleep = seconds => new Promise(done => setTimeout(done, seconds * 1000));

class Browser {
    constructor() {
        this.data = fs.mkdtempSync(path.join(os.tmpdir(), 'page-'));
        this.program = spawn('chromium', ['--headless=new', '--remote-debugging-pipe', '--no-sandbox', '--use-gl=angle',
            '--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist', '--no-first-run',
            '--disable-background-networking', '--disable-component-update', '--disable-sync',
            `--user-data-dir=${this.data}`], {stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe']});
        this.answers = new Map();
        this.listeners = [];
        this.count = 0;
        let text = '';
        this.program.stdio[4].on('data', bytes => {
            const messages = (text + bytes).split('\0');
            text = messages.pop();
            messages.forEach(message => this.hear(JSON.parse(message)));
        });
    }

    hear(message) {
        const answer = this.answers.get(message.id);
        this.answers.delete(message.id);
        if (answer) return message.error ? answer.fail(new Error(message.error.message)) : answer.take(message.result);
        this.listeners.forEach(listener => listener(message));
    }

    send(method, params = {}, sessionId) {
        const id = ++this.count;
        this.program.stdio[3].write(JSON.stringify({id, method, params, sessionId}) + '\0');
        return new Promise((take, fail) => this.answers.set(id, {take, fail}));
    }

    async open(url, options) {
        const {targetId} = await this.send('Target.createTarget', {url: 'about:blank'});
        const {sessionId} = await this.send('Target.attachToTarget', {targetId, flatten: true});
        const page = new Page(this, sessionId, targetId);
        await page.open(url, options);
        return page;
    }

    async close() {
        const ended = new Promise(done => this.program.on('exit', done));
        this.send('Browser.close').catch(() => {});
        await ended;
        fs.rmSync(this.data, {recursive: true, force: true, maxRetries: 5, retryDelay: 200});
    }
}

class Page {
    constructor(browser, session, target) {
        Object.assign(this, {browser, session, target, log: [], bytes: 0, files: 0});
        browser.listeners.push(({method, params, sessionId}) => {
            if (sessionId !== session) return;
            if (method === 'Runtime.consoleAPICalled') this.log.push(params.args.map(arg => arg.value ?? arg.description).join(' '));
            if (method === 'Runtime.exceptionThrown') this.log.push('error: ' + params.exceptionDetails.exception?.description);
            if (method === 'Network.loadingFinished') this.bytes += params.encodedDataLength, ++this.files;
        });
    }

    send(method, params) { return this.browser.send(method, params, this.session); }

    async open(url, {width = 390, height = 844, density = 1, slowness = 1} = {}) {
        for (const part of ['Page', 'Runtime', 'Network']) await this.send(part + '.enable');
        await this.turn(width, height, density);
        await this.send('Emulation.setTouchEmulationEnabled', {enabled: true});
        await this.send('Emulation.setCPUThrottlingRate', {rate: slowness});
        await this.send('Page.navigate', {url});
    }

    async turn(width, height, density = 1) {
        Object.assign(this, {width, height});
        await this.send('Emulation.setDeviceMetricsOverride', {width, height, deviceScaleFactor: density, mobile: true});
    }

    connect(isConnected) {
        return this.send('Network.emulateNetworkConditions',
            {offline: !isConnected, latency: 0, downloadThroughput: -1, uploadThroughput: -1});
    }

    async evaluate(expression) {
        const {result, exceptionDetails} = await this.send('Runtime.evaluate',
            {expression, returnByValue: true, awaitPromise: true});
        if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
        return result.value;
    }

    /** In pixels of the page; none as long as it cannot be seen, or pressed. */
    async find(thing, isToPress = false) {
        const place = await this.evaluate(`window.Module?.calledRun && Module.ccall('FindThing', 'string',
            ['string', 'boolean'], [${JSON.stringify(thing)}, ${isToPress}])`);
        if (!place) return null;
        const [x, y] = place.split(' ').map(Number);
        return {x: x * this.width, y: y * this.height};
    }

    async wait(what, isThere) {
        for (const end = Date.now() + PATIENCE * 1000; Date.now() < end; await sleep(0.1)) {
            const found = await isThere();
            if (found) return found;
        }
        throw new Error(what);
    }

    see(thing) { return this.wait(`"${thing}" does not appear`, () => this.find(thing)); }
    seeNo(thing) { return this.wait(`"${thing}" does not go`, async () => !await this.find(thing)); }

    async touch(place) {
        await this.send('Input.dispatchTouchEvent', {type: 'touchStart', touchPoints: [place]});
        await sleep(0.08);
        await this.send('Input.dispatchTouchEvent', {type: 'touchEnd', touchPoints: []});
    }

    async press(thing) {
        const seek = () => this.wait(`"${thing}" cannot be pressed`, () => this.find(thing, true));
        let last = await seek();
        // It may still be on its way.
        await this.wait(`"${thing}" does not stand still`, async () => {
            await sleep(0.2);
            const now = await seek(), stands = Math.hypot(now.x - last.x, now.y - last.y) < 3;
            last = now;
            return stands;
        });
        await this.touch(last);
    }

    /** Again and again, as somebody does whose phone is busy. */
    pressAway(thing, screen = thing) {
        return this.wait(`"${screen}" does not go`, async () => {
            const place = await this.find(thing);
            if (place) await this.touch(place);
            await sleep(0.5);
            return !await this.find(screen);
        });
    }

    pressUntil(thing, other) {
        return this.wait(`"${other}" does not appear, however often "${thing}" is pressed`, async () => {
            if (await this.find(other)) return true;
            const place = await this.find(thing);
            if (place) await this.touch(place);
            await sleep(0.3);
        });
    }

    async type(text) {
        for (const letter of text) await this.send('Input.insertText', {text: letter});
    }

    async strike(key, code) {
        for (const type of ['keyDown', 'keyUp']) {
            await this.send('Input.dispatchKeyEvent', {type, key, code: key, windowsVirtualKeyCode: code});
        }
    }

    async picture(file) {
        const {data} = await this.send('Page.captureScreenshot', {format: 'png'});
        fs.writeFileSync(file, Buffer.from(data, 'base64'));
    }

    close() { return this.browser.send('Target.closeTarget', {targetId: this.target}); }
}

module.exports = {Browser, sleep};
