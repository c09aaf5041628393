/**
 * The paths of the router's `blankScreens` and of "Access Denied", which have no frame around them. Some of them end a
 * session or begin another one. The opening can't use the router, so a new screen without a frame has to be added here,
 * too.
 */
export const BLANK_PATHS =
  /^\/(login|logout|signup|forgot-password|reset-password|account-created|google|access-denied|trades\/views)/i
