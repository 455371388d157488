import type { Area } from './area'
import { loadAreas } from './load'
import { createPractice, type World } from './practice'
import { practiceCode, userByAccount } from './users'

export const areaFiles = await loadAreas(import.meta.glob<{ default?: Area }>('./areas/**/*.ts'))

const told = new Set<string>()

/** A fault in an area fails in CI. Elsewhere it is somebody's work in progress: it is told once, and the rest runs. */
export function startPractice(world?: World, files = areaFiles) {
  const practice = createPractice(files, world)
  if (import.meta.env.CI && practice.problems.length) throw new Error(`practice: ${practice.problems.join('\n')}`)
  for (const problem of practice.problems) {
    if (!told.has(problem)) console.warn(`practice: ${problem}`)
    told.add(problem)
  }
  return practice
}

/** What a newcomer needs to know to log in. */
export const greeting = (world: World) =>
  `Log in with the phone number ${userByAccount(world, 'provider')?.record.userContactPhone} and the code ${practiceCode}`
