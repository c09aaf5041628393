export const PROFILE_TABS = [
  { value: 'general', label: 'General', icon: 'person' },
  { value: 'preferences', label: 'Preferences', icon: 'tune' },
  { value: 'connections', label: 'Linked accounts', icon: 'link' },
  { value: 'security', label: 'Security', icon: 'lock' },
  { value: 'devices', label: 'Devices', icon: 'devices' },
  { value: 'account', label: 'Actions', icon: 'bolt' },
  { value: 'admin-api', label: 'API admin', icon: 'dns' },
] as const

export type ProfileTab = (typeof PROFILE_TABS)[number]['value']
