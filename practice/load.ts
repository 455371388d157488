import type { Area, AreaFiles } from './area'

/** Loads each file on its own, so that a half-written one takes no other with it. */
export async function loadAreas(files: Record<string, () => Promise<{ default?: Area }>>): Promise<AreaFiles> {
  const entries = await Promise.all(
    Object.entries(files).map(async ([path, load]) => {
      const name = path.replace(/^.*?areas\/|\.ts$/g, '')
      try {
        const { default: area } = await load()
        // A file without a default export is a helper of the areas beside it.
        return area ? [[name, area] as const] : []
      } catch (error) {
        return [[name, error instanceof Error ? error : new Error(String(error))] as const]
      }
    }),
  )
  return Object.fromEntries(entries.flat())
}
