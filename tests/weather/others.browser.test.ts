import { testOtherAreas } from './weather'

// A new area is tested here until it has a file of its own, which runs beside the others.
testOtherAreas()
