import { statSync } from 'node:fs'
import { BaseSequencer, type TestSpecification } from 'vitest/node'

/** Files of few lines and many pages, and whole builds. */
const long = /\/tests\/(weather|doors|roads|platform\/release)/

/** How long a file takes, told from its size: a journey takes the longer the more it tells. */
const lengthOf = ({ moduleId }: TestSpecification) => (long.test(moduleId) ? 1_000_000 : statSync(moduleId).size)

/**
 * A long file that began late would keep one processor busy at the end. Vitest's own order mixes sizes with the
 * durations of those files that have run here before.
 */
export class LongFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    const lengths = new Map(files.map(file => [file, lengthOf(file)]))
    return [...files].sort((one, other) => lengths.get(other)! - lengths.get(one)!)
  }
}
