/*
 * Builds the record with which a worker signs off a briefing, from whatever the sign-in knows.
 */
import type { User } from '@/service/records'
import type { BriefingSignOff } from './records'

/** Some sign-ins name the person `name`. */
type Signer = Partial<Pick<User, 'realname' | 'sex' | 'orgCode'>> & { name?: string }

export const signerName = (user?: Signer) => user?.realname || user?.name || ''

/**
 * Missing details become empty texts, but a sex of 0 is kept.
 */
export const signOffOf = (user: Signer | undefined, safetyId: string, signatureFileUrl: string): BriefingSignOff => ({
  recipientName: signerName(user),
  recipientSex: user?.sex ?? '',
  recipientUnit: user?.orgCode ?? '',
  safetyId,
  signatureFileUrl,
})
