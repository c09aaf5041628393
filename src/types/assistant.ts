/** A message of the user's conversation with the assistant. */
export interface AiServiceMessage {
  id: number | string
  role: 'user' | 'assistant'
  /** Markdown. */
  content: string
  timestamp: number | string
  toolCallsMade?: unknown
  model?: unknown
  error?: boolean
  /** Whether an answer is complete. */
  processed?: boolean
}

/** What the administrators' assistant says. */
export interface AiAnswer {
  reply?: string
  error?: unknown
  mcp_connected?: unknown
  tool_calls_made?: unknown
  model?: unknown
}
