export const botName = ({ id, name }: { id: number; name?: string | null }) => name || `Bot #${id}`
