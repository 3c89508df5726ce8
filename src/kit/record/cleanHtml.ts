import DOMPurify from 'dompurify'

/** What a style may say: how text looks. Not where it stands, how much room it takes, or what lies behind it. */
const looks = ['color', 'background-color', 'font-weight', 'font-style', 'text-align', 'text-decoration', 'text-indent']

const purifier = DOMPurify(window)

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
    FORBID_ATTR: ['id', 'name', 'class', 'popover'],
    ALLOWED_URI_REGEXP: /^https?:\/\//i,
  })
