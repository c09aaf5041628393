/** A bot without a name is told by its number. */
export const botName = ({ id, name }: { id: number; name?: string | null }) => name || `Bot #${id}`
