// Builds the app into dist/: static files for any web server, with a settings.json to fill in.
import { installPackages, run } from './setup.mjs'

installPackages()
process.exit(run('vite/bin/vite.js', 'build') ? 0 : 1)
