import { toNumber } from '@/shared/formats/formatters'
import type { Field } from '@/shared/forms/fields'
import { siteOrigin } from '@/shared/outside/links'
import type { OrderManager, OrderManagerSettings } from '@/types/orderManager'

const NEW = {
  name: '',
  static_ip: '',
  domain: '',
  deployment_type: 'docker',
  port: '8080' as string | number | null,
  protocol: 'http',
  path: '/api/v3/order/place',
  health_path: '/api/health',
  auth_token: '',
  brokerId: 1 as number | null,
  accountId: null as number | null,
}
export type OrderManagerForm = typeof NEW

export const emptyForm = (): OrderManagerForm => ({ ...NEW })

export function formOf({
  name,
  static_ip,
  domain,
  deployment_type,
  config,
  ...manager
}: OrderManager): OrderManagerForm {
  return {
    name,
    static_ip: static_ip ?? '',
    domain: domain ?? '',
    deployment_type: deployment_type ?? '',
    port: config?.port ?? NEW.port,
    protocol: config?.protocol ?? NEW.protocol,
    path: config?.path ?? NEW.path,
    health_path: config?.health_path ?? NEW.health_path,
    auth_token: config?.auth_token ?? '',
    brokerId: manager.demate_provider_model_id ?? NEW.brokerId,
    accountId: manager.demate_accounts_model_id ?? null,
  }
}

/** Sends only fields that are filled in: what an empty one means for a machine is up to the service. */
export function settingsOf(form: OrderManagerForm): OrderManagerSettings {
  const { name, static_ip, domain, deployment_type, port, protocol, path, health_path, auth_token } = form
  return {
    name,
    static_ip,
    deployment_type,
    config: {
      ...(port && { port: toNumber(port) }),
      ...(protocol && { protocol }),
      ...(path && { path }),
      ...(health_path && { health_path }),
      ...(auth_token && { auth_token }),
    },
    ...(domain && { domain }),
    ...(form.brokerId && { demate_provider_model_id: form.brokerId }),
    ...(form.accountId && { demate_accounts_model_id: form.accountId }),
  }
}

export const needed = [(value: unknown) => Boolean(value) || 'Required']
const same = (values: readonly string[]) => values.map((value) => ({ value, label: value }))

export const MACHINE_FIELDS: Field[] = [
  { name: 'name', label: 'Name', rules: needed, exact: true },
  { name: 'static_ip', label: 'Static IP', rules: needed, exact: true },
  { name: 'domain', label: 'Domain (optional)', exact: true },
  {
    name: 'deployment_type',
    label: 'Deployment Type',
    options: same(['docker', 'bare-metal', 'vps', 'kubernetes', 'standalone']),
    rules: needed,
  },
]

export const CONFIG_FIELDS: Field[] = [
  { name: 'port', label: 'Port', kind: 'number' },
  { name: 'protocol', label: 'Protocol', options: same(['http', 'https']) },
  { name: 'path', label: 'API Path', exact: true },
  { name: 'health_path', label: 'Health Path', exact: true },
  {
    name: 'auth_token',
    label: 'Auth Token (optional)',
    kind: 'secret',
    hint: 'Bearer token for authenticating with the proxy server.',
  },
]

/** The fields that tell whose orders leave through a machine. */
export const accountFields = (brokers: readonly { id: number; name: string }[]): Field[] => [
  { name: 'brokerId', label: 'Demate Provider', options: brokers.map(({ id, name }) => ({ value: id, label: name })) },
  {
    name: 'accountId',
    label: 'Demate Account ID (optional)',
    kind: 'number',
    hint: 'Link to a specific demate account. Leave empty for unassigned.',
  },
]

/** The address to which a machine reports. It is on the website's origin, not on the service's. */
export const heartbeatUrl = () => `${siteOrigin()}/api/v1/order-manager/heartbeat`
