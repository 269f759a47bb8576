import { useRef } from "react";
import { audienceAfter } from "./audience-rules";
import type { CampaignAudience, Channel, Purpose } from "./messaging-records";

/** Keeps the chosen group while another channel or kind of message is tried. */
export function useKeptAudience() {
  const remembered = useRef<CampaignAudience>(undefined);
  return (message: { channel: Channel; purpose: Purpose }, chosen: CampaignAudience): CampaignAudience => {
    const next = audienceAfter(message, chosen, remembered.current);
    remembered.current = next.remembered;
    return next.audience;
  };
}
