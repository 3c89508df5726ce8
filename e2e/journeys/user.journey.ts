/*
 * Walks through the account pages: passwords, certificates, registration, switching of user and
 * department, personal files, leave and confirmation of identity. Tests reach a page directly or
 * by way of the personal centre, act on its form with the helpers below, and judge by what the
 * page tells, what was sent and where the user ends up. Several also search the browser's stores
 * and history for passwords, card numbers and codes that must not remain there. Messages to a
 * phone are read from the sandbox, so a code or new password has to be requested before it can be
 * looked up.
 */
import { expect, test, top, watchSent, type App, type Page } from '../support/app'
import { codePicture } from '../support/codes'
import { at, choose, choosePeople, row, signIn, submit, tap, tile, write } from '../support/form'
import { toForeground } from '../support/phone'

/**
 * Dialogs can lie on top of each other, and the last one in the document is taken as the one in
 * front.
 */
const answer = (page: Page, name: string) =>
  page.locator('[role=alertdialog], [role=dialog]').getByRole('button', { name, exact: true }).last().click()
/**
 * The same words may stand in more than one place, and an assertion on several matches would fail,
 * so the first is taken.
 */
const told = (page: Page, words: string) => expect(page.getByText(words).first()).toBeVisible()
/** All that the browser would give away later: its stores, its history, and the address. */
const traces = (page: Page) =>
  page.evaluate(() =>
    JSON.stringify([sessionStorage, localStorage, history.state, navigation.entries().map(({ url }) => url)]),
  )

/**
 * The entries are tapped in turn, so a path such as 证件 and then 添加证件 leads from the centre to a
 * form.
 */
async function toCentre(page: Page, ...entries: (string | RegExp)[]) {
  await top(page).getByRole('navigation').getByRole('button', { name: '个人' }).click()
  for (const entry of entries) await tap(page, entry)
}

async function centreOf(app: App, username: string, ...entries: (string | RegExp)[]) {
  const page = await app.open('/pages/index/index', username)
  await toCentre(page, ...entries)
  return page
}

/** Gives the file chooser that a tap opens a picture. */
async function pick(page: Page, button: string, file?: Awaited<ReturnType<typeof codePicture>>) {
  // The wait for the chooser starts before the click, since the event would be missed if it came
  // first. Without a file, a picture made from the button's name is handed over.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: button }).last().click()
  await (await chooser).setFiles(file ?? (await codePicture(button)))
}

async function enterCode(app: App, page: Page, phone: string) {
  await tap(page, '发送验证码')
  // The countdown shows that the request for a code has gone through, so the message can be read
  // next. Without a message the line below throws.
  await expect(top(page).getByRole('button', { name: /\d+秒后发送/ })).toBeDisabled()
  const [code] = app.sandbox.smsTo(phone)!.match(/\d{6}/)!
  await write(page, '验证码', code)
  // The code is returned so that a caller can check that it was not kept in the browser.
  return code
}

async function chooseToday(page: Page, label: string) {
  // The picker is confirmed as it opens, without a date being touched.
  await row(page, label).getByRole('button').click()
  await answer(page, '确定')
}

test('a forgotten password is reset by code, and the new one signs in', async ({ app }) => {
  const page = await app.open('/pages/login/login')
  await tap(page, '忘记密码')
  await answer(page, '非Brantor用户')
  // No account has this number, so the request for a code is refused before a message goes out.
  await write(page, '接收手机号', '13899999999')
  await tap(page, '发送验证码')
  await told(page, '该手机号未注册')

  await write(page, '接收手机号', '13800001007')
  await toForeground(page) // back from the SMS: a question now would cover the form
  const code = await enterCode(app, page, '13800001007')
  // Eight characters, but letters and digits alone; the hyphen in the next attempt meets the rule.
  await write(page, '新密码', 'weld2027')
  await submit(page)
  await told(page, '密码由8-16位数字、大小写字母和特殊字符组成')
  await write(page, '新密码', 'weld-2027')
  // The code is searched for with its quotes, as a whole value, because six bare digits might turn
  // up inside a longer number such as a time.
  expect(await traces(page)).not.toMatch(`"${code}"`)
  expect(await traces(page)).not.toContain('weld')
  const sent = page.waitForRequest(/passwordChange/)
  await submit(page)
  // The password may not travel in plain text either, and the listener was set before the
  // submission to catch the body.
  expect((await sent).postData()).not.toContain('weld')
  await at(page, '/pages/login/login')

  // Signs in without naming a password, which uses the usual one of the test accounts. It has to
  // be refused now that the reset has replaced it.
  await signIn(page, '1007')
  await told(page, '密码错误')
  await signIn(page, '1007', 'weld-2027')
  await at(page, '/pages/index/index')
})

