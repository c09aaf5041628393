/** The time limit of requests that start, change or end a server: they take longer than others. */
export const SERVER_PATIENCE = { timeout: 120_000 }
