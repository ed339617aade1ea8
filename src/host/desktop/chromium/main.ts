// The host as a program of its own.
import { beginProgram } from './begin.ts'

await (await beginProgram()).run()
