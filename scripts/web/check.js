#!/usr/bin/env node
// check.js BUILD: whether browsers take the program; if not, in which files and why. The compiler makes code that they
// refuse of some coroutines, mostly of a `try` in a loop. What stands in the loop is then a coroutine of its own.
'use strict';
const fs = require('fs');
const path = require('path');

const build = process.argv[2];
const fault = file => {
    try {
        new WebAssembly.Module(fs.readFileSync(file));
    } catch (error) {
        return error.message;
    }
};
const whole = fault(path.join(build, 'game.wasm'));
if (whole) {
    console.error('Browsers refuse game.wasm: ' + whole);
    for (const name of fs.readdirSync(path.join(build, 'CMakeFiles'), {recursive: true})) {
        const reason = name.endsWith('.o') && fault(path.join(build, 'CMakeFiles', name));
        if (reason) console.error(name.replace(/.*\.dir.(.*)\.o/, '$1') + ': ' + reason.slice(0, 200));
    }
    process.exit(1);
}
