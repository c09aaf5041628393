/** The icons of the UPI apps that the service may offer. */
const ICONS: Partial<Record<string, string>> = {
  gpay: 'account_balance_wallet',
  phonepe: 'phone_iphone',
  paytm: 'wallet',
  bhim: 'account_balance',
  cred: 'credit_score',
  amazonpay: 'shopping_bag',
}

export const appIcon = (key: string) => ICONS[key] ?? 'apps'
