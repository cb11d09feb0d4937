import { roundHalfUp, roundToCent, toCents } from '../money';

export interface ReferralReward {
  type: 'percent' | 'fixed';
  /** A percentage of the invoice, or an amount in major units. */
  value: number;
}

export interface ReferralProgramme {
  enabled: boolean;
  /** For the customer who brought a friend. */
  referrer: ReferralReward;
  /** For the friend. */
  referee: ReferralReward;
}

/** Major units. */
export interface RewardApplication {
  applied: number;
  remaining: number;
}

/** What an invoice earns, in major units: never more than the invoice itself. */
export function rewardForInvoice(reward: ReferralReward, invoiceCents: number): number {
  if (!(reward.value > 0 && invoiceCents > 0)) return 0;
  const cents =
    reward.type === 'percent' ? roundHalfUp((invoiceCents * reward.value) / 100) : toCents(reward.value);
  return Math.min(cents, invoiceCents) / 100;
}

export function isReferralProgrammeUseful({ enabled, referrer, referee }: ReferralProgramme): boolean {
  return enabled && (referrer.value > 0 || referee.value > 0);
}

/** Takes an earned balance off an invoice, as far as it goes. */
export function applyRewardToBalance(balance: number, invoiceCents: number): RewardApplication {
  if (!(balance > 0 && invoiceCents > 0)) return { applied: 0, remaining: Math.max(balance, 0) };
  const applied = Math.min(balance, invoiceCents / 100);
  return { applied: roundToCent(applied), remaining: roundToCent(balance - applied) };
}

export function referralUrl(baseUrl: string, code: string): string {
  return `${baseUrl.replace(/\/$/, '')}/refer/${code}`;
}
