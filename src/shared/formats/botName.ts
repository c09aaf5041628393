/** A bot's name, or its number if it has none. */
export const botName = ({ id, name }: { id: number; name?: string | null }) => name || `Bot #${id}`
