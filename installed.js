import { statSync } from 'node:fs'

/**
 * `node installed.js || npm ci`: fails where packages are missing or older than package-lock.json. It runs before
 * anything is installed: on whatever Node is there, and in any system's shell.
 */
const written = file => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0

process.exit(written('node_modules/.package-lock.json') > written('package-lock.json') ? 0 : 1)
