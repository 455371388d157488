import { failOnErrors } from './errors'

failOnErrors()
