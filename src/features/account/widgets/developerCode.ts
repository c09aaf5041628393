export const developerCode = (referCode: string | number, apiUrl: string, title: string, label: string) =>
  `// ${title}
// ${label}: ${referCode}

const config = {
  apiUrl: '${apiUrl}',
  referCode: '${referCode}',
  version: '1.0.0',
}

export default config`
