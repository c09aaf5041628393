/** Read by the command-line tool that packages the built client as a phone app. */
export default {
  appId: 'example.orvixbot.app',
  appName: 'Orvix Bot',
  webDir: 'dist',
}
