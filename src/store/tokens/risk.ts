import type { RiskInfo } from '@/store/models/types';

type Risk = RiskInfo | null | undefined;

export const RiskLevel = { all: -1, medium: 2, highRisk: 4 } as const;

export const checkTokenRiskFromRiskInfo = (riskInfo: Risk): boolean =>
  (riskInfo?.riskLevel ?? RiskLevel.all) >= RiskLevel.medium;

export const checkTokenHighRiskFromRiskInfo = (riskInfo: Risk): boolean =>
  riskInfo?.riskLevel === RiskLevel.highRisk;

/** Whether a wallet that hides risky tokens leaves this one out. */
export const getNotDisplayRiskTokenState = ({ riskInfo }: { riskInfo?: Risk }): boolean =>
  (riskInfo?.riskLevel ?? RiskLevel.all) > RiskLevel.medium;

/** The highest risk that a request for a token list admits. */
export const getRiskLevelParams = (isShowingAll: boolean | null | undefined): number =>
  isShowingAll ? RiskLevel.all : RiskLevel.medium;
