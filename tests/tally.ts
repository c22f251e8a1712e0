import type { Reporter, TestModule } from 'vitest/node'

/** Closes the run with the line that CI reads: "N passed, N failed". */
export default class Tally implements Reporter {
  onTestRunEnd(modules: readonly TestModule[]): void {
    const states = modules.flatMap(module => [...module.children.allTests()].map(test => test.result().state))
    const broken = modules.filter(
      module => module.state() === 'failed' && ![...module.children.allTests('failed')].length,
    )
    const count = (state: string) => states.filter(known => known === state).length
    console.log(`${count('passed')} passed, ${count('failed') + broken.length} failed`)
  }
}
