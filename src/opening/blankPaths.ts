/**
 * The paths of the router's `blankScreens` and of "Access Denied", which have no frame around them. Some of them end a
 * session or begin another one. The opening knows no router: a new screen without a frame is added here, too.
 */
export const BLANK_PATHS =
  /^\/(login|logout|signup|forgot-password|reset-password|account-created|google|access-denied|trades\/views)/i