test('a password that the operator reset has to be changed, and going back signs out', async ({ app }) => {
  const admin = await app.open('/pages/index/index', 'admin')
  await tile(admin, '系统管理').click()
  await tap(admin, '查询用户')
  await write(admin, '姓名', '赵海涛')
  await tap(admin, '搜索')
  // The number is shown to the operator but may not be left in the browser, so it is checked on
  // the screen first and in the traces after that.
  const cardNumber = app.sandbox.who('1005').identifyCode!
  await told(admin, cardNumber)
  expect(await traces(admin)).not.toContain(cardNumber)
  await tap(admin, '重置密码')
  await told(admin, '重置成功')
  // The line reads as words parted by spaces, and the second of them is the initial password.
  const initial = (await top(admin).getByText('职工初始密码为').innerText()).split(' ')[1]!

  const page = await app.open('/pages/login/login')
  // a slow network: there is no arrow to tap before the page has come
  await page.route(/passwordEdit.*\.js/, (route) => at(page, '/pages/login/login').then(() => route.continue()))
  await signIn(page, '1005', initial)
  await at(page, '/pages/user/passwordEdit')
  await tap(page, '返回')
  await at(page, '/pages/login/login')
  // Leaving the forced change must remove the token. If it stayed, a reload would open the app
  // with the password that was meant to be replaced.
  expect(await page.evaluate(() => localStorage['Access-Token'])).toBeUndefined()

  await signIn(page, '1005', initial)
  await write(page, '原密码', initial)
  await write(page, '新密码', 'STOVE#205')
  // Differs from the new password in its last digit, so the form must refuse it before the
  // matching one is entered.
  await write(page, '确认密码', 'STOVE#206')
  await submit(page)
  await told(page, '两次密码不一致')
  await write(page, '确认密码', 'STOVE#205')
  await submit(page)
  await at(page, '/pages/login/login')
  await signIn(page, '1005', 'STOVE#205')
  await at(page, '/pages/index/index')
})

