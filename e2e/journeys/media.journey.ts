/*
 * Drives the app in a browser through signatures drawn by hand, photos added to a hidden trouble
 * report, and the preview of a document. The browser photo tests use `pick`, which answers the
 * file chooser, and `submitReport`, which taps submit and hands back a function that reads the
 * sent paths. Between that tap and the reading, a test can release, lose or add uploads, because
 * the report goes out only once its photos have arrived. Faults and routes are set up before the
 * tap that meets them. The phone tests put functions with fixed answers in place of the camera
 * plugin.
 */
import type { Route } from '@playwright/test'
import { changeSettings, expect, test, top, type Page } from '../support/app'
import { answer, draw, said, tap } from '../support/form'

test('signs a promise letter by hand, and the next one with the same signature', async ({ app }) => {
  const page = await app.open('/pages/user/safePromise', '1002')
  await expect(top(page).getByText('~ 暂无数据 ~')).toBeVisible()
  await tap(page, '立即签署')
  await tap(page, '开始签署')
  await tap(page, '确定')
  await said(page, '未找到旧签名,重新签名')

  const use = page.getByRole('button', { name: '使用签名' })
  await expect(use).toBeDisabled()
  await draw(page)
  // The fault must be in place before the tap, and it hits one request: the first tap fails, the
  // second goes through.
  app.sandbox.injectFault('POST /sa/safePromise/setSign', 'failed')
  await use.click()
  await said(page, '服务器繁忙，请稍后再试')
  await use.click() // what was drawn is still there
  await said(page, '签署成功')
  // A locator looks its element up anew at each use, so after the move to the other letter page
  // the same `letter` counts the entry there.
  const letter = top(page).getByText(/^周建国签署的\d{4}年安全承诺书$/)
  await expect(letter).toHaveCount(1)
  await letter.click()
  // An image that failed to load has a natural width of 0, so 900 proves that the picture arrived
  // and was decoded, not just that its element exists.
  await expect(top(page).getByRole('img', { name: '承诺书' })).toHaveJSProperty('naturalWidth', 900)

  await page.goto(`${app.origin}/#/pages/user/violatePromise`)
  await tap(page, '立即签署')
  await tap(page, '开始签署')
  await tap(page, '确定')
  // Nothing is drawn for this second letter, so it can only succeed with the signature kept from
  // the first one.
  await said(page, '签署成功')
  await expect(letter).toHaveCount(1)
})

test('keeps a signature of one’s own', async ({ app }) => {
  const page = await app.open('/pages/user/mySignature', '1005')
  await expect(page.getByText('~ 暂无签名数据 ~')).toBeVisible()
  await tap(page, '点击签名')
  await tap(page, '使用签名')
  await said(page, '请先签名')
  await draw(page)
  // After the rewrite the canvas counts as empty again, hence the same refusal as before the first
  // stroke.
  await tap(page, '重写')
  await tap(page, '使用签名')
  await said(page, '请先签名')
  await draw(page)
  // a phone held sideways turns its screen: the drawing stays as it was
  const canvas = page.locator('canvas')
  const size = () => canvas.evaluate(({ clientWidth, clientHeight }) => [clientWidth, clientHeight])
  // Both values are read before the turn: `before` is what the canvas must keep, `upright` is what
  // the screen returns to after the upload.
  const [before, upright] = [await size(), page.viewportSize()!]
  await page.setViewportSize({ width: upright.height, height: upright.width })
  expect(await size()).toEqual(before)
  // all of it is in sight; an iPhone cuts off what reaches beyond the app from within a layer
  await expect(page.getByRole('dialog')).toBeInViewport({ ratio: 1 })
  // Climbs from the parent of `.board` to the root and counts the ancestors whose z-index is not
  // `auto`. `.board` itself is left out of the count; a single ancestor with a layer of its own
  // fails the test.
  const layers = await canvas.evaluate((it) => {
    const around: Element[] = []
    for (let at = it.closest('.board')!.parentElement; at; at = at.parentElement) around.push(at)
    return around.filter((element) => getComputedStyle(element).zIndex !== 'auto').length
  })
  expect(layers).toBe(0)
  await tap(page, '使用签名')
  await said(page, '签名上传成功')
  await page.setViewportSize(upright)
  // Names match by substring unless `exact` is set, so a button such as 点击签名 would pass for this
  // one.
  await expect(page.getByRole('button', { name: '签名', exact: true })).toBeVisible()

  // a drawing is given up only where the user says so
  await page.goto(`${app.origin}/#/pages/signature/signature`)
  await draw(page)
  await tap(page, '返回')
  await tap(page, '继续签名')
  // The submit is accepted without another stroke, which shows that the drawing outlived the
  // question about leaving.
  await tap(page, '提交')
  await said(page, '签名提交成功')
  await expect(top(page)).toHaveAttribute('data-page', '/pages/user/mySignature')
})

