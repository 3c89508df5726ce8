/** A field of a designed form: its name, its label, and what it takes beside a line of text. */
export type DesignerField = [name: string, label: string, takes?: 'long' | string[]]

interface Designer {
  mode: 'add' | 'edit' | 'detail'
  name: string
  fields: DesignerField[]
  onlineForm?: string
  values: Record<string, string>
}

const escape = (text = '') => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

function entry([name, , takes]: DesignerField, value: string): string {
  if (takes === 'long') return `<textarea name="${name}" rows="4">${escape(value)}</textarea>`
  if (!takes) return `<input name="${name}" value="${escape(value)}">`
  const options = takes.map((one) => `<option${one === value ? ' selected' : ''}>${escape(one)}</option>`)
  return `<select name="${name}">${options.join('')}</select>`
}

/** The form designer's page for one form. Whoever holds it in a frame gets what was entered as a window message. */
export function designerPage({ mode, name, fields, onlineForm, values }: Designer): string {
  const rows = fields.map((field) => {
    const value = values[field[0]] ?? ''
    const content = mode === 'detail' ? `<p>${escape(value)}</p>` : entry(field, value)
    return `<label>${escape(field[1])}${content}</label>`
  })
  if (onlineForm) {
    // by this the copy in the online form is found again
    const id = values.onlineDataId ?? String(Date.now())
    rows.push(`<input type="hidden" name="onlineDataId" value="${escape(id)}">`)
  }
  return `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${escape(name)}</title>
<style>
  body { margin: 0; padding: 16px; color: #17202c; font: 16px/24px sans-serif }
  label { display: block; margin-bottom: 16px; color: #5a6676 }
  input, select, textarea, p {
    box-sizing: border-box; width: 100%; min-height: 48px; margin: 6px 0 0; padding: 11px 12px;
    border: 1px solid #c9d0da; border-radius: 8px; background: #fff; color: #17202c; font: inherit
  }
  p { border-color: #e4e8ee }
  button { width: 100%; height: 52px; border: 0; border-radius: 12px; background: #0a6cf0; color: #fff; font: 600 17px sans-serif }
</style>
<form>${rows.join('')}${mode === 'detail' ? '' : '<button>保存</button>'}</form>
<script>
  const messageId = new URLSearchParams(location.search).get('messageId')
  const tell = (type, data) => parent.postMessage({ messageId, type, data }, '*')
  tell('height-change', document.body.scrollHeight)
  document.querySelector('form').addEventListener('submit', (event) => {
    event.preventDefault()
    const json = Object.fromEntries(new FormData(event.target))
    const { onlineDataId } = json
    tell('save', { json, formConfig: {}, onlineForm: ${JSON.stringify(onlineForm)}, onlineDataId })
  })
</script>`
}
