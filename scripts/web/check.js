#!/usr/bin/env node
// check.js PROGRAM: whether browsers take the program; if not, in which files and why. The compiler makes code that they
// refuse of some coroutines, mostly of a `try` in a loop. What stands in the loop is then a coroutine of its own.
'use strict';
const fs = require('fs');
const path = require('path');

const program = process.argv[2], objects = path.join(path.dirname(program), 'CMakeFiles');
const fault = file => {
    try {
        new WebAssembly.Module(fs.readFileSync(file));
    } catch (error) {
        return error.message;
    }
};
const whole = fault(program);
if (whole) {
    console.error(`Browsers refuse ${program}: ${whole}`);
    for (const name of fs.readdirSync(objects, {recursive: true})) {
        const reason = name.endsWith('.o') && fault(path.join(objects, name));
        if (reason) console.error(name.replace(/.*\.dir.(.*)\.o/, '$1') + ': ' + reason.slice(0, 200));
    }
    process.exit(1);
}
