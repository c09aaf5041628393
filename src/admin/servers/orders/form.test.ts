import { expect, it } from 'vitest'
import { emptyForm, formOf, settingsOf } from './form'

it('sends only the fields that are filled in', () => {
  const config = { port: 8080, protocol: 'http', path: '/api/v3/order/place', health_path: '/api/health' }
  const named = { name: 'om', static_ip: '203.0.113.9', deployment_type: 'docker' }
  expect(settingsOf({ ...emptyForm(), ...named, accountId: 0 })).toEqual({
    ...named,
    config,
    demate_provider_model_id: 1,
  })
  const bare = { port: null, protocol: '', path: '', health_path: '', brokerId: null }
  expect(settingsOf({ ...emptyForm(), ...named, ...bare, domain: 'om.example', accountId: 7 })).toEqual({
    ...named,
    config: {},
    domain: 'om.example',
    demate_accounts_model_id: 7,
  })
})

it('begins with the settings that a machine has, and with the usual ones for the rest', () => {
  const config = { port: 9000, auth_token: 'secret', health: { cpu_percent: 3 } }
  const form = formOf({ id: 3, name: 'om', static_ip: null, deployment_type: 'vps', config })
  expect(form).toMatchObject({ port: 9000, protocol: 'http', auth_token: 'secret', static_ip: '', brokerId: 1 })
  expect(settingsOf(form).config).not.toHaveProperty('health')
})
