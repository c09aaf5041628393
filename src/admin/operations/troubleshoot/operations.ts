import type { SystemOperation } from '@/types/remote/admin/troubleshoot'

export interface Operation {
  id: SystemOperation
  label: string
  color: string
  title: string
  message: string
}

export const CARDS: readonly { title: string; icon: string; operations: readonly Operation[] }[] = [
  {
    title: 'Cache',
    icon: 'cached',
    operations: [
      {
        id: 'clearSystemCache',
        label: 'Clear System Cache',
        color: 'info',
        title: 'Clear System Cache',
        message: 'Clear all application caches?',
      },
      {
        id: 'recacheSystem',
        label: 'Rebuild Cache',
        color: 'info',
        title: 'Rebuild Cache',
        message: 'Rebuild config, events, views, and route caches?',
      },
      {
        id: 'rebuildFrontend',
        label: 'Rebuild Frontend',
        color: 'info',
        title: 'Rebuild Frontend',
        message: "Run the client's package build in its project directory on the server? This may take a while.",
      },
    ],
  },
  {
    title: 'Supervisor',
    icon: 'account_tree',
    operations: [
      {
        id: 'supervisorStart',
        label: 'Start All Programs',
        color: 'positive',
        title: 'Supervisor Start',
        message: 'Start all supervisor programs?',
      },
      {
        id: 'supervisorStop',
        label: 'Stop All Programs',
        color: 'negative',
        title: 'Supervisor Stop',
        message: 'Stop all supervisor programs?',
      },
      {
        id: 'supervisorRestart',
        label: 'Restart All Programs',
        color: 'warning',
        title: 'Supervisor Restart',
        message: 'Restart all supervisor programs?',
      },
    ],
  },
  {
    title: 'Cron',
    icon: 'schedule',
    operations: [
      {
        id: 'cronRestart',
        label: 'Restart Cron',
        color: 'primary',
        title: 'Restart Cron',
        message: 'Restart the cron service?',
      },
    ],
  },
  {
    title: 'Market Blog',
    icon: 'article',
    operations: [
      {
        id: 'generateMarketBlog',
        label: 'Generate Market Blog',
        color: 'positive',
        title: 'Generate Market Blog',
        message: 'Generate a market analysis blog post using current trade and market data?',
      },
    ],
  },
]
