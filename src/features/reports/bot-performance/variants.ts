import type { ChartProps } from '@/ui/chart/chart'
import { REPORT_TONES } from '../widgets/reportTones'
import type { ReportCard } from '../widgets/reportCard'
import { cardsOf, staffCardsOf } from './botCards'
import type { BotPerformance } from './botPerformance'

/** Where the report reads differently for users and for staff. */
export interface Variant {
  icon: string
  title: string
  cardsOf: (performance: BotPerformance) => ReportCard[]
  /** The titles of the charts, in the order of `chartsOf`. */
  charts: readonly string[]
  heights: readonly [number, number]
  emptyText: string
  line: ChartProps['lines']
  tones?: ChartProps['tones']
  sizeNote: string
  exportLabel: string
  file: string
  columns: Record<'bot' | 'win_rate' | 'trades', string>
  view: string
  botPath: string
}

const user: Variant = {
  icon: 'speed',
  title: 'Bot performance',
  cardsOf,
  charts: ['P&L by bot', 'Trade distribution', 'Win rate by bot', 'Returns vs investment'],
  heights: [320, 380],
  emptyText: 'No data',
  line: [{ y: 50, label: '50%', dashed: false }],
  tones: REPORT_TONES,
  sizeNote: 'Marker size = trade count',
  exportLabel: 'Export CSV',
  file: 'bot-performance-',
  columns: { bot: 'Bot', win_rate: 'Win rate', trades: 'W / L / Open' },
  view: 'View bot',
  botPath: '/bots/',
}

const staff: Variant = {
  icon: 'precision_manufacturing',
  title: 'Bot Performance Report (Admin)',
  cardsOf: staffCardsOf,
  charts: ['P&L by Bot', 'Trade Distribution', 'Win Rate by Bot', 'Returns vs Investment'],
  heights: [350, 400],
  emptyText: 'No data available',
  line: [{ y: 50, label: 'Break-even (50%)', dashed: true }],
  sizeNote: 'Bubble size = Trade count',
  exportLabel: 'Export',
  file: 'bot-performance-admin-',
  columns: { bot: 'Bot Name', win_rate: 'Win Rate', trades: 'W/L/Open' },
  view: 'View Bot',
  botPath: '/admin/bots/',
}

export const VARIANTS = { user, staff }
