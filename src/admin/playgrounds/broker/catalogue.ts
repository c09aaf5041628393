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

/** Reads the categories and their methods, in the service's order. */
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

/** Finds the methods that contain the text. Categories without any are left out. */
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

/** The values that a method's form begins with: a usual instrument, and the service's defaults for the rest. */
export function startValues({ params }: ApiMethod, { options }: DerivativeDefaults): Record<string, unknown> {
  const script = options[0]?.script
  return Object.fromEntries(
    params.map((param) => [param.name, (isInstrument(param) && script) || (param.default ?? undefined)]),
  )
}
