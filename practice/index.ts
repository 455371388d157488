import accounts from './areas/accounts'
import { sampleUsers } from './samples'
import { practiceCode } from './users'
import { createPractice, type Area, type World } from './practice'

/** Each business area has its file in practice/areas; the accounts come first, since the others build on them. */
const files = import.meta.glob<{ default?: Area }>('./areas/*.ts', { eager: true })
const others = Object.values(files).flatMap(file => (file.default && file.default !== accounts ? file.default : []))

export const practiceAreas: Area[] = [accounts, ...others]

export const startPractice = (world?: World) => createPractice(practiceAreas, world)

/** What a newcomer needs to know to log in. */
export const greeting = `Log in with the phone number ${sampleUsers()[0].record.userContactPhone} and the code ${practiceCode}`
