/** Loads a picture so that the canvas on which it is drawn can still be exported. */
export function loadImage(address: string) {
  return new Promise<HTMLImageElement>((resolve, reject) => {
    const image = new Image()
    // Without this a picture of another origin locks the canvas.
    if (new URL(address, location.href).origin !== location.origin) image.crossOrigin = 'anonymous'
    image.onload = () => resolve(image)
    image.onerror = () => reject(new Error(`no picture at ${address}`))
    image.src = address
  })
}

/** Gives what a canvas shows as a file. Fails when the canvas is empty, too large or locked by a foreign picture. */
export function exportCanvas(
  canvas: HTMLCanvasElement,
  { name = 'picture.png', type = 'image/png', quality }: { name?: string; type?: string; quality?: number } = {},
) {
  return new Promise<File>((resolve, reject) => {
    canvas.toBlob(
      blob => (blob ? resolve(new File([blob], name, { type: blob.type })) : reject(new Error('canvas not exported'))),
      type,
      quality,
    )
  })
}

/** A canvas that is not on the screen. */
export const createCanvas = (width: number, height: number) =>
  Object.assign(document.createElement('canvas'), { width, height })

/** How many points of the screen lie on one CSS pixel. */
export const pixelRatio = () => devicePixelRatio || 1

/** Calls back whenever the element's size changes, until the returned function is called. */
export function watchSize(element: Element, changed: () => void) {
  const observer = new ResizeObserver(changed)
  observer.observe(element)
  return () => observer.disconnect()
}
