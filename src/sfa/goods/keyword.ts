import { defineHandOver } from '@/common/navigation/handOver'
import { storage } from '@/platform/storage'

/** The word that the search page hands back; an empty one asks for all goods. */
export const chosenKeyword = defineHandOver<string>('goodsKeyWord', { taken: true })

const historyKey = 'goodsKeyWord'

/** The words searched last, the newest first. */
export const searchHistory = () => [...new Set(storage.getText(historyKey).split(',').filter(Boolean))]

export function rememberKeyword(word: string) {
  if (word) storage.set(historyKey, [word, ...searchHistory().filter(other => other !== word)].slice(0, 10).join(','))
}

export const forgetHistory = () => storage.remove(historyKey)
