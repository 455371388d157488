export const text = `page of release ${import.meta.env.VITE_RELEASE}`
