/*
 * Types the calls that manage trader managers: their records, the rented machines they run on, the
 * allocations to them, and their log and environment file. The record, log and environment calls
 * name the manager `id`, while the cloud and allocation calls name it `trader_manager_id`.
 */
import type { ActionAnswer } from '../api'
import type { CloudProvider } from '../cloudServer'
import type { DematAccountChoice } from '../orderManager'
import type {
  AllocatableType,
  AllocationEntry,
  TraderManager,
  TraderManagerAllocation,
  TraderManagerSettings,
} from '../traderManager'
import type { Data } from './answers'
import type { RentedServer } from './orderManager'

type ServerAction = (body: { trader_manager_id: number }) => ActionAnswer
/**
 * The body and its `query` are both optional, so a search can also be called without a text.
 */
type Search = (body?: { query?: string }) => Data<{ id: number; label: string }[]>

export interface AuthTokenCheck {
  success?: boolean
  message?: string
  synced?: boolean
  /** The token that the service expects, and the one in the machine's environment file. */
  expected_token?: string | null
  /**
   * Both tokens may be absent and would then compare as equal, so `synced` is the field that tells
   * the result.
   */
  env_token?: string | null
}

export interface TraderManagerMethods {
  list: () => Data<TraderManager[]>
  /**
   * The literal admits only manual deployments here; a rented server goes through `cloudDeploy`.
   */
  store: (body: TraderManagerSettings & { deployment_type: 'manual' }) => ActionAnswer
  update: (body: { id: number } & TraderManagerSettings) => ActionAnswer
  destroy: (body: { id: number }) => ActionAnswer
  demateAccountList: () => Data<DematAccountChoice[]>

  cloudProviders: () => { providers?: CloudProvider[] }
  cloudDeploy: (body: RentedServer & { priority: number; allocations?: AllocationEntry[] }) => ActionAnswer
  cloudStatus: (body: { trader_manager_id: number }) => { is_online?: boolean }
  cloudDestroy: ServerAction
  /** Installs the newest build on the machine. */
  cloudUpdate: ServerAction
  cloudRestart: ServerAction
  cloudStop: ServerAction
  cloudStart: ServerAction

  allocations: (body: { trader_manager_id: number }) => {
    trader_manager?: TraderManager
    allocations?: TraderManagerAllocation[]
  }
  userSearch: Search
  planSearch: Search
  allocateEntities: (body: { trader_manager_id: number; allocations: AllocationEntry[] }) => ActionAnswer
  /** `id` is the number of the assigned bot, user, plan or account. */
  deallocateEntity: (body: {
    trader_manager_id: number
    /**
     * `string & {}` accepts other texts but keeps the known names as suggestions, which a plain
     * `string` would absorb.
     */
    type: AllocatableType | (string & {})
    id: number
  }) => ActionAnswer

  getLog: (body: { id: number; lines: number }) => ActionAnswer & { log?: string | null }
  viewEnv: (body: { id: number }) => ActionAnswer & { content?: string | null }
  /**
   * `content` is required here, though `viewEnv` may answer with null or without it.
   */
  updateEnv: (body: { id: number; content: string }) => ActionAnswer
  checkAuthTokenSync: (body: { id: number }) => AuthTokenCheck
  syncAuthToken: (body: { id: number }) => ActionAnswer
}
