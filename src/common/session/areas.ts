import { shallowReactive } from 'vue'
import { sameCode } from '@/common/values/codes'
import { settings } from '@/app/settings'
import { appConfig } from '@/app/registry'
import { http, NetworkError } from '@/platform/http'
import { storage } from '@/platform/storage'

/** A province, city or district of the recycling backend. */
export interface AreaNode {
  id: number | string
  pid?: number | string
  name: string
  label: string
  value: number | string
  children?: AreaNode[]
}

/** The same for the cascading pickers, three levels deep. */
export interface PickAreaNode {
  text: string
  value: number | string
  children?: PickAreaNode[]
}

const storedKey = 'areaData'

function buildTree(rows: AreaNode[]) {
  const nodes = new Map<string, AreaNode>()
  for (const row of rows) nodes.set(String(row.id), Object.assign(row, { label: row.name, value: row.id }))
  const roots: AreaNode[] = []
  for (const row of rows) {
    const parent = row.pid ? nodes.get(String(row.pid)) : undefined
    if (parent) (parent.children ??= []).push(row)
    else roots.push(row)
  }
  return roots.filter(({ name, children }) => children && !/Malaysia|贸易公司/.test(name))
}

function findNode(nodes: AreaNode[], id: unknown): AreaNode | undefined {
  for (const node of nodes) {
    const found = sameCode(node.id, id) ? node : findNode(node.children ?? [], id)
    if (found) return found
  }
}

/** Asks for the tree anew and stores it. Whoever asks meanwhile waits for the same answer. */
function loadAreas() {
  return (loading ??= askAreas().finally(() => (loading = undefined)))
}
let loading: Promise<AreaNode[]> | undefined

async function askAreas() {
  const url = settings.recycleBase + 'view/areaData.jsp'
  const { text } = await http.send({ method: 'GET', url, headers: {}, timeout: appConfig.networkTimeout.request })
  let rows: unknown
  try {
    rows = JSON.parse(text)
  } catch {
    // A page of the gateway is no area list.
  }
  if (!Array.isArray(rows)) throw new NetworkError(url)
  const tree = buildTree(rows)
  // An empty answer must neither replace a good tree nor be cached for good.
  if (!tree.length) return storedAreas() ?? []
  storage.set(storedKey, tree)
  return tree
}

/** The stored tree, or nothing before it has ever come. */
const storedAreas = () => storage.getRecord<AreaNode[]>(storedKey)

/** The area tree, from storage where it stands there. */
export async function readAreas(): Promise<AreaNode[]>
export async function readAreas(id: number | string): Promise<AreaNode | undefined>
export async function readAreas(id?: number | string) {
  const tree = storedAreas() ?? (await loadAreas())
  return id === undefined ? tree : findNode(tree, id)
}

/** Asks for a fresh tree in the background and gives it, or nothing; the stored one serves until it has come. */
export const refreshAreas = () =>
  loadAreas().catch(error => void (error instanceof NetworkError || console.error(error)))

/** The codes that lead to an area from its province on. It is known by its code, or by its names in one word. */
export function codesTo(nodes: (AreaNode | PickAreaNode)[], area: unknown, above = ''): unknown[] | undefined {
  for (const node of nodes) {
    const names = above + ('text' in node ? node.text : node.label)
    const below = sameCode(node.value, area) || names === area ? [] : codesTo(node.children ?? [], area, names)
    if (below) return [node.value, ...below]
  }
}

const pickNodes = (nodes: AreaNode[], levels: number): PickAreaNode[] =>
  nodes.map(({ label, value, children }) => ({
    text: label,
    value,
    ...(children?.length && levels > 1 && { children: pickNodes(children, levels - 1) }),
  }))

/**
 * The pickers' tree: complete at once when it is stored, otherwise filled in place when it has come. With `fresh` a
 * stored one is asked for anew too, and replaced in place.
 */
export function areasToPick({ fresh = false } = {}): PickAreaNode[] {
  const list = shallowReactive(pickNodes(storedAreas() ?? [], 3))
  if (fresh || !list.length)
    void refreshAreas().then(tree => tree && list.splice(0, list.length, ...pickNodes(tree, 3)))
  return list
}

export type Area = [province: PickAreaNode, city: PickAreaNode, district: PickAreaNode]

/**
 * Finds a district by the map's city and district names, written together; the last one of that name counts. With
 * `provinceName` only those of that province do.
 */
export function findDistrict(provinces: PickAreaNode[], name: string, provinceName?: string): Area | undefined {
  let found: Area | undefined
  for (const province of provinces.filter(({ text }) => provinceName === undefined || text === provinceName))
    for (const city of province.children ?? [])
      for (const district of city.children ?? [])
        if (city.text + district.text === name) found = [province, city, district]
  return found
}
