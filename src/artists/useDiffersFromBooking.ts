import { useQuery } from "@tanstack/react-query";
import { paperworkQuery } from "./paperwork/papers";

/**
 * Whether the act that has agreed to an offer was booked with other terms, by which it is paid. While the offer's are
 * being changed, any booking counts.
 */
export function useDiffersFromBooking(eventId: string, offerId: string, isChanging = false): boolean {
  const { data } = useQuery(paperworkQuery(eventId));
  const differs = (differences: unknown[]) => isChanging || differences.length > 0;
  return !!data?.acts.some(({ offer, offerDifferences }) => offer?.id === offerId && differs(offerDifferences));
}
