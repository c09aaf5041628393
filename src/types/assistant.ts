/** A message between a user and the assistant. */
export interface AiServiceMessage {
  id: number | string
  role: 'user' | 'assistant'
  /** Markdown. */
  content: string
  timestamp: number | string
  toolCallsMade?: unknown
  model?: unknown
  error?: boolean
  /** Whether the assistant has finished its answer. */
  processed?: boolean
}

/** An answer of the administrators' assistant. */
export interface AiAnswer {
  reply?: string
  error?: unknown
  mcp_connected?: unknown
  tool_calls_made?: unknown
  model?: unknown
}
