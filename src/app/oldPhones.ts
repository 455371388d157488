// Phones whose browser no longer updates lack this, and the app is built for them too.
function at(this: ArrayLike<unknown>, index: number) {
  return this[index < 0 ? this.length + index : index]
}
for (const { prototype } of [Array, String, Object.getPrototypeOf(Uint8Array)]) {
  if (!prototype.at) Object.defineProperty(prototype, 'at', { value: at, writable: true, configurable: true })
}

export {}
