/** Tells whether something lies over the page: a dialog, a list to choose from, or a phone's menu. */
export const isAnythingOpen = () =>
  document.querySelector('.q-dialog, .q-menu, .q-drawer__backdrop:not(.hidden)') !== null
