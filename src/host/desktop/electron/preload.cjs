// Runs in each window's sandbox before its page: fetches the script that connects the page to the host, and runs it there.
const { ipcRenderer, webFrame } = require('electron')

const script = ipcRenderer.sendSync('quillmoor:start')
if (script) void webFrame.executeJavaScript(script)
