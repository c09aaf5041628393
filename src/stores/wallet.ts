import { answerFields, remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { PerTrade, WalletAnswer, WalletBalances } from '@/types/wallet'

const perTrade = (given?: { [Key in keyof PerTrade]?: number | null } | null): PerTrade => ({
  profit: given?.profit ?? 0,
  loss: given?.loss ?? 0,
})

/** Reads an answer, and fills in what it leaves out. */
function readWallet(given: WalletAnswer): WalletBalances {
  const { main_wallet, referral_program, wallet_rules, investment_payouts } = given
  const pool = toNumber(given.usage_allowance, NaN)
  return {
    main_wallet: { balance: main_wallet?.balance ?? 0, usage: main_wallet?.usage ?? 0 },
    reward_balance: given.reward_balance ?? 0,
    reward_stats: { lifetime_earned: given.reward_stats?.lifetime_earned ?? 0 },
    referral_program: {
      referred_users_count: referral_program?.referred_users_count ?? 0,
      has_referrer: referral_program?.has_referrer === true,
      referrer_display: referral_program?.referrer_display ?? '',
    },
    plan: { name: given.plan?.name ?? '' },
    usage_allowance: Number.isNaN(pool) ? null : pool,
    usage_remaining: given.usage_remaining ?? null,
    wallet_rules: {
      tier: wallet_rules?.tier ?? 'free',
      fees: perTrade(wallet_rules?.fees),
      rewards_to_referrer: perTrade(wallet_rules?.rewards_to_referrer),
    },
    balance_deductions: recordsOf(given.balance_deductions),
    reward_list: recordsOf(given.reward_list),
    investment_payouts: {
      total_withdrawn: investment_payouts?.total_withdrawn ?? 0,
      recent: recordsOf(investment_payouts?.recent),
    },
    daily_trade_fees: recordsOf(given.daily_trade_fees),
  }
}

/** Loads the signed-in user's wallet. No store holds it: each screen asks for its own. */
export async function fetchWallet(): Promise<WalletBalances> {
  return readWallet(answerFields(await remoteCall('users', 'getWalletUsageAndBalances')))
}
