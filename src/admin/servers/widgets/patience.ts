/** What is done to a server takes longer than other requests. */
export const SERVER_PATIENCE = { timeout: 120_000 }