test('a certificate is added, seen by who scans the personal code, renewed and deleted', async ({ app }) => {
  const page = await centreOf(app, '1006', /^证件$/, '添加证件')
  await expect(row(page, '作业项目')).toContainText('高压电工作业')
  await choose(page, '证件类别', '特种设备作业')
  // A change of category must also replace the work item, as 高压电工作业 does not belong to the new
  // one.
  await expect(row(page, '作业项目')).toContainText('起重机司机')
  await choose(page, '作业项目', '起重机指挥')
  await submit(page)
  await told(page, '请输入证书编号')
  // The percent sign is there on purpose: it breaks addresses that are decoded without having been
  // encoded. The colleague has to read the number back whole further down.
  await write(page, '证书编号', 'Q1-50%')
  await write(page, '证件编号', 'T4201')
  for (const label of ['有效日期起', '有效日期止', '下次复审日期']) await chooseToday(page, label)
  await pick(page, '添加正面/正页')
  // The front must be stored before the hold is set, or the hold would fall on its upload instead
  // of on that of the back.
  await expect(row(page, '正面/正页').locator('.stored')).toBeVisible()
  // the back is still on its way when the form is sent
  app.sandbox.injectFault('POST /sys/upload/upload', 'held')
  const leaving = page.waitForRequest(/upload\/upload/)
  await pick(page, '添加背面/副页')
  await leaving
  await submit(page)
  // The awaited request has left the browser but may not have reached the sandbox, and a release
  // that comes too early frees nothing. So release and look are repeated, with half a second for
  // each look, until the new certificate is listed.
  await expect(async () => {
    app.sandbox.release()
    await expect(top(page).getByRole('button', { name: /起重机指挥.*待审核/ })).toBeVisible({ timeout: 500 })
  }).toPass()

  await tap(page, '返回')
  await toCentre(page, '个人二维码')
  // The picture of the code is fetched and then given to the colleague's scanner as a photo from
  // the album, which needs no camera.
  const code = await page.request.get((await page.getByAltText('个人二维码').getAttribute('src'))!)
  const colleague = await app.open('/pages/index/index', '1001')
  await tap(colleague, '扫码')
  await colleague
    .getByLabel('相册')
    .setInputFiles({ name: 'code.png', mimeType: 'image/png', buffer: await code.body() })
  await top(colleague).getByRole('tab', { name: '证件' }).click()
  await tap(colleague, /起重机指挥/)
  await told(colleague, 'Q1-50%')
  // Two pictures prove that the back, still on its way at submission, was attached as well.
  await expect(top(colleague).locator('figure img')).toHaveCount(2)
  await tap(colleague, /背面/)
  await expect(colleague).toHaveTitle('图片预览')
  await colleague.goBack()
  await expect(colleague).toHaveTitle('证件信息')
  await tap(colleague, '删除')
  await answer(colleague, '确定')
  // The colleague may look but not delete; the refusal leaves the certificate in place for the
  // renewal below.
  await told(colleague, '只能删除自己的数据')

  await tap(page, '返回')
  for (const entry of [/^证件$/, /起重机指挥/, '更新']) await tap(page, entry)
  await expect(row(page, '证件编号').getByRole('textbox')).toHaveValue('T4201')
  await write(page, '证件编号', 'T4202')
  // This beginning covers both the old number T4201 and the new T4202.
  expect(await traces(page)).not.toContain('T420')
  await submit(page)
  // A renewal does not take over the old review date; the form asks for a new one.
  await told(page, '请选择下次复审/换证日期')
  await chooseToday(page, '下次复审日期')
  await submit(page)
  await at(page, '/pages/user/certificate')
  await tap(page, /起重机指挥/)
  await expect(top(page)).toContainText('T4202')
  await page.reload()
  // The number is not in the browser's stores, so after a reload it has to come from the back end.
  await expect(top(page)).toContainText(/证件编号:\s*T4202/)
  expect(await traces(page)).not.toContain('T420')
  await tap(page, '删除')
  await answer(page, '确定')
  await at(page, '/pages/user/certificate')
  // With the certificate gone, the button to add one is all that the list page contains.
  await expect(top(page).locator('main')).toHaveText('添加证件')
})

test('the administrator works as somebody else and comes back, with the right menus each time', async ({ app }) => {
  const page = await app.open('/pages/index/index', 'admin')
  await expect(tile(page, '系统管理')).toBeVisible()
  await toCentre(page, '切换用户')
  const target = page.getByPlaceholder('请输入要切换的用户账号')
  await target.fill('nobody')
  await answer(page, '确认切换')
  await told(page, '目标用户不存在')
  // The blanks around the account must be cut off before the look-up, or the user would not be
  // found.
  await target.fill(' 1007 ')
  await answer(page, '确认切换')
  await told(page, '已切换到用户: 1007')
  await expect(tile(page, '应急管理')).toBeVisible()
  await expect(tile(page, '系统管理')).toBeHidden()

  await toCentre(page)
  await expect(top(page).getByRole('button', { name: '零违章承诺书' })).toBeVisible()
  await expect(top(page)).toContainText('何志强')
  // In the borrowed account the entry for switching is gone, so the way back leads through signing
  // out and in again.
  await expect(top(page).getByRole('button', { name: '切换用户' })).toBeHidden()
  await tap(page, '设置')
  await tap(page, '退出Korvane')
  await at(page, '/pages/login/login')
  await signIn(page, 'admin')
  await expect(tile(page, '系统管理')).toBeVisible()
})

test("a switch that fails half way leaves no administrator's session behind the login", async ({ app }) => {
  const page = await centreOf(app, 'admin', '切换用户')
  await page.getByPlaceholder('请输入要切换的用户账号').fill('1007')
  // The switch breaks off after the confirmation, at a point where the administrator's token may
  // still be stored.
  app.sandbox.injectFault('GET /customSys/user/sudoLogin', 'lost')
  await answer(page, '确认切换')
  await at(page, '/pages/login/login')
  // Polled, because the address can change before the store has been emptied.
  await expect.poll(() => page.evaluate(() => localStorage['Access-Token'])).toBeUndefined()
})

