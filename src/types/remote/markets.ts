import type {
  ChartTrade,
  DerivativeDetails,
  MarketContractRow,
  MarketMovers,
  MarketOverview,
  MarketSuggestions,
} from '../derivative'
import type { MarketKey } from '../market'
import type { Data, Paged } from './answers'

interface OfMarket {
  data: { marketKey: MarketKey }
}

interface ContractQuery {
  marketKey: MarketKey
  page: number
  per_page: number
  search: string | null
  optionType: 'ce' | 'pe' | null
  expiry: string | null
  sortBy: string | null
  sortOrder: 'asc' | 'desc' | null
  hasTrade?: boolean
}

/** Requests about markets and their option contracts, with the trades of the signed-in user. */
export interface MarketMethods {
  getAllMarkets: (body: { data: object }) => Data<MarketOverview[]>
  getMarketMovers: (body: { data: { marketKey: MarketKey; limit: number } }) => Data<MarketMovers>
  getMarketSuggestions: (body: OfMarket) => Data<MarketSuggestions>
  getMarketTradesForChart: (body: OfMarket) => Data<ChartTrade[]>
  getMarketDerivativesList: (body: { data: ContractQuery }) => Paged<MarketContractRow> & {
    extra?: { expiryOptions?: string[] }
  }
  getDerivative: (body: { id: string }) => Data<DerivativeDetails>
}
