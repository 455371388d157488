const made = new Map<string, Blob>()

/** A drawing as a stored file. All worlds share it, since a browser takes its time to make one. */
export function svgFile(drawing: string) {
  const file = made.get(drawing) ?? new Blob([drawing], { type: 'image/svg+xml' })
  made.set(drawing, file)
  return file
}
