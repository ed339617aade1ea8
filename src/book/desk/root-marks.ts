// What the desk tells the style sheets and the phone's host: attributes and variables of the document's root.
import type { DeskBook } from '../../core/desk/layout.ts'
import { LIT_CSS_VARIABLES, litVariablesOf } from '../../core/desk/light/shadow-css.ts'
import { sceneMetaOf } from '../../core/desk/scene-pictures.ts'
import { themeStatusBar } from '../../core/desk/theme-css.ts'
import type { ViewShape } from '../../core/shelf/touch-layout.ts'
import type { DeskLight } from './light-now.ts'

/** Null takes them away. Writing a value again would have all styles worked out anew. */
export function applyDeskAttributes(light: DeskLight | null, shape?: ViewShape): void {
  const root = document.documentElement
  const marks = {
    'data-desk': light?.id,
    'data-desk-time': light?.time,
    'data-desk-picture': light && sceneMetaOf(light.id) && '',
    'data-desk-icons': light && shape && themeStatusBar(light.theme, light.time, shape),
  }
  for (const [name, value] of Object.entries(marks)) {
    if (typeof value !== 'string') root.removeAttribute(name)
    else if (root.getAttribute(name) !== value) root.setAttribute(name, value)
  }
}

/** Without them the style sheets fall back on their fixed shadows. */
export function litCssVariables(lit: (DeskLight & DeskBook) | null): void {
  const values = lit ? litVariablesOf(lit.id, lit.w, lit) : {}
  for (const name of LIT_CSS_VARIABLES) document.documentElement.style.setProperty(name, values[name] ?? '')
}
