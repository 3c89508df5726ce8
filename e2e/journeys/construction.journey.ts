/*
 * Follows a safety briefing from its scanned code to the signature, and two construction forms
 * from approval to the stamped copy. The briefing tests record the requests that the page sends,
 * so they can show that a refused tap sent nothing and that an unanswered signature went out once.
 * Server answers are altered or held back before the page asks for them. The approval tests keep
 * one page open on the unfinished copy while other accounts approve.
 */
import { changeResult, expect, test, top, watchSent, type Page } from '../support/app'
import { scanAtHome } from '../support/codes'
import { at, card, said, tap } from '../support/form'
import { approve, openTask, useDrawing } from '../support/permit'

const briefing = '/pages/co/TcoSafetyEducationSignH5'

test('a briefing is signed off only once it has loaded, and the drawing is not kept as the user’s own', async ({
  app,
}) => {
  const page = await app.open('/', '1007')
  // Both recorders start before the first tap and go on filling their arrays, so the comparisons
  // at the end cover the whole visit.
  const signOffs = watchSent(page, '/saveSignature')
  const kept = watchSent(page, '/uploadSignature')
  app.sandbox.injectFault('GET /SafetyEducation/tcoSafetyEducation/getSafetyEducationDetail', 'lost')
  await scanAtHome(page, `https://plant.example/#${briefing}?id=7001`)
  const retry = top(page).getByRole('button', { name: '网络请求失败' })
  await expect(retry).toBeVisible()
  // Without the briefing's text there is nothing to sign: the field for the signature is missing,
  // and submitting is answered with a message only.
  await expect(top(page).getByText('点击签名')).toHaveCount(0)
  await tap(top(page), '确认提交')
  await said(page, '数据尚未加载完成')

  await retry.click()
  await expect(card(page, '安全交底内容').getByRole('listitem')).toHaveCount(4)
  await tap(top(page), '确认提交')
  await said(page, '请先完成签名')
  await tap(top(page), '使用我的签名')
  await said(page, '您还没有保存签名，请先签名')
  await useDrawing(page)
  await tap(top(page), '确认提交')
  await said(page, '签字确认成功！')
  await at(page, '/pages/index/index')
  // The whole array is compared, so the two refused submissions above must have sent nothing. The
  // safetyId comes from the scanned address, which names it id, while the links in the other tests
  // name it safetyEducationId.
  expect(signOffs).toEqual([
    {
      recipientName: '何志强',
      recipientSex: '1',
      recipientUnit: 'A01A01A90',
      safetyId: '7001',
      signatureFileUrl: expect.stringContaining('/group1/korvane'),
    },
  ])
  expect(kept).toEqual([])
})

test('a saved signature signs a briefing, and a refusal is told', async ({ app }) => {
  // The same account signs the same briefing twice. The first round leaves the signature in the
  // sandbox that causes the refusal in the second, so the order of the outcomes matters.
  for (const outcome of ['签字确认成功！', '签字确认失败：您已签字确认']) {
    const page = await app.open(`${briefing}?safetyEducationId=7001`, '1004')
    await tap(top(page), '使用我的签名')
    await expect(top(page).getByRole('button', { name: '重新签名' })).toBeVisible()
    await tap(top(page), '确认提交')
    await said(page, outcome)
  }
  const page = await app.open(`${briefing}?safetyEducationId=9`, '1004')
  await expect(top(page).getByText('获取安全交底信息失败：安全教育记录不存在')).toBeVisible()
})

test('a briefing is signed as it was written, or not at all', async ({ app }) => {
  // These two pieces must come through unchanged, with colours, spans and numbering, since they
  // carry the meaning of what is signed. The pieces added below lose their handlers, script
  // address and autoplay.
  const written = [
    '<table border="1"><tbody><tr><td rowspan="2" colspan="3" bgcolor="#ffff00">禁止</td></tr></tbody></table>',
    '<ol start="5" style="list-style-type: lower-alpha;"><li><font color="red">两人同行</font></li></ol>',
  ]
  const page = await app.visit('1004')
  await changeResult(page, /getSafetyEducationDetail/, (result) => ({
    ...result,
    safetyContent: [
      ...written,
      '<img src="/group1/none.png" onerror="alert(1)">',
      '<a href="javascript:alert(1)" background="file:///a" data-at="0">看</a>',
      '<audio autoplay></audio>',
    ].join('\n'),
  }))
  // the file that draws the text does not come
  const drawing = /RichText.*\.js/
  await page.route(drawing, (route) => route.abort())
  await page.goto(`${app.origin}/#${briefing}?safetyEducationId=7001`)
  await expect(page.getByText('网络请求失败')).toBeVisible()
  // As long as the text cannot be drawn there is no button to submit, so nobody signs what he
  // could not read.
  await expect(page.getByRole('button', { name: '确认提交' })).toHaveCount(0)

  await page.unroute(drawing)
  await page.reload()
  // The image path from the briefing gets the server's static address in front and a substitute
  // text, and its onerror is gone.
  const missing = `<img src="${app.origin}/korvane/sys/common/static/group1/none.png" alt="图片">`
  const text = card(page, '安全交底内容').locator('.rich')
  // The markup is compared as a whole, so one attribute too many or too few fails the test.
  expect(await text.innerHTML()).toBe([...written, missing, '<a>看</a>', '<audio></audio>'].join('\n'))
  const [table, list] = [await text.locator('table').boundingBox(), await text.locator('ol').boundingBox()]
  // The line break between table and list must take up no height: the list starts where the table
  // ends, to within a hundredth of a pixel.
  expect(list!.y, 'no empty line between them').toBeCloseTo(table!.y + table!.height)
})

