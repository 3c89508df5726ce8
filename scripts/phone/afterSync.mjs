// A sync replaces the app's pages and the settings among them, also one that `cap sync` or `cap run` starts by itself.
import { root } from '../setup.mjs'
import { completeProject, platforms } from './project.mjs'

const platform = process.env.CAPACITOR_PLATFORM_NAME
if (platform in platforms) completeProject(root, platform)
