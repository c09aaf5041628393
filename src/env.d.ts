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
  readonly VITE_COMMUNITY_URL?: string
  readonly VITE_AVATAR_URL?: string
  readonly VITE_ICON_STYLESHEET_URL?: string
  readonly VITE_ICON_STYLESHEET_INTEGRITY?: string
}