test('a signature without an answer is not sent again unasked, also after the page was left', async ({ app }) => {
  const page = await app.open('/pages/index/index', '1004')
  const signOffs = watchSent(page, '/saveSignature')
  app.sandbox.injectFault('POST /SafetyEducation/tcoSafetyEducation/saveSignature', 'noResponse')
  // The second call goes the same way from the start, with a freshly opened page. The question it
  // meets must therefore come from something that outlasted the first page.
  const sign = async () => {
    await page.goto(`${app.origin}/#${briefing}?safetyEducationId=7001`)
    await tap(top(page), '使用我的签名')
    await expect(top(page).getByRole('button', { name: '重新签名' })).toBeVisible()
    await tap(top(page), '确认提交')
  }
  await sign()
  await said(page, '网络错误')
  await tap(top(page), '返回')
  await sign()
  await expect(page.getByRole('alertdialog')).toContainText('可能已经成功')
  expect(signOffs).toHaveLength(1)
})

async function previewAttachment(page: Page, name: string, file: RegExp) {
  await tap(top(page).getByRole('listitem').filter({ hasText: name }), '预览')
  await at(page, '/pages/files/filePreview')
  // The file name is percent-encoded in the address, so it is decoded before it is compared with
  // the Chinese pattern.
  expect(decodeURIComponent(page.url())).toMatch(file)
  await tap(top(page), '返回')
}

/**
 * as const keeps each attachment a pair of a text and a pattern. As a plain array either element
 * could be both, and previewAttachment would not accept them.
 */
const kinds = [
  {
    task: '施工安全许可证：除尘管道',
    code: '/dw/special/ConstructionSafetyPermitH5?id=7102',
    shows: /施工安全许可证申请表.*SGXK-7102.*申请类型：换证/,
    attachment: ['附件6-安责险', /安责险保单\.svg/],
  },
  {
    task: '施工安全进场：除尘管道',
    code: '/pages/co/ConstructionSafetyEntryApprovalDetail?id=7202',
    shows: /项目施工安全进场记录表.*SGJC-7202.*是否紧急进场：是/,
    attachment: ['附件3-专项安全措施或施工方案', /专项施工方案\.txt/],
  },
] as const

for (const { task, code, shows, attachment } of kinds) {
  test(`${task} is approved through its form, and then its code shows the stamped copy`, async ({ app }) => {
    const guard = await app.open('/', '1005')
    await scanAtHome(guard, `https://plant.example/#${code}`)
    const retry = top(guard).getByRole('button', { name: '获取报表URL失败: 审批尚未完成' })
    await expect(retry).toBeVisible()

    // 1003 has to approve before the task reaches 1001. The guard's page stays open on its error
    // meanwhile, and its retry button then loads the copy without another scan.
    const director = await openTask(app, '1003', task)
    await expect(card(director, shows)).toBeVisible()
    await previewAttachment(director, attachment[0], attachment[1])
    await approve(director)
    await approve(await openTask(app, '1001', task))

    await retry.click()
    const copy = top(guard).locator('main img')
    await expect(copy).toHaveJSProperty('naturalWidth', 800)
    await expect(copy).toBeInViewport({ ratio: 1 })
    await guard.mouse.move(200, 400)
    // Ten turns of the wheel have to end at exactly 390 * 3 = 1170 pixels. Polling gives the
    // picture time to reach that width.
    for (let turn = 0; turn < 10; turn++) await copy.dispatchEvent('wheel', { deltaY: -1 })
    await expect.poll(async () => (await copy.boundingBox())!.width).toBe(390 * 3)
  })
}
