import { useQuery } from "@tanstack/react-query";
import { paperworkQuery, type PaperworkAct } from "./paperwork/papers";

/** The act among the event's artists to whom an offer was made, with what its booking says otherwise. */
export function useBookedAct(eventId: string, offerId: string): PaperworkAct | undefined {
  const { data } = useQuery(paperworkQuery(eventId));
  return data?.acts.find(({ offer, talentBookingId }) => talentBookingId && offer?.id === offerId);
}
