// Runs these scripts of package.json at the same time, without what npm would run before each, and fails if any does.
// Each one's output appears in one piece.
import { exec } from 'node:child_process'

function run(script) {
  return new Promise(resolve => {
    exec(`npm run --silent --ignore-scripts ${script}`, { maxBuffer: Infinity }, (error, output, errors) => {
      console.log(`${script}: ${error ? 'failed' : 'passed'}\n${output}${errors}`)
      resolve(!error)
    })
  })
}

const passed = await Promise.all(process.argv.slice(2).map(run))
process.exitCode = passed.every(Boolean) ? 0 : 1
