import { BaseSequencer, type TestSpecification } from 'vitest/node'

/** Files of few lines and many pages, and whole builds: begun late, they would keep one processor busy at the end. */
const long = /\/tests\/(weather|doors|roads|platform\/release)/
const isLong = ({ moduleId }: TestSpecification) => Number(long.test(moduleId))

export class LongFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    return (await super.sort(files)).sort((one, other) => isLong(other) - isLong(one))
  }
}
