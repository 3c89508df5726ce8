// Serves the client together with the local back end: npm start [-- --port N]
import { createServer } from 'node:http'
import { parseArgs } from 'node:util'
import { installPackages, root } from './setup.mjs'

const port = readPort()

function readPort() {
  try {
    const { values } = parseArgs({ options: { port: { type: 'string', default: '5173' } } })
    const port = Number(values.port)
    if (Number.isInteger(port) && port > 0 && port < 65536) return port
  } catch {
    // another option
  }
  console.error('npm start takes "-- --port N", with N from 1 to 65535')
  process.exit(2)
}

installPackages()

const server = createServer()
server.on('error', (error) => {
  console.error(
    error.code === 'EADDRINUSE' ? `Port ${port} is taken: npm start -- --port N takes another` : error.message,
  )
  process.exit(1)
})

/** Gives the browser Bluetooth that reaches the simulated padlocks. It is added here, so that no build can hold it. */
const radio = {
  name: 'radio',
  transformIndexHtml: () => [{ tag: 'script', attrs: { src: '/outside/padlocks/radio.js' } }],
}

/** The client as it is edited, and the back end beside it. */
async function prepare() {
  const { createServer: createVite } = await import('vite')
  const vite = await createVite({
    root,
    server: { middlewareMode: true, ws: { server }, allowedHosts: true },
    logLevel: 'warn',
    plugins: [radio],
  })
  // the back end is one thing: when a part of it is edited, added or renamed, or was wrong, all of it starts again
  const { moduleGraph } = vite.environments.ssr
  const sandbox = () =>
    vite.ssrLoadModule('/sandbox/index.ts').catch((error) => {
      moduleGraph.invalidateAll()
      throw error
    })
  vite.watcher.on('all', (_event, file) => {
    if (file.startsWith(`${root}/sandbox/`) || moduleGraph.getModulesByFile(file)?.size) moduleGraph.invalidateAll()
  })
  await sandbox()
  return { vite, sandbox }
}

// the port is taken before the work begins, and whoever is early waits
await new Promise((resolve) => server.listen(port, resolve))
const ready = prepare()

// outside sites have an origin of their own: 1000 above the app's port, or any port where that one is not to be had
const sites = createServer(async (request, response) => {
  try {
    const { handleSite } = await (await ready).sandbox()
    handleSite(request, response, port)
  } catch (error) {
    console.error(error.message)
    response.writeHead(500).end()
  }
})
sites.once('error', () => sites.listen(0))
const sitePort = new Promise((resolve) => sites.listen((port + 1000) % 65536, () => resolve(sites.address().port)))

server.on('upgrade', async (request, socket, head) => {
  const { sandbox } = await ready
  sandbox().then(
    ({ upgrade }) => upgrade(request, socket, head),
    () => socket.destroy(),
  )
})
server.on('request', async (request, response) => {
  const { vite, sandbox } = await ready
  try {
    if (!(await sandbox()).handle(request, response, await sitePort)) vite.middlewares(request, response)
  } catch (error) {
    // a slip in what is being edited is told, and the next request tries again
    console.error(error.message)
    response.writeHead(500).end()
  }
})
await ready
console.log(`
  Korvane     http://localhost:${port}/
  accounts    1001 林晓峰 safety officer     1002 周建国 team leader     1003 陈立新 workshop director
              1004 吴敏 electrician         1005 赵海涛 worker          1006 孙丽 trainer
              1007 何志强 contractor        1008 郑伟 weak password     1011 沈雪 gas firm
              1012 许文博 fuel firm         1021 马俊 desk operator     admin 系统管理员
  password    Korvane@2026
  SMS codes   http://localhost:${port}/outside/sms
  padlocks    http://localhost:${port}/outside/padlocks
  also open   port ${await sitePort}, for the report server and the e-learning site

  All people are made up. Everything entered is gone when the server stops.
`)
