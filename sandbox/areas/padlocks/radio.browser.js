// Plays a phone's Bluetooth below the plugin, against the padlocks of the local back end. Only `npm start` and the
// journeys put it into a page; the built app knows nothing of it.
{
  /** The phone's own switches, for a journey or the browser's console to flip. */
  window.radio = { isOn: true, isAllowed: true, hasLocation: true }

  const listeners = new Map()
  const waiting = new Map()
  let lastId = 0
  let connection

  const kind = window.CapacitorCustomPlatform?.name
  /** The devices that this phone has been connected to. */
  const met = new Set()

  /** A phone has names of its own for what advertises. */
  function asHeard({ rawAdvertisement, ...report }) {
    const { deviceId } = report.device
    // an iPhone has read the inner name of whatever it was connected to
    if (kind === 'ios') return met.has(deviceId) ? { ...report, device: { deviceId, name: 'LPLK' } } : report
    if (kind !== 'android') return report
    // Android may know none yet, but passes on the advertisement itself
    return { ...report, ...(!met.has(deviceId) && { device: { deviceId }, localName: undefined }), rawAdvertisement }
  }

  function connect() {
    const socket = new WebSocket(`${location.origin.replace('http', 'ws')}/outside/padlocks/air`)
    socket.addEventListener('message', (message) => {
      const { id, result, error, event, data } = JSON.parse(message.data)
      for (const listener of listeners.values())
        if (listener.event === event) listener.run(event === 'onScanResult' ? asHeard(data) : data)
      if (error) waiting.get(id)?.reject(new Error(error))
      else waiting.get(id)?.resolve(result)
      waiting.delete(id)
    })
    return new Promise((resolve, reject) => {
      socket.addEventListener('open', () => resolve(socket))
      socket.addEventListener('close', () => {
        connection = undefined
        for (const call of [...waiting.values(), { reject }]) call.reject(new Error('Not connected to device.'))
        for (const { event, run } of listeners.values()) if (event.startsWith('disconnected|')) run()
      })
    })
  }

  // in a browser the plugin hands over bytes, on a phone hex digits
  const toHex = (value) =>
    value instanceof DataView
      ? Array.from(new Uint8Array(value.buffer), (byte) => byte.toString(16).padStart(2, '0')).join('')
      : value

  async function overTheAir(method, options) {
    const socket = await (connection ??= connect())
    const id = ++lastId
    socket.send(JSON.stringify({ id, method, options: { ...options, value: toHex(options?.value) } }))
    return new Promise((resolve, reject) => waiting.set(id, { resolve, reject }))
  }

  let isScanning = false
  let starts = []

  const inPhone = {
    async connect(options) {
      await overTheAir('connect', options)
      met.add(options.deviceId)
    },
    async requestLEScan() {
      const wasScanning = isScanning
      await inPhone.stopLEScan()
      if (kind === 'ios' && wasScanning) throw new Error('Already scanning. Stopping now.')
      starts = starts.filter((start) => start > Date.now() - 30_000)
      // Android refuses the sixth start within 30 s, and tells nobody
      if (kind === 'android' && starts.length === 5) return
      starts.push(Date.now())
      isScanning = true
      await overTheAir('requestLEScan')
    },
    stopLEScan() {
      isScanning = false
      return overTheAir('stopLEScan')
    },
    initialize() {
      if (!window.radio.isAllowed) throw new Error('Permission denied.')
      window.dispatchEvent(new Event('radiostart'))
    },
    isEnabled: () => ({ value: window.radio.isOn }),
    isLocationEnabled: () => ({ value: window.radio.hasLocation }),
  }
  const inAir = 'disconnect getServices startNotifications read write'.split(' ')

  // a journey may have put a whole phone here already
  const phone = { PluginHeaders: [], ...window.Capacitor }
  const methods = [
    ...[...Object.keys(inPhone), ...inAir].map((name) => ({ name, rtype: 'promise' })),
    ...['addListener', 'removeListener'].map((name) => ({ name, rtype: 'callback' })),
  ]
  window.Capacitor = {
    PluginHeaders: [...phone.PluginHeaders, { name: 'BluetoothLe', methods }],
    async nativePromise(plugin, method, options) {
      if (plugin !== 'BluetoothLe') return phone.nativePromise(plugin, method, options)
      return inPhone[method] ? inPhone[method](options) : overTheAir(method, options)
    },
    nativeCallback(plugin, method, options, run) {
      if (plugin !== 'BluetoothLe') return phone.nativeCallback(plugin, method, options, run)
      if (method === 'addListener') listeners.set(++lastId, { event: options.eventName, run })
      else listeners.delete(options.callbackId)
      return Promise.resolve(lastId)
    },
  }
}
