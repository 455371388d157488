// Phones whose browser no longer updates lack this, and the app is built for them too.
Array.prototype.at ??= function (this: unknown[], at: number) {
  return this[at < 0 ? this.length + at : at]
}

export {}
