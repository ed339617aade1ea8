// What “Select All” in the menu of a field runs in its page: its key, for the page marks no words that are out of sight. A field that has no
// answer gets that of the browser.
export const selectAllInPage = `document.activeElement.dispatchEvent(new KeyboardEvent('keydown', {
  key: 'a', code: 'KeyA', keyCode: 65, ctrlKey: true, bubbles: true, cancelable: true
})) && document.execCommand('selectAll')`
