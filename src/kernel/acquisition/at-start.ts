import { AFFILIATE_KEY, ATTRIBUTION_KEYS } from "./parameters";

/** Only a visitor from a campaign, or with a consent, pays for that code. The address is scrubbed when this resolves. */
export async function captureAcquisition(): Promise<void> {
  const address = location.search + location.hash;
  const isFromCampaign = [AFFILIATE_KEY, ...ATTRIBUTION_KEYS].some((key) => address.includes(`${key}=`));
  if (!isFromCampaign && !window.__ksrAcquisitionConsentPending && !window.__ksrAdvertisingAllowed) return;
  const started = import("./start").then(({ startAcquisition }) => startAcquisition()).catch(() => {});
  if (isFromCampaign) await started;
}
