/** Read by the command-line tool that packages the built client as a phone app. */
export default {
  appId: 'example.orvixbot.app',
  appName: 'Orvix Bot',
  webDir: 'dist',
  server: {
    /**
     * Outside pages that open in place of the app, by host. A checkout belongs here only if it leads back to the app by
     * itself. The others open in the phone's browser, and the app loads the plans again once it is seen.
     */
    allowNavigation: [],
  },
}
