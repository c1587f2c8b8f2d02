'use strict';
// What a player can do on a page, whichever browser shows it.
const PATIENCE = 60;
const sleep = seconds => new Promise(done => setTimeout(done, seconds * 1000));

class Page {
    /** In pixels of the page; none as long as it cannot be seen, or pressed. */
    async find(thing, isToPress = false) {
        const place = await this.evaluate(`window.Module?.calledRun && Module.ccall('FindThing', 'string',
            ['string', 'boolean'], [${JSON.stringify(thing)}, ${isToPress}])`);
        if (!place) return null;
        const [x, y] = place.split(' ').map(Number);
        return {x: x * this.width, y: y * this.height};
    }

    async wait(what, isThere) {
        let reason = '';
        for (const end = Date.now() + PATIENCE * 1000; Date.now() < end; await sleep(0.1)) {
            try {
                const found = await isThere();
                if (found) return found;
                reason = '';
            } catch (error) {
                reason = `: ${error.message}`;  // It may be just loading.
            }
        }
        throw new Error(what + reason);
    }

    see(thing) { return this.wait(`"${thing}" does not appear`, () => this.find(thing)); }
    seeNo(thing) { return this.wait(`"${thing}" does not go`, async () => !await this.find(thing)); }
    /** In the page's own words. */
    read(text) {
        return this.wait(`the page does not say "${text}"`, () =>
            this.evaluate(`document.body?.innerText.includes(${JSON.stringify(text)})`));
    }

    /** Parts of the page that do not look as in the other picture, from 0 to 1. What breathes a little looks the same. */
    differenceTo(picture) {
        return this.picture().then(now => this.evaluate(`(async () => {
            const [one, other] = await Promise.all(['${picture}', '${now}'].map(async picture => {
                const image = await createImageBitmap(await (await fetch('data:image/png;base64,' + picture)).blob(),
                    {resizeWidth: 20, resizeHeight: 40, resizeQuality: 'high'});
                const canvas = new OffscreenCanvas(20, 40).getContext('2d');
                canvas.drawImage(image, 0, 0);
                return canvas.getImageData(0, 0, 20, 40).data;
            }));
            let count = 0;
            for (let i = 0; i < one.length; i += 4) {
                count += Math.abs(one[i] - other[i]) + Math.abs(one[i + 1] - other[i + 1]) + Math.abs(one[i + 2] - other[i + 2]) > 60;
            }
            return count / 800;
        })()`));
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
}

module.exports = {Page, sleep};
