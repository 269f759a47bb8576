import { useRef } from "react";
import { audienceAfter } from "../audience-rules";
import type { CampaignAudience, Channel, Purpose } from "../hub/messaging-records";

/** Keeps the chosen group while another channel or kind of message is tried. */
export function useKeptAudience(eventId: string) {
  const kept = useRef<{ eventId: string; audience?: CampaignAudience }>({ eventId });
  return (message: { channel: Channel; purpose: Purpose }, chosen: CampaignAudience): CampaignAudience => {
    const { audience: last } = kept.current;
    // Ticket types and add-ons are one event's.
    const remembered = last && kept.current.eventId !== eventId ? { ...last, ticketTypeIds: [], addOnIds: [] } : last;
    const next = audienceAfter(message, chosen, remembered);
    kept.current = { eventId, audience: next.remembered };
    return next.audience;
  };
}
