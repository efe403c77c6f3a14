import type { RiskInfo } from '@/store/tokens/types';

export const RiskLevel = { all: -1, medium: 2, highRisk: 4 } as const;

const getRiskLevel = (riskInfo: unknown) => (riskInfo as RiskInfo | null | undefined)?.riskLevel;

export const checkTokenRiskFromRiskInfo = (riskInfo: unknown): boolean =>
  (getRiskLevel(riskInfo) ?? RiskLevel.all) >= RiskLevel.medium;

export const checkTokenHighRiskFromRiskInfo = (riskInfo: unknown): boolean =>
  getRiskLevel(riskInfo) === RiskLevel.highRisk;

/** Whether a wallet that hides risky tokens leaves this one out. */
export const getNotDisplayRiskTokenState = (token: { riskInfo?: unknown }): boolean =>
  (getRiskLevel(token.riskInfo) ?? RiskLevel.all) > RiskLevel.medium;

/** The highest risk that a request for a token list admits. */
export const getRiskLevelParams = (isShowingAll: boolean | null | undefined): number =>
  isShowingAll ? RiskLevel.all : RiskLevel.medium;
