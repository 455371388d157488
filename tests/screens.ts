import { afterEach } from 'vitest'
import '../src/styles/base.css'
import { closeApp } from './app'

afterEach(closeApp)
