/** A font file (WOFF, made with fontTools) with one drawing, a box as wide as a sign, for all signs and their punctuation. */
const boxes =
  'd09GRgABAAAAAAJMAAoAAAAAAnAAAQAAAAAAAAAAAAAAAAAAAAAAAAAAAABPUy8yAAABZAAAADAAAABgdOBOE2NtYXAAAAGcAAAAMgAAAEAAEzN+Z2x5ZgAAAdgAAAAaAAAAGmjWbltoZWFkAAAA9AAAADYAAAA2Yv9DxGhoZWEAAAEsAAAAHgAAACQHWgPCaG10eAAAAZQAAAAGAAAABgQ4AABsb2NhAAAB0AAAAAYAAAAGAA0AAG1heHAAAAFMAAAAFgAAACAABAAGbmFtZQAAAfQAAABMAAAAWjEbRtFwb3N0AAACQAAAAAwAAAAgAAMAAAABAAAAAQAAqoOgG18PPPUAAwPoAAAAAAAAAAAAAAAAAAAAAABQ/8QDmAMgAAAAAwACAAAAAAAAeJxjYGRgYC743wEkXzAEMAQwz2AAiqAARgBrzQQkAAB4nGNgZGBgYGJgYQDRIBYaAAABEgALAAB4nGNgZn7BOIGBlYGFgQjAgcS2BwIGBgOG/++ZC/53MDAwFzBUoClXYGAAADgSB7AD6AAAAFAAAHicY2BgYGRgZuBiYGDgYeBlAAETBghgZmAwAFIG9gwgNWDh+f8hbBD1/z2IDQBaiAXAAAAAAAAAAA0AAAABAFD/xAOYAyAAAwAAFxEhEVADSDwDXPykAAB4nC2IQQqAIBQF55sRRbTsKB1ET+BCPoK4ULx/Gs3iMfMAy4MwEdZvJ4Zt1ILYfTwH5++Gi9snLc1F7TlUPAml0HDEYZ1MoL712QpceJxjYGbACwAAfQAE'

/** The app's styles name it. */
const family = 'Microsoft YaHei'

/**
 * Where no Chinese font is installed, what stands for the signs is so narrow that no text is cut and small buttons cover
 * each other. There a font of our own shows a box for every sign, as wide as the sign would be.
 */
export function drawMissingSigns() {
  const pen = document.createElement('canvas').getContext('2d')!
  pen.font = `100px '${family}', sans-serif`
  if (pen.measureText('中').width >= 100) return
  const bytes = Uint8Array.from(atob(boxes), byte => byte.charCodeAt(0))
  document.fonts.add(new FontFace(family, bytes))
}
