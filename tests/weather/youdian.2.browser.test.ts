import { testArea } from './weather'

testArea(import.meta.url)
