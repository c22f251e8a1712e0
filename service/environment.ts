import { existsSync } from 'node:fs'

/** Settings may stand in a file `.env`, which every system can write. Those that a start brings go before it. */
if (existsSync('.env')) process.loadEnvFile()
