/** A broker account that a user has connected. */
export interface DematAccount {
  id: number
  name: string
  demate_provider_name?: string | null
}
