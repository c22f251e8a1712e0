import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { TestProject } from 'vitest/node'
import { Database } from '../service/database.ts'
import { sampleCompany } from '../service/sample/company.ts'

declare module 'vitest' {
  interface ProvidedContext {
    /** A data folder with the sample company, to be copied by whoever changes something in it. */
    sample: string
  }
}

/** Writes the sample company once for all journeys. */
export default function prepare(project: TestProject) {
  const folder = mkdtempSync(join(tmpdir(), 'karvo-sample-'))
  const db = new Database(join(folder, 'karvo.db'))
  sampleCompany(db, folder)
  db.close()
  project.provide('sample', folder)
  return () => rmSync(folder, { recursive: true })
}
