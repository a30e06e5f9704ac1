// The first script of every page: defines the PC's host object when the page is opened as the PC's window (?host=pc).
if (new URLSearchParams(location.search).get('host') === 'pc') {
  window.qelt = {};
  window.IS_ELECTRON_APP = true;
  window.ELECTRON_API_URL = location.origin;
}
