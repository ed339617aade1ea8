// The pictures that the widgets of a phone's home screen get, on a dark ground; and the page for a web view that is too old.
import { type SyntheticEvent, useEffect, useState } from 'react'
import config from '../../../capacitor.config.json' with { type: 'json' }
import { sampleDay } from '../../paper/sample-planner.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { say } from '../../core/samples/sample-text.ts'
import { readWidgetConfigs } from '../../core/widgets/configs.ts'
import { normalizePad } from '../../core/pads/records.ts'
import { PAD_SIZES } from '../../core/pads/geometry.ts'
import { buildDemoPlanner } from '../../core/samples/demos/build.ts'
import { updatePage } from '../../devices/android/update-page/page.ts'
import scriptAddress from '../../devices/android/update-page/script.es5.js?url'
import { bakeWidgetPad, bakeWidgetPage } from '../../devices/widgets/bake.tsx'
import { pagesOfWidgets } from '../../devices/widgets/pass.ts'
import { plannerStore } from '../../store/planner-store.ts'
import icon from '../start/icon.svg?raw'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'

/**
 * Two sorts of scenes are made here. The widget scenes load a demo planner, bake its pages or pads
 * to PNG pictures and show them in a row. The update scenes put the finished page in a frame,
 * fetch its script into the outer window and let that fill the frame's document, with the strings
 * below as the query it reads. Each sort reports itself ready only when its pictures or its page
 * are there.
 */
const updateCases = {
  old: 'chrome=119&android=13',
  old_android9: 'chrome=74&android=9',
  failed: 'chrome=131&android=14',
}

export const scenes = [
  ...drawnBy(
    WidgetScene,
    inBothLanguages([
      { name: 'widget_daily', width: 1280, height: 960, variant: 'base' },
      { name: 'widget_diary', width: 1280, height: 960, variant: 'diary' },
      { name: 'widget_weekly', width: 1260, height: 854, variant: 'weekly' },
      { name: 'widget_monthly', width: 1260, height: 854, variant: 'monthly' },
      { name: 'widget_pads', width: 1840, height: 800, variant: 'pads' },
    ]),
  ),
  ...drawnBy(
    UpdateScene,
    Object.entries(updateCases).flatMap(([name, variant]) =>
      ['', '_dark'].map((look) => ({ name: `update_page_${name}${look}`, width: 390, height: 1060, variant })),
    ),
  ),
]

const padLooks = ['base/butter', 'base/blossom', 'base/grid', 'base/cat']

/**
 * Chooses what to bake. The planner is put into the store before any baking starts, and
 * Promise.all keeps the pictures in the order of their jobs. If one fails, the whole list fails
 * and the scene does not become ready.
 */
async function picturesOf(choice: string | undefined): Promise<{ png: string }[]> {
  // A time without a zone is read as local, so noon stays on the sample day everywhere. The bare
  // date would mean midnight in UTC, which is still the day before to the west of it.
  const { book, data } = buildDemoPlanner(choice === 'diary' ? 'deco' : 'study', new Date(`${sampleDay}T12:00`))
  plannerStore.useMemoryBook(book, data)
  if (choice === 'pads') {
    const text = say(['우유 사기\n도서관 책 반납', 'Buy milk\nReturn the books'])
    // Looks are matched to sizes by their place in the list, so changing the order of either one
    // changes which size wears which look.
    const pads = PAD_SIZES.map((sz, at) => ({ id: sz, ...normalizePad({ sz, text, look: padLooks[at] }) }))
    return Promise.all(pads.map((pad) => bakeWidgetPad(pad, data)))
  }
  // A daily page with its pads and without.
  const configs = readWidgetConfigs(
    (choice === 'base' || choice === 'diary' ? [true, false] : [true]).map((pads) => ({ choice, pads })),
  )
  const jobs = pagesOfWidgets(configs, book, sampleDay)
  // The jobs may reach beyond what the scene needs; those for other days and those with a page
  // slot are left out.
  return Promise.all(jobs.filter((job) => job.calendarDay === sampleDay && !job.pos.slot).map(bakeWidgetPage))
}

function WidgetScene({ scene: { variant } }: { scene: SnapScene }) {
  const [pictures, show] = useState<{ png: string }[]>([])
  // The baking starts in a task of its own, after the effect has returned. The outer void keeps
  // the timer's number from being returned, as React takes an effect's return value for its
  // cleanup.
  useEffect(() => void setTimeout(() => void picturesOf(variant).then(show)), [variant])
  useSnapReady(pictures.length > 0)
  const row = { display: 'flex', alignItems: 'center', justifyContent: 'space-evenly' }
  return (
    <div style={{ ...row, height: '100%', background: '#39465a' }}>
      {pictures.map(({ png }, at) => (
        <img key={at} alt="" src={`data:image/png;base64,${png}`} />
      ))}
    </div>
  )
}

function UpdateScene({ scene: { name, variant } }: { scene: SnapScene }) {
  const [shown, setShown] = useState(false)
  useSnapReady(shown)
  // A window of the program runs no script that stands in a page: the same one is fetched, and told which web view it is in.
  function show({ currentTarget: { contentDocument } }: SyntheticEvent<HTMLIFrameElement>): void {
    // The address is set now, but loading starts only when the element is appended below, so the
    // handler is in place by then.
    const script = Object.assign(document.createElement('script'), { src: scriptAddress })
    script.onload = () => {
      // The script leaves its functions on the outer window, hence the cast. The lowest version is
      // set there before either function is called.
      const own = Object.assign(window, { QM_MIN_WEBVIEW: config.android.minWebViewVersion }) as unknown as UpdateScript
      // The facts are worked out from the scene's query string and not from the browser that is
      // really running; 390 is also the width of the scene.
      own.qmShow(contentDocument!, own.qmWebViewFacts('(Linux; Android 1; AB-100)', variant!, 390, 'ko'))
      setShown(true)
    }
    document.head.append(script)
  }
  // The page's own script is cut out, since the fetched one does its work. The match is greedy and
  // runs to the last closing script tag. The colour query then becomes one that always or never
  // matches, so the look follows the scene's name and not the system's setting.
  const page = updatePage(icon)
    .replace(/<script>.*<\/script>/s, '')
    .replace('(prefers-color-scheme: dark)', name.endsWith('_dark') ? 'all' : 'not all')
  return (
    <iframe
      title={name}
      srcDoc={page}
      onLoad={show}
      style={{ width: '100%', height: '100%', border: 0, display: 'block' }}
    />
  )
}

/**
 * The two functions that the fetched script puts on the window. What the first returns is handed
 * to the second unread, so its shape stays unknown here.
 */
interface UpdateScript {
  qmWebViewFacts(userAgent: string, search: string, shortSide: number, language: string): unknown
  qmShow(page: Document, facts: unknown): void
}
