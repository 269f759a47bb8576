import { useQuery } from "@tanstack/react-query";
import { paperworkQuery } from "./paperwork/papers";

/** Whether the act that has agreed to an offer was booked with other terms, by which it is paid. */
export function useDiffersFromBooking(eventId: string, offerId: string): boolean {
  const { data } = useQuery(paperworkQuery(eventId));
  return !!data?.acts.some(({ offer, offerDifferences }) => offer?.id === offerId && offerDifferences.length > 0);
}