test('a related party registers by identity card, confirms a face and moves to another number', async ({ app }) => {
  const page = await app.open('/pages/user/register')
  await write(page, '手机号', '13912340001')
  await write(page, '真实姓名', '杨帆')
  await submit(page)
  await told(page, '请上传证件正面/正页')
  await pick(page, '正面/正页')
  // The name is read from the picture of the card and filled in without typing.
  await expect(row(page, '证件姓名').getByRole('textbox')).toHaveValue('杨帆')
  // The first digits of the card number are enough to find it in full or in part.
  expect(await traces(page)).not.toContain('42010619900315')
  await submit(page)
  await at(page, '/pages/login/login')

  const party = await app.open('/pages/user/faceIdentify', '13912340001')
  await pick(party, '点击上传认证照片')
  await told(party, '认证成功')
  await answer(party, '确定')
  await tap(party, '返回')
  await toCentre(party)
  await expect(top(party)).toContainText('人脸认证（已认证）')
  await tap(party, '设置')
  await tap(party, '更改手机号')
  await write(party, '账号', '13912340001')
  await write(party, '新手机号', '13912340002')
  // The code goes to the new number, which shows that it belongs to whoever asks for the change.
  await enterCode(app, party, '13912340002')
  await submit(party)
  await at(party, '/pages/login/login')
  // The password for the new account name is the last word of the message to the old number. Being
  // an initial one, it leads to the forced change and not to the index page.
  await signIn(party, '13912340002', app.sandbox.smsTo('13912340001')!.split(' ').pop())
  await at(party, '/pages/user/passwordEdit')
})

test('a profile that did not load is not written over, and what was saved is public', async ({ app }) => {
  app.sandbox.injectFault('GET /sys/userInfo/getUserInfoById', 'lost')
  const page = await centreOf(app, '1007', '账号信息修改')
  await expect(top(page).getByRole('button', { name: '网络请求失败' })).toBeVisible()
  // The fields are empty because the profile did not arrive. A submission now would store that
  // emptiness, so it is refused until the retry has filled them.
  await submit(page)
  await told(page, '数据尚未加载完成')
  await tap(page, /网络请求失败/)
  await expect(row(page, '施工单位').getByRole('textbox')).toHaveValue('宏达检修工程公司')
  await write(page, '身份证号', '420106198603121234')
  expect(await traces(page)).not.toContain('420106198603121234')
  await submit(page)
  await told(page, '修改成功')

  const gate = await app.visit()
  // The id stands before the hash, as it would in a scanned address, and the page is read without
  // signing in.
  await gate.goto(`${app.origin}/?userId=${app.sandbox.who('1007').id}/#/pages/user/userDetail`)
  await told(gate, '420106198603121234')
  await told(gate, '是(100)')
  await gate.getByRole('tab', { name: '作业证件' }).click()
  await expect(top(gate)).toContainText('熔化焊接与热切割作业(有效)')
})

test('who changes the account name twice in a row is no colleague of his own', async ({ app }) => {
  const page = await centreOf(app, '1007', '账号信息修改')
  const sent = watchSent(page, '/userNameEdit')
  for (const name of ['heqiang', 'hezhiqiang']) {
    await write(page, '新的账号', name)
    await submit(page)
    // The request is checked before the message, because in the second round the first message may
    // still be on the screen.
    await expect.poll(() => sent.at(-1)?.username).toBe(name)
    await told(page, '密码已重置为初始密码')
  }
})

test('after a switch of department, requests speak for its tenant', async ({ app }) => {
  const page = await centreOf(app, '1011', '切换部门')
  await choose(page, '当前部门', '燃料公司')
  await tap(page, '切换至所选部门')
  await told(page, '切换成功!')
  await tap(page, '返回')
  const asked = page.waitForRequest(/createUserQrCode/)
  await tap(page, /个人二维码/)
  // Node gives header names in lower case, and the value has to be that of the department chosen
  // above, not of the one signed in with.
  expect((await asked).headers().tenant_id).toBe('12')
})

