// Installs the packages when one of the exact versions in package.json is missing, so that one command is enough.
import { execSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'

const read = file => JSON.parse(readFileSync(file, 'utf8'))
const { dependencies, devDependencies } = read('package.json')

function isInstalled([name, version]) {
  const manifest = `node_modules/${name}/package.json`
  return existsSync(manifest) && read(manifest).version === version
}

if (!Object.entries({ ...dependencies, ...devDependencies }).every(isInstalled)) {
  execSync('npm ci --include=dev', { stdio: 'inherit' })
}
