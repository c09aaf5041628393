/** Configuration of the Capacitor command line, which packages the built client as a phone app. */
export default {
  appId: 'example.orvixbot.app',
  appName: 'Orvix Bot',
  webDir: 'dist',
  server: {
    /**
     * The hosts whose pages open inside the app, in its place. A checkout's host belongs here only if its page leads
     * back to the app by itself. Other pages open in the phone's browser, and the app loads the plans again when the
     * person returns.
     */
    allowNavigation: [],
  },
}