const png = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

async function pick(page: Page, ...names: string[]) {
  const type = (name: string) => (name.endsWith('.txt') ? 'text/plain' : 'image/png')
  // The wait starts before the click; started afterwards, it could miss a chooser that opens at
  // once.
  const choosing = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: /^添加/ }).click()
  // The bytes are the same for each file. Only name and type differ, so `notes.txt` can be told
  // from a picture by these alone.
  await (await choosing).setFiles(names.map((name) => ({ name, mimeType: type(name), buffer: png })))
}

/** Submits the quick report and answers the photos that it took along, once they are there. */
async function submitReport(page: Page) {
  await page.getByRole('textbox', { name: '隐患描述:' }).fill('护栏松动')
  await page.getByRole('textbox', { name: '具体位置:' }).fill('2号高炉')
  // Listening begins before the tap, since with no upload pending the request may leave
  // immediately.
  const request = page.waitForRequest(/simpleAdd/)
  await tap(page, '提交')
  // Returns a function, not the promise itself: an async function would wait for a returned
  // promise, and a caller that has yet to release the uploads would hang. Splitting an empty text
  // gives one empty entry, which the filter drops, so no photos count as 0 and not as 1.
  return async (): Promise<string[]> => (await request).postDataJSON().hiddenTroubleFile.split(',').filter(Boolean)
}

test('removes a photo on its way; the submit waits for the other one', async ({ app }) => {
  const page = await app.open('/pages/checkTask/hiddenTroubleReport')
  // Both uploads stay unanswered until `release()`, which leaves time to remove one photo and to
  // submit while the other is still on its way.
  app.sandbox.injectFault('POST /sys/upload/upload', 'held', 2)
  await pick(page, 'one.png', 'two.png')
  await expect(page.getByText('上传中')).toHaveCount(2)
  await tap(page, '删除照片1')
  const photos = await submitReport(page)
  await said(page, '提交中...')
  app.sandbox.release()
  expect(await photos()).toHaveLength(1)
})

test('takes along a photo that is added while the submit waits for another one', async ({ app }) => {
  const page = await app.open('/pages/checkTask/hiddenTroubleReport')
  const uploads: Route[] = []
  // The routes are collected without being continued, so each upload hangs until the test lets it
  // go, in the order it chooses.
  await page.route('**/sys/upload/upload', (route) => void uploads.push(route))
  await pick(page, 'one.png')
  const photos = await submitReport(page)
  await said(page, '提交中...')
  await pick(page, 'two.png')
  await expect.poll(() => uploads.length).toBe(2)
  await uploads[0]!.continue()
  // With the first upload done and the second still held, a submit that waited just for the photos
  // present at the tap would now send one path; two are expected.
  await expect(page.getByText('上传中')).toHaveCount(1)
  await uploads[1]!.continue()
  expect(await photos()).toHaveLength(2)
})

test('takes the photo along although the form is left while the submit waits for it', async ({ app }) => {
  const page = await app.open('/pages/index/index', '1005')
  // Changing the hash inside the running app leaves the index page in the history, which is where
  // `goBack` leads later.
  await page.evaluate(() => (location.hash = '/pages/checkTask/hiddenTroubleReport'))
  let loseSignal = () => {}
  // The handler keeps the request pending and stores the way to abort it in `loseSignal`. As it
  // applies once, the upload started by the retry reaches the server.
  await page.route('**/sys/upload/upload', (route) => void (loseSignal = () => void route.abort()), { times: 1 })
  await pick(page, 'one.png')
  const photos = await submitReport(page)
  await said(page, '提交中...')
  await page.goBack()
  await expect(top(page)).toHaveAttribute('data-page', '/pages/index/index')
  loseSignal()
  // The retry is offered on the index page, after the form is gone, and the report still goes out
  // with its photo.
  await tap(page, '重试')
  expect(await photos()).toHaveLength(1)
})

