// Runs in web views that are too old for the app: plain ES5, and nothing from the program. The mail's body is a copy of the one in
// core/settings/bug-mail.ts.
var QM_MIN_WEBVIEW = Number('{{minWebView}}')
var QM_TO = '{{contact}}'

/**
 * "?case=failed&chrome=99" becomes { case: 'failed', chrome: '99' }. A name without "=" gets an
 * empty text, a repeated name keeps its last value, and nothing is decoded.
 */
function qmQuery(search) {
  var query = {}
  var parts = (search || '').replace(/^\?/, '').split('&')
  for (var at = 0; at < parts.length; at++) {
    var pair = parts[at].split('=')
    if (pair[0]) query[pair[0]] = pair[1] || ''
  }
  return query
}

/**
 * Each of version, system and kind is taken from the address if it has the expected form there,
 * and otherwise worked out from the user agent. Missing facts end as '' or 0, so callers can test
 * them as they are.
 */
function qmWebViewFacts(userAgent, search, shortSide, language) {
  var query = qmQuery(search)
  function found(pattern, text) {
    // Gives the first group, or '' where nothing matches, which lets the lines below chain their
    // sources with ||.
    return (pattern.exec(text || '') || [])[1] || ''
  }
  // The address may give a bare major version only; the user agent gives the full one, such as
  // 119.0.6045.163, of which parseInt leaves 119.
  var chrome = found(/^(\d{1,4})$/, query.chrome) || found(/Chrome\/(\d+(?:\.\d+)*)/, userAgent)
  var major = parseInt(chrome, 10) || 0
  var android = Number(found(/^(\d{1,2})$/, query.android) || found(/Android (\d+)/, userAgent))
  // From "Android 9; AB-100 Build/X1; wv" the group takes " AB-100 Build/X1", and cutting from
  // "Build/" on leaves "AB-100".
  var model = found(/Android [^;)]*;([^;)]*)/, userAgent).replace(/\s*\bBuild\/.*$/, '').trim()
  // A version that is new enough cannot be the reason for this page, so loading must have failed.
  // An unreadable version is 0 and counts as old.
  var kind = found(/^(old|failed)$/, query['case']) || (major >= QM_MIN_WEBVIEW ? 'failed' : 'old')
  return {
    kind: kind,
    chrome: chrome,
    major: major,
    android: android,
    model: model !== 'K' && model !== 'wv' && /^[\w .+-]{1,40}$/.test(model) ? model : '',
    // On Android 7 to 9 Chrome is the web view.
    primary: kind === 'old' && android >= 1 && android <= 9 ? 'chrome' : 'webview',
    device: shortSide >= 600 ? 'Android tablet' : shortSide > 0 ? 'Android phone' : 'Android',
    lang: /^ko/i.test(language || '') ? 'ko' : 'en'
  }
}

function qmMailBody(lang, version, facts) {
  var ko = lang === 'ko'
  var info = ['Quillmoor ' + (version || '?')]
  for (var at = 0; at < facts.length; at++) {
    // Line breaks and tabs become spaces and 40 characters are the limit, so no fact can break the
    // one-line summary. An empty fact is left out with its separator.
    var fact = facts[at].replace(/[\r\n\t]+/g, ' ').trim().slice(0, 40)
    if (fact) info.push(fact)
  }
  info.push(ko ? '한국어' : 'English')
  return [
    ko ? '어떤 일이 있었나요? (화면을 찍어 붙여 주시면 빨리 찾을 수 있어요)' : 'What happened? (A screenshot helps us find it faster)',
    '',
    ko ? '(여기에 적어 주세요)' : '(Please write here)',
    '',
    '────',
    info.join(' · ')
  ].join('\n')
}

function qmMailUrl(facts) {
  function encode(text) {
    // encodeURIComponent leaves these five signs as they are. They are written by their codes
    // here, "(" as %28, so that a bracket cannot end the link early in a mail program.
    return encodeURIComponent(text).replace(/[!'()*]/g, function (sign) {
      return '%' + sign.charCodeAt(0).toString(16).toUpperCase()
    })
  }
  var subject = '[Quillmoor Android] ' + (facts.lang === 'ko' ? '앱이 열리지 않아요' : 'The app does not open')
  // No app version is passed, so the body shows "?" in its place.
  var body = qmMailBody(facts.lang, '', [
    facts.device + (facts.model ? ' (' + facts.model + ')' : ''),
    facts.android ? 'Android ' + facts.android : '',
    facts.chrome ? 'WebView ' + facts.chrome : ''
  ])
  return 'mailto:' + QM_TO + '?subject=' + encode(subject) + '&body=' + encode(body)
}

/**
 * Fills in one of the page's two sections. The failed case swaps the sections, sets the mail link
 * and returns; the rest of the function concerns the old case, whose section is the one left
 * showing.
 */
function qmShow(page, facts) {
  function part(id) {
    return page.getElementById(id)
  }
  function fill(id, text) {
    part(id).textContent = text
    part(id).hidden = false
  }
  var seen = 'WebView ' + (facts.major || '?') + (facts.android ? ' · Android ' + facts.android : '')
  if (facts.kind === 'failed') {
    part('mail').href = qmMailUrl(facts)
    fill('failed-facts', '이 기기: ' + seen + (facts.model ? ' · ' + facts.model : ''))
    part('old').hidden = true
    part('failed').hidden = false
    return
  }
  // Without a readable version the line about this device stays unfilled.
  if (facts.major) {
    fill('old-facts', '이 기기: ' + seen + ' — 필요한 WebView: ' + QM_MIN_WEBVIEW + ' 이상')
    fill('old-en-facts', ' (This device: ' + seen + '; Quillmoor needs WebView ' + QM_MIN_WEBVIEW + ' or newer.)')
  }
  if (facts.primary === 'chrome') {
    part('btn-chrome').className = 'btn'
    part('btn-webview').className = 'btn secondary'
    // insertBefore moves the existing button, so the Chrome button comes first in reading order
    // too and not just in looks.
    part('old-buttons').insertBefore(part('btn-chrome'), part('btn-webview'))
    part('old-chrome-first').hidden = false
    part('old-webview-first').hidden = true
  }
}

// Without a document, or in one that lacks the page's element, the script only defines its
// functions.
if (typeof document !== 'undefined' && document.getElementById('old'))
  try {
    // The shorter side is the same in both orientations; a size that cannot be read becomes 0,
    // which names the device plainly "Android".
    var qmShortSide = Math.min(screen.width, screen.height) || 0
    qmShow(document, qmWebViewFacts(navigator.userAgent, location.search, qmShortSide, navigator.language))
  } catch (error) {
    // The page says enough as it stands.
    console.warn(error)
  }
