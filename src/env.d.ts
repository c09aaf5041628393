interface ImportMetaEnv {
  readonly VITE_PRODUCTION_API_ORIGIN?: string
  readonly VITE_DEVELOPMENT_API_ORIGIN?: string
  readonly VITE_DEPLOYMENT_HOSTS?: string
  readonly VITE_TUNNEL_SUFFIXES?: string
  readonly VITE_USE_SAME_ORIGIN_API?: string
  readonly VITE_REALTIME_KEY?: string
  readonly VITE_REALTIME_HOST?: string
  readonly VITE_REALTIME_PORT?: string
  readonly VITE_MAINTENANCE_WINDOW?: string
  readonly VITE_APP_DOWNLOAD_URL?: string
  readonly VITE_BROKER_PORTAL_URL?: string
  readonly VITE_QUEUE_MACHINE_KEY?: string
  readonly VITE_SUPPORT_EMAIL?: string
  readonly VITE_COMMUNITY_URL?: string
  readonly VITE_TELEGRAM_BOT_URL?: string
  readonly VITE_YOUTUBE_URL?: string
  readonly VITE_INSTAGRAM_URL?: string
  readonly VITE_AVATAR_URL?: string
  readonly VITE_MAP_TILE_URL?: string
  readonly VITE_CARD_TOKENISER_URL?: string
  readonly VITE_CARD_TOKENISER_INTEGRITY?: string
  readonly VITE_CARD_STYLESHEET_URL?: string
  readonly VITE_ICON_STYLESHEET_URL?: string
  readonly VITE_ICON_STYLESHEET_INTEGRITY?: string
}

/** Written by the build: the icons that its own small font holds. */
declare module 'virtual:icons-in-use' {
  const names: string[]
  export default names
}