test('adds pictures only, and no more than fit into one pick', async ({ app }) => {
  const page = await app.open('/pages/checkTask/hiddenTroubleReport')
  await pick(page, 'notes.txt', 'one.png')
  await said(page, '所选文件不是图片，未添加')
  await expect(page.getByRole('button', { name: /^删除照片/ })).toHaveCount(1)
  // Five files are chosen and four are taken; with the one from the first pick that makes five
  // photos.
  await pick(page, '2.png', '3.png', '4.png', '5.png', '6.png')
  await said(page, '一次最多选择4张图片')
  await expect(page.getByRole('button', { name: /^删除照片/ })).toHaveCount(5)
})

test('the file chooser stands in the page until it is answered, out of sight', async ({ app }) => {
  const page = await app.open('/pages/checkTask/hiddenTroubleReport')
  const chooser = page.locator('input[type=file]')
  const choosing = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: /^添加/ }).click()
  await choosing
  await expect(chooser).toBeHidden()
  // Browsers fire `cancel` on the input when the chooser is closed without a choice. The input has
  // to go then too, or abandoned ones would pile up in the page.
  await chooser.dispatchEvent('cancel')
  await expect(chooser).toHaveCount(0)
  await pick(page, 'one.png')
  await expect(page.getByRole('button', { name: /^删除照片/ })).toHaveCount(1)
  await expect(chooser).toHaveCount(0)
})

test('marks a refused photo, takes it at the second try and shows it large', async ({ app }) => {
  // The form is entered from the login page without signing in, so the upload, its retry and the
  // report all work without a user.
  const page = await app.open('/pages/login/login')
  await page.goto(`${app.origin}/#/pages/checkTask/hiddenTroubleReport`)
  app.sandbox.injectFault('POST /sys/upload/upload', 'lost')
  await pick(page, 'one.png')
  await said(page, '失败,请检查网络')
  await tap(page, '照片1 重新上传')
  await tap(page, '照片1')
  await expect(page.getByText('1 / 1')).toBeInViewport()
  await page.goBack() // closes the picture, not the form
  await expect(page.getByText('1 / 1')).toBeHidden()
  expect(await (await submitReport(page))()).toHaveLength(1)
})

test('a visitor promises to be careful, without a login', async ({ app }) => {
  const page = await app.open('/pages/signature/outsourcing')
  await tap(page, '确认提交')
  await said(page, '请输入姓名')
  await page.getByRole('textbox', { name: '姓名:' }).fill('钱进')
  await page.getByRole('radio', { name: '女' }).click()
  await page.getByRole('textbox', { name: '手机号:' }).fill('13912345678')
  // The two numbers differ in the twelfth digit, within the date of birth: 19901301 has a month 13
  // and is refused, 19901201 is accepted below.
  await page.getByRole('textbox', { name: '身份证号:' }).fill('42010619901301123x')
  await tap(page, '确认提交')
  await said(page, '请输入正确的身份证号')
  await page.getByRole('textbox', { name: '身份证号:' }).fill('42010619901201123x')
  await page.reload()
  await expect(page.getByRole('textbox', { name: '姓名:' })).toHaveValue('钱进')
  // The name survives the reload because it is stored, but the identity number must not be. The
  // first 14 characters are searched for, so a copy cut short after them is noticed as well.
  expect(await page.evaluate(() => JSON.stringify(sessionStorage))).not.toContain('42010619901201')
  await page.getByRole('textbox', { name: '身份证号:' }).fill('42010619901201123x')
  await tap(page, '确认提交')
  await tap(page, '开始签署')
  await draw(page)
  await tap(page, '使用签名')
  await said(page, '签署成功')
  await top(page)
    .getByText(/^钱进 签署的 \d{4} 年外委相关方人员安全承诺书$/)
    .click()
  await expect(top(page).getByText('13912345678')).toBeVisible()
  await expect(top(page).getByText('女', { exact: true })).toBeVisible()
  // A natural width of 0 belongs to an image that is broken or not loaded yet; the check repeats
  // until the signature is really there.
  await expect(top(page).getByRole('button', { name: '签名' }).locator('img')).not.toHaveJSProperty('naturalWidth', 0)
})

