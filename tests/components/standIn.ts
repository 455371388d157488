import { afterEach, beforeEach, vi } from 'vitest'
import { h, type Component } from 'vue'
import Home from '@/home/pages/newHome.vue'

interface Page {
  setup(): unknown
}

/** Lets a small page stand in for the role home, and for others. */
export function standIn(component: Component, ...others: unknown[]) {
  const pages = [Home, ...others] as Page[]
  beforeEach(() => pages.forEach(page => vi.spyOn(page, 'setup').mockReturnValue(() => h(component))))
  afterEach(() => void vi.restoreAllMocks())
}
