// What a desktop browser lacks for a lock-out: the padlocks within reach, and a camera that sees their codes.
{
  window.addEventListener('radiostart', () => {
    const frame = Object.assign(document.createElement('iframe'), { src: '/outside/padlocks', title: '模拟蓝牙锁' })
    // it takes the room beside the app, and has none on a narrow screen
    frame.style.cssText =
      'position:fixed;top:0;right:0;height:100%;width:min(440px,50% - 256px);border:0;background:#fff'
    document.body.append(frame)
  })

  const camera = navigator.mediaDevices?.getUserMedia.bind(navigator.mediaDevices)

  /** The next scan sees the code that was held up on the padlocks' page, and any other the real camera. */
  async function getUserMedia(wanted) {
    const picture = localStorage.getItem('sandbox.heldUp')
    if (!picture) return camera(wanted)
    localStorage.removeItem('sandbox.heldUp')
    const image = Object.assign(new Image(), { src: picture })
    await image.decode()
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
    const drawing = Object.assign(canvas.getContext('2d'), { fillStyle: '#fff' })
    const stream = canvas.captureStream(10)
    const timer = setInterval(() => {
      if (stream.getVideoTracks()[0].readyState === 'ended') clearInterval(timer)
      drawing.fillRect(0, 0, 640, 480)
      drawing.drawImage(image, 200, 120, 240, 240)
    }, 100)
    return stream
  }

  if (camera) navigator.mediaDevices.getUserMedia = getUserMedia
}
