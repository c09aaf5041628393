/**
 * Settings that the build fixes; the README lists their names. `buildSettings` has getters so that tests can change a
 * value.
 */
const env = import.meta.env

const list = (text: string | undefined, fallback: string[]) =>
  text
    ? text
        .split(',')
        .map((item) => item.trim())
        .filter(Boolean)
    : fallback

export const buildSettings = {
  get productionOrigin() {
    return env.VITE_PRODUCTION_API_ORIGIN || 'https://orvixbot.example'
  },
  get developmentOrigin() {
    return env.VITE_DEVELOPMENT_API_ORIGIN || 'https://orvixbot.test'
  },
  /** Hosts that serve the client and the service together. */
  get deploymentHosts() {
    return list(env.VITE_DEPLOYMENT_HOSTS, [
      'app.orvixbot.example',
      'www.orvixbot.example',
      'staging.orvixbot.example',
      'app.orvixbot.test',
      'www.orvixbot.test',
      'staging.orvixbot.test',
    ])
  },
  /** Endings of the host names that public tunnels give to a developer's machine. */
  get tunnelSuffixes() {
    return list(env.VITE_TUNNEL_SUFFIXES, [
      '.tunnel-one.example',
      '.tunnel-two.example',
      '.tunnel-three.example',
      '.tunnel-four.example',
      '.tunnel-five.example',
    ])
  },
  /** Hosts whose pages may take a payment. Their subdomains may, too. */
  get checkoutHosts() {
    return list(env.VITE_CHECKOUT_HOSTS, [
      'checkout.razorpay.com',
      'api.razorpay.com',
      'checkout.stripe.com',
      'buy.stripe.com',
      'creem.io',
      'checkout.creem.io',
      'zelvo.orvixbot.example',
    ])
  },
  /** The client runs together with the local service, which then plays the checkouts too. */
  get isDemo() {
    return env.MODE === 'demo'
  },
  get sameOriginApi() {
    return env.VITE_USE_SAME_ORIGIN_API === 'true' || env.VITE_USE_SAME_ORIGIN_API === '1'
  },
  get realtimeKey() {
    return env.VITE_REALTIME_KEY || 'orvixbotrealtimekey0'
  },
  /** Empty: the page's own host. */
  get realtimeHost() {
    return env.VITE_REALTIME_HOST ?? 'realtime.orvixbot.example'
  },
  /** Empty: the page's own port. */
  get realtimePort() {
    return env.VITE_REALTIME_PORT ?? '8080'
  },
  /** Start and end of the daily maintenance warning: hour, minute, hour, minute. */
  get maintenanceWindow() {
    return list(env.VITE_MAINTENANCE_WINDOW, ['15', '55', '16', '2'])
  },
  get homeUrl() {
    return env.VITE_HOME_URL || 'https://orvixbot.example'
  },
  get appDownloadUrl() {
    return env.VITE_APP_DOWNLOAD_URL || `${window.location.origin}/download/app`
  },
  /** The broker's page on which traders enter the addresses that their orders come from. */
  get brokerPortalUrl() {
    return env.VITE_BROKER_PORTAL_URL || 'https://broker.orvixbot.example/apps'
  },
  /** The machine whose queues the machine dashboard shows. */
  get queueMachineKey() {
    return env.VITE_QUEUE_MACHINE_KEY || 'orvix-hub'
  },
  /** The address for people who can't use the support chat. */
  get supportEmail() {
    return env.VITE_SUPPORT_EMAIL || 'support@orvixbot.example'
  },
  /** The invitation to the Discord community. */
  get communityUrl() {
    return env.VITE_COMMUNITY_URL || 'https://community.orvixbot.example'
  },
  /** This address and the next two end in the product's name on that site, which is shown as its handle. */
  get telegramBotUrl() {
    return env.VITE_TELEGRAM_BOT_URL || 'https://telegram.orvixbot.example/orvixbot'
  },
  get youtubeUrl() {
    return env.VITE_YOUTUBE_URL || 'https://youtube.orvixbot.example/@orvixbot'
  },
  get instagramUrl() {
    return env.VITE_INSTAGRAM_URL || 'https://instagram.orvixbot.example/orvixbot'
  },
  /** The origin of the DiceBear service, which draws avatars. Empty: the client shows initials. */
  get avatarUrl() {
    return env.VITE_AVATAR_URL || ''
  },
  /**
   * Dark tiles below the maps of visitors, as "https://{s}.tiles.example/dark_all/{z}/{x}/{y}{r}.png". Empty: the
   * regions stand alone.
   */
  get mapTileUrl() {
    return env.VITE_MAP_TILE_URL || ''
  },
  /** The card provider's script, with its digest unless it lies beside the client. Empty: no card can be paid with. */
  get cardTokeniser() {
    return {
      url: env.VITE_CARD_TOKENISER_URL || '',
      integrity: env.VITE_CARD_TOKENISER_INTEGRITY || '',
      stylesheet: env.VITE_CARD_STYLESHEET_URL || '',
    }
  },
  get iconStylesheet() {
    return { url: env.VITE_ICON_STYLESHEET_URL || '', integrity: env.VITE_ICON_STYLESHEET_INTEGRITY || '' }
  },
}
