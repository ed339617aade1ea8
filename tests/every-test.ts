// What every test has: texts in English, and patience. Both are there once, also where many files share a worker.
import '../src/core/texts/english.ts'
import './patience.ts'
