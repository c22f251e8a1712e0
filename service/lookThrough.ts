import './log.ts'
import { workerData } from 'node:worker_threads'
import { openBooks } from './books.ts'
import { Database } from './database.ts'

// A thread of its own: years of business are looked through for many seconds, and nobody has to wait for that.
const db = new Database(workerData as string)
openBooks(db)
db.close()
