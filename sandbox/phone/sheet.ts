/** `element('p', 'color: red', '…')` */
export function element<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  style: string,
  ...content: (Node | string)[]
) {
  const node = document.createElement(tag)
  node.style.cssText = style
  node.append(...content)
  return node
}

/** Covers the app's column and everything in it, as the host's own views do. */
const OVER_APP = 'position: fixed; z-index: 9000; inset: 0; max-width: 480px; margin: auto;'

interface Sheet<Choice> {
  title: string
  text?: string
  content?: Node
  /** Button text → what tapping it answers. */
  choices: Record<string, Choice>
}

/** A screen of the host or of another app. It is dark and says "模拟手机", so that nobody takes it for the app's own. */
export function presentSheet<Choice>({ title, text = '', content, choices }: Sheet<Choice>) {
  return new Promise<Choice>(resolve => {
    const buttons = Object.entries(choices).map(([label, choice]) => {
      const button = element(
        'button',
        'padding: 12px; border-radius: 10px; background: #3a3f4d; text-align: center',
        label,
      )
      button.onclick = () => {
        backdrop.remove()
        resolve(choice)
      }
      return button
    })
    const sheet = element(
      'div',
      'display: grid; gap: 10px; padding: 20px; border-radius: 18px 18px 0 0; background: #20232c; color: #fff; font: 15px/1.5 sans-serif; overflow-wrap: anywhere',
      element('small', 'color: #aab0c0', '模拟手机'),
      element('b', 'font-size: 18px', title),
      element('p', 'white-space: pre-line', text),
      ...(content ? [content] : []),
      ...buttons,
    )
    Object.assign(sheet, { role: 'dialog', ariaLabel: title })
    const backdrop = element('div', `${OVER_APP} display: grid; align-content: end; background: #0008`, sheet)
    document.body.append(backdrop)
  })
}
