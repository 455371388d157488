// Stands in for type-fest, which workbox-build's types import: it would switch on the newest `lib` for the whole app.
export type PackageJson = Record<string, unknown>
