import type { CallCatalogue, InstrumentRow, ParamSettings } from '@/types/playground'

export interface ApiMethodParam extends ParamSettings {
  name: string
}

export interface ApiMethod {
  key: string
  label: string
  description?: string | null
  params: ApiMethodParam[]
}

export interface ApiMethodCategory {
  key: string
  label: string
  methods: ApiMethod[]
}

/** In the order in which the service tells them. */
export const toCategories = (catalogue: CallCatalogue | null | undefined): ApiMethodCategory[] =>
  Object.entries(catalogue ?? {}).map(([key, { label, methods }]) => ({
    key,
    label,
    methods: Object.entries(methods ?? {}).map(([method, { params, ...told }]) => ({
      ...told,
      key: method,
      params: Object.entries(params ?? {}).map(([name, settings]) => ({ ...settings, name })),
    })),
  }))

/** The categories with the methods that fit the text; those without any are left out. */
export function foundMethods(categories: readonly ApiMethodCategory[], typed: string | null) {
  const text = (typed ?? '').trim().toLowerCase()
  if (!text) return categories
  const fits = ({ key, label, description }: ApiMethod) =>
    [label, description, key].some((told) => told?.toLowerCase().includes(text))
  return categories
    .map((category) => ({ ...category, methods: category.methods.filter(fits) }))
    .filter(({ methods }) => methods.length)
}

const INSTRUMENTS = ['script', 'token', 'instrumentKey', 'instrumentKeys']
export const isInstrument = ({ name }: ApiMethodParam) => INSTRUMENTS.includes(name)

export interface DerivativeDefaults {
  indices: InstrumentRow[]
  options: InstrumentRow[]
}

/** What a call starts with: a usual instrument, and the service's own values for the rest. */
export function startValues({ params }: ApiMethod, { options }: DerivativeDefaults): Record<string, unknown> {
  const script = options[0]?.script
  return Object.fromEntries(
    params.map((param) => [param.name, (isInstrument(param) && script) || (param.default ?? undefined)]),
  )
}