// `width` is the side of the photo made for the test, `sentWidth` what the server must hold
// afterwards: 2000 becomes 1000, while 600 stays 600 and changes its format only.
for (const [what, phone, source, contentType, width, sentWidth] of [
  ['a large photo at half its size', 'android', '拍照', 'image/jpeg', 2000, 1000],
  ['an iPhone’s large photo as JPEG, at half its size', 'ios', '从相册选择', 'image/heic', 2000, 1000],
  ['an iPhone’s small photo as JPEG', 'ios', '从相册选择', 'image/heic', 600, 600],
] as const) {
  test(`a phone sends ${what}`, async ({ app }) => {
    const page = await app.open('/pages/checkTask/hiddenTroubleReport', undefined, {
      phone,
      plugins: {
        Camera: {
          takePhoto: () => ({ webPath: '/_capacitor_file_/cache/IMG_1.jpg' }),
          chooseFromGallery: () => ({ results: [{ webPath: '/_capacitor_file_/cache/IMG_1.HEIC' }] }),
        },
      },
    })
    const photo = await page.evaluate((side) => {
      const canvas = document.createElement('canvas')
      Object.assign(canvas, { width: side, height: side * 0.75 })
      const pen = canvas.getContext('2d')!
      const dots = pen.createImageData(side, side * 0.75)
      // Every fourth byte is alpha and stays opaque; the others get a scattered pattern that JPEG
      // compresses badly, so that the large photo is large in bytes too. At 2000 by 1500 there are
      // 12 million bytes, and the squares stay exact.
      for (let at = 0; at < dots.data.length; at++) dots.data[at] = at % 4 === 3 ? 255 : (at * at) % 251
      pen.putImageData(dots, 0, 0)
      return canvas.toDataURL('image/jpeg', 1).split(',')[1]!
    }, width)
    const body = Buffer.from(photo, 'base64')
    // Checks the test's own photo: those to be halved must exceed 921,600 bytes, and the small one
    // must not. Otherwise the case would not test what its title says.
    expect(body.length > 921_600).toBe(width > sentWidth)
    // this browser reads no HEIC, but goes by the content: a JPEG stands in for it
    await page.route('**/_capacitor_file_/**', (route) => route.fulfill({ body, contentType }))

    await page.getByRole('button', { name: /^添加/ }).click()
    await page.getByRole('option', { name: source }).click()
    await expect(page.getByRole('button', { name: '照片1', exact: true })).toBeVisible()
    const [path] = await (await submitReport(page))()
    expect(path).toMatch(/\.jpg$/)
    // Loads the stored picture back from the server, because its type and width there count, not
    // what the form shows.
    const sent = await page.evaluate(async (address) => {
      const image = new Image()
      image.src = address
      await image.decode()
      return [(await (await fetch(address)).blob()).type, image.naturalWidth]
    }, `/korvane/sys/common/static${path}`)
    expect(sent).toEqual(['image/jpeg', sentWidth])
  })
}

test('whoever has forbidden the camera is led to the phone’s settings', async ({ app }) => {
  const page = await app.open('/pages/checkTask/hiddenTroubleReport', undefined, {
    phone: 'android',
    plugins: {
      Camera: { takePhoto: () => Promise.reject(Object.assign(new Error('denied'), { code: 'OS-PLUG-CAMR-0003' })) },
      NativeSettings: { open: () => undefined },
    },
  })
  await page.getByRole('button', { name: /^添加/ }).click()
  await page.getByRole('option', { name: '拍照' }).click()
  await expect(page.getByRole('alertdialog')).toContainText('没有相机权限')
  await answer(page)
  // The plugin call follows the answer after a delay, so the last recorded call is polled.
  await expect
    .poll(() => page.evaluate(() => window.phone.calls.at(-1)))
    .toEqual(['NativeSettings.open', expect.objectContaining({ optionAndroid: 'application_details' })])
})

test('a document opens in its frame, or says which setting is missing', async ({ app }) => {
  const page = await app.open('/pages/files/filePreview?file=/plan.pdf', '1001')
  await expect(top(page).locator('iframe')).toBeVisible()
  await changeSettings(page, { filePreviewUrl: '' })
  // The running page was built with the former setting; the reload makes it start with the changed
  // one.
  await page.reload()
  await expect(top(page).getByText('缺少 filePreviewUrl')).toBeVisible()
  await expect(top(page).locator('iframe')).toHaveCount(0)
})
