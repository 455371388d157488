import type { Area, AreaFiles, Code, Extension, Handler, Link } from './area'
import type { World } from './practice'
import { addRecyclingUser, addUser, menuNameOf } from './users'

/** An area as it runs; its links and codes follow the records. */
interface StartedArea {
  name: string
  title: string
  endpoints: Record<string, Handler>
  readonly links: Link[]
  readonly codes: Code[]
}

type Report = (name: string, problem: string) => void

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

/** The accounts first, then by name, but each area behind those it builds on. */
function startOrder(files: AreaFiles, report: Report) {
  const names = Object.keys(files).sort()
  const order = new Map<string, Area>()
  const visited = new Set<string>()

  function visit(name: string, waiting: string[]) {
    if (waiting.includes(name)) return report(name, `waits for itself: ${[...waiting, name].join(' → ')}`)
    if (visited.has(name)) return
    visited.add(name)
    const area = files[name]
    if (area instanceof Error) return report(name, `can't be loaded: ${area.message}`)
    for (const wanted of area.after ?? []) {
      const found = names.filter(other => other !== name && (other === wanted || other.startsWith(`${wanted}/`)))
      if (!found.length) report(name, `waits for "${wanted}", which is no area`)
      for (const other of found) visit(other, [...waiting, name])
    }
    order.set(name, area)
  }

  for (const name of 'accounts' in files ? ['accounts', ...names] : names) visit(name, [])
  return order
}

/**
 * Puts the areas together over a world. A fault in one of them ends up among `problems` and leaves the others running.
 */
export function setUp(files: AreaFiles, world: World) {
  const problems: string[] = []
  const report: Report = (name, problem) => void problems.push(`area "${name}" ${problem}`)
  const order = startOrder(files, report)

  const failed = new Set<string>()
  function attempt<Result>(name: string, what: string, step: () => Result) {
    try {
      return step()
    } catch (error) {
      failed.add(name)
      report(name, `fails in ${what}: ${messageOf(error)}`)
    }
  }

  const owners = new Map<string, string>()
  function claim(name: string, thing: string) {
    const owner = owners.get(thing)
    if (owner === undefined) owners.set(thing, name)
    else report(name, `brings ${thing}, which "${owner}" owns`)
    return owner === undefined
  }

  // These come from the code alone, so they are made anew over a world that has its records.
  world.menus = new Map()
  world.dictionaries = new Map()
  world.loginFields = []

  for (const [name, area] of order) {
    attempt(name, 'accounts', () => {
      for (const user of area.accounts?.(world) ?? []) {
        const { userId } = 'record' in user ? user.record : user.battery
        if (!claim(name, `the user ${userId}`)) continue
        if (user.account && !claim(name, `the account "${user.account}"`)) continue
        if (world.users.has(userId) || world.recyclingUsers.has(userId)) continue
        if ('record' in user) addUser(world, user)
        else addRecyclingUser(world, user)
      }
    })
    attempt(name, 'menus', () => {
      for (const [menuName, groups] of Object.entries(area.menus ?? {})) {
        const menu = world.menus.get(menuName) ?? new Map<string, Set<string>>()
        world.menus.set(menuName, menu)
        for (const [group, boxes] of Object.entries(groups))
          menu.set(group, new Set([...(menu.get(group) ?? []), ...boxes.split(' ').filter(Boolean)]))
      }
    })
    attempt(name, 'dictionaries', () => {
      for (const [group, entries] of Object.entries(area.dictionaries ?? {})) {
        const rows = entries.map((entry, at) =>
          typeof entry === 'string' ? { code: String(at + 1), name: entry } : { code: entry[0], name: entry[1] },
        )
        if (claim(name, `the dictionary "${group}"`)) world.dictionaries.set(group, rows)
      }
    })
  }
  for (const [name, area] of order) attempt(name, 'start', () => area.start?.(world))

  const endpoints = new Map<string, Handler>()
  for (const [name, area] of order)
    for (const [endpoint, handler] of Object.entries(area.endpoints ?? {})) {
      const thing = `the endpoint "${endpoint}"`
      // Neither owner answers: a test would pass or fail on the wrong one's reply.
      const contested = () => {
        throw new Error(`"${owners.get(thing)}" and "${name}" both own it; one of them should extend it`)
      }
      endpoints.set(endpoint, claim(name, thing) ? handler : contested)
    }

  const menusInUse = new Set([...world.users.values()].map(menuNameOf))
  const named = [...world.users.values()].filter(user => user.account)
  const extensions = new Map<string, Extension[]>()
  for (const [name, area] of order) {
    for (const menu of Object.keys(area.menus ?? {}))
      if (!menusInUse.has(menu)) report(name, `adds to the menu "${menu}", which nobody has`)
    // Tried here, since every test begins with a log-in.
    if (!failed.has(name)) attempt(name, 'login', () => named.forEach(user => area.login?.(user, world)))
    // Without its records it would break the endpoints and log-ins of others.
    if (failed.has(name)) continue
    if (area.login) world.loginFields.push(area.login)
    for (const [endpoint, extension] of Object.entries(area.extends ?? {})) {
      if (!endpoints.has(endpoint)) report(name, `extends "${endpoint}", which nobody owns`)
      extensions.set(endpoint, [extension, ...(extensions.get(endpoint) ?? [])])
    }
  }

  const readers = [...order].map(([name, { title, endpoints = {}, links = [], codes = [] }]) => {
    const reader = <Row>(what: string, rows: Row[] | ((world: World) => Row[])) => {
      if (typeof rows !== 'function') return () => rows
      return attempt(name, what, () => rows(world)) ? rows : () => []
    }
    return { name, title, endpoints, links: reader('links', links), codes: reader('codes', codes) }
  })

  const all = [...order.values()]
  return {
    areasOf: (world: World) =>
      readers.map(({ links, codes, ...area }): StartedArea => ({
        ...area,
        get links() {
          return links(world)
        },
        get codes() {
          return codes(world)
        },
      })),
    endpoints,
    extensions,
    open: new Set(all.flatMap(area => area.open ?? [])),
    nested: all.flatMap(area => area.nested ?? []),
    problems,
  }
}

let latest: { files: AreaFiles; since: number; world: World; running: ReturnType<typeof setUp> } | undefined

/**
 * A new world with all samples. Making them takes several times as long as copying them, so worlds that begin within the
 * same ten seconds, as those of many tests do, are copies of one.
 */
export function newWorld(files: AreaFiles) {
  const since = Math.floor(Date.now() / 10_000)
  if (latest?.files !== files || latest.since !== since) {
    const world = { files: new Map(), tokens: new Map(), users: new Map(), recyclingUsers: new Map() } as World
    latest = { files, since, world, running: setUp(files, world) }
  }
  const { loginFields, files: stored, ...records } = latest.world
  // A file never changes, and a browser takes its time to copy one.
  return { world: { ...structuredClone(records), files: new Map(stored), loginFields }, running: latest.running }
}
