import DOMPurify from 'dompurify'
import { getFileAccessHttpUrl } from '@/service/files'

/** What a style may say: how text looks. Not where it stands, how much room it takes, or what lies behind it. */
const looks = [
  'color',
  'background-color',
  'font-weight',
  'font-style',
  'text-align',
  'text-decoration',
  'text-indent',
  'list-style-type',
]

/** What shapes lists and tables. Widths are left to the phone. */
const shapes = ['align', 'bgcolor', 'border', 'color', 'colspan', 'reversed', 'rowspan', 'start', 'valign']

const purifier = DOMPurify(window)

// a picture without a host lies on the file store, and one that cannot be shown says that it is missing
purifier.addHook('beforeSanitizeAttributes', (element) => {
  if (element.tagName !== 'IMG') return
  const path = element.getAttribute('src')
  if (path && !/^([a-z][\w+.-]*:|\/\/)/i.test(path))
    element.setAttribute('src', getFileAccessHttpUrl(path.replace(/^\/?/, '/')))
  if (!element.getAttribute('alt')) element.setAttribute('alt', '图片')
})

purifier.addHook('afterSanitizeAttributes', (element) => {
  if (!element.hasAttribute('style')) return
  const { style } = element as HTMLElement
  const kept = looks.map((name) => [name, style.getPropertyValue(name)] as const)
  element.removeAttribute('style')
  for (const [name, value] of kept) if (value) style.setProperty(name, value)
})

/** Formatting, pictures and links of the web; nothing that runs, sends or leaves its place. */
export const cleanHtml = (html: string) =>
  purifier.sanitize(html, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['form', 'input', 'button', 'style', 'iframe', 'dialog'],
    FORBID_ATTR: ['id', 'name', 'class', 'popover', 'autoplay'],
    ALLOW_DATA_ATTR: false, // by these a list tells which row is pressed
    ALLOWED_URI_REGEXP: /^https?:\/\//i,
    // the test for addresses would be put to these too
    ADD_URI_SAFE_ATTR: shapes,
  })
