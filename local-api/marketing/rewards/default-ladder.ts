/** The cash back that an event starts with: so many tickets bring so many per cent. */
export const DEFAULT_LADDER = {
  referralTier1Sales: 3,
  referralTier1Percentage: 20,
  referralTier2Sales: 6,
  referralTier2Percentage: 50,
  referralTier3Sales: 10,
  referralTier3Percentage: 100,
};
