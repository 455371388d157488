import { expect, test } from 'vitest'
import { pagePaths } from '@/app/registry'
import { startPractice } from '../../practice'
import { pathIn } from './links'

// The registry also names three widgets, which show nothing without a page around them.
const pages = pagePaths.filter(path => !path.startsWith('components/'))
const linked = new Set(startPractice().areas.flatMap(area => area.links.map(pathIn)))

for (const path of pages)
  test(`${path} has a link on /practice`, () => {
    expect(linked.has(path), 'add one to the links of its area in practice/areas').toBe(true)
  })