test('a personal file outlasts a refusal, is changed, and the next one starts empty', async ({ app }) => {
  const page = await centreOf(app, '1002', '个人文件', '点击上传文件')
  const about = page.getByPlaceholder('请输入文件描述')
  await about.fill('入职体检')
  await page.getByRole('group', { name: '文件类型' }).getByRole('button').click()
  await page.getByRole('option', { name: '体检报告' }).click()
  await pick(page, '点击上传文件')
  // The first attempt is refused by the back end. The dialog must stay open with its entries, as
  // the second confirmation comes without anything being filled in again.
  app.sandbox.injectFault('POST /bd/userAdditionalFiles/saveMyFile', 'failed')
  await answer(page, '确认')
  await told(page, '服务器繁忙')
  await answer(page, '确认')

  await tap(page, /入职体检/)
  await about.fill('复查')
  await pick(page, '点击上传文件')
  // An array of one pattern demands exactly one item, so the file picked now replaces the former
  // and does not join it.
  await expect(page.getByRole('dialog').getByRole('listitem')).toHaveText([/code\.png.*点击文件可查看或下载/])
  await answer(page, '确认')
  await expect(top(page).locator('.file')).toHaveText([/体检报告.*复查/])
  await tap(page, /点击上传文件/)
  // The dialog was last used to edit a file, and nothing of that may show when a new one is begun.
  await expect(about).toHaveValue('')
})

test('a leave that has begun needs an approver, a delegated one its delegates, and a refused one stays', async ({
  app,
}) => {
  const page = await app.visit('1002')
  // Goes back 86,400,000 milliseconds, which is one day. The leave chosen now has not begun yet,
  // so no approver is asked for; once the clock is set to the present, the same dates have begun.
  await page.clock.setFixedTime(Date.now() - 86_400_000)
  await page.goto(`${app.origin}/#/pages/user/applyVacation`)
  await row(page, '请假日期').getByRole('button').click()
  await answer(page, '下一步')
  await answer(page, '确定')
  await expect(row(page, '审批人')).toBeHidden()
  // the night has passed
  await page.clock.setFixedTime(Date.now())
  // The reload must keep the dates chosen yesterday, since they are not entered again.
  await page.reload()
  await write(page, '请假缘由', '发烧就医')
  await choose(page, '是否委托', '是')
  await told(page, '您当前有2个岗位')
  await answer(page, '确定')

  await tap(page, '申请')
  await told(page, '请选择审核人')
  await choosePeople(page, '审批人', '郑伟')
  await tap(page, '申请')
  await told(page, '请选择委托人')
  await choosePeople(page, '委托人', '赵海涛')
  // A second delegate joins the first instead of replacing him, as the address checked below
  // shows.
  await choosePeople(page, '委托人', '郑伟')
  const json = { success: false, code: 500, message: '该时段已有请假记录' }
  // Answers a single application with a refusal. The next one passes to the back end, and the form
  // has to keep its entries for it.
  await page.route(/applyVacation\?startDate/, (route) => route.fulfill({ json }), { times: 1 })
  await tap(page, '申请')
  await told(page, json.message)
  await answer(page, '确定')
  await expect(row(page, '请假缘由').getByRole('textbox')).toHaveValue('发烧就医')
  const sent = page.waitForRequest(/applyVacation\?/)
  await tap(page, '申请')
  // The delegates 1005 and 1008 go out in one parameter, joined by a comma that is encoded as %2C,
  // while the approver has a parameter of his own.
  expect((await sent).url()).toContain('post=1005%2C1008&acceptPerson=1008')
  await told(page, '请假申请已提交')
  await answer(page, '确定')
  await at(page, '/pages/index/index')
})

test('somebody without a number confirms one, and then the identity card', async ({ app }) => {
  const page = await app.open('/pages/index/index?pageCur=people', '1008')
  await expect(top(page)).toContainText('手机认证(未认证)')
  await tap(page, /手机认证/)
  await write(page, '手机号', '13912340008')
  await enterCode(app, page, '13912340008')
  await submit(page)
  await told(page, '认证成功')
  // After the reload the number has to come from the record and not from what the form still knew.
  await page.reload()
  await expect(top(page)).toContainText(/已认证手机号：\s*13912340008/)

  await tap(page, '返回')
  await tap(page, /身份证认证/)
  // The first reading of the card is lost on the way. Picking a picture again under the same
  // button has to start another attempt, though the name of the file has not changed.
  app.sandbox.injectFault('POST /customSys/user/ocr', 'lost')
  await pick(page, '上传正面/正页')
  await told(page, '失败,请检查网络')
  await pick(page, '上传正面/正页')
  await expect(row(page, '证件姓名').getByRole('textbox')).toHaveValue('郑伟')
  await submit(page)
  await told(page, '提交成功')
  // Once the card is submitted, its picture must no longer be shown on the page.
  await expect(top(page).locator('img')).toBeHidden()
})
