/*
 * Keeps an event's booking lists in the query cache: a paged one that may be narrowed by status,
 * and a full one of the confirmed bookings. The paged lists share a key prefix, through which a
 * refusal of one spreads to the others and a removal or restoring is written into all that are
 * held. Single bookings have their own key under the same root, so a change to a list entry
 * updates the booking's own cache entry as well.
 */
import { hashKey, useInfiniteQuery, useQuery, type InfiniteData, type QueryKey } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import {
  isTravelAccessError,
  keepNewerRevision,
  readBooking,
  travelClient,
  travelPath,
  travelQueryRoot,
  type SentBooking,
  type TravelBooking,
  type TravelBookingsPage,
  type TravelType,
} from "./travel-client";

/**
 * The list without a filter has just this key, and a filtered one adds its status at the end.
 * Searching by this key therefore finds both kinds.
 */
const listsOf = (eventId: string, type: TravelType) => [...travelQueryRoot(eventId, type), "list"];

/** A user who may not see one list of a type may see none of them, filtered or not. */
async function refuseOtherLists(lists: QueryKey, refused: QueryKey, error: unknown): Promise<void> {
  // Leaves out the list that was refused, since its own read throws the error and ends in that
  // state by itself.
  const others = queryClient
    .getQueryCache()
    .findAll({ queryKey: lists })
    .filter(({ queryHash }) => queryHash !== hashKey(refused));
  // Must come before the error is set: a read still under way could otherwise finish later and
  // replace the refusal with data.
  await Promise.all(others.map((query) => query.cancel({ silent: true })));
  // Only the status and error change. Pages loaded earlier stay in the cache, which is why the
  // hook below holds bookings back by the error and not by missing data.
  for (const query of others) query.setState({ status: "error", error: error as Error, fetchStatus: "idle" });
}

/** An event's bookings of one type, newest first; more of them on demand. */
export function useTravelBookingsList(eventId: string, type: TravelType, status?: string) {
  const query = useInfiniteQuery({
    queryKey: [...listsOf(eventId, type), ...(status ? [status] : [])],
    initialPageParam: null as string | null,
    queryFn: async ({ signal, queryKey, pageParam }) => {
      try {
        return await travelClient.list(eventId, type, pageParam, signal, status);
      } catch (failure) {
        // An aborted read says nothing about the others. The spreading isn't awaited, so this list
        // fails at once.
        if (isTravelAccessError(failure) && !signal.aborted)
          void refuseOtherLists(listsOf(eventId, type), queryKey, failure);
        throw failure;
      }
    },
    // Undefined tells the query that there is no further page, so an empty or null cursor ends the
    // list.
    getNextPageParam: ({ nextAfterId }) => nextAfterId || undefined,
  });
  const first = query.data?.pages[0];
  const isRefused = isTravelAccessError(query.error);
  return {
    ...query,
    isRefused,
    /** The first page, which also says what the user may do here. */
    first,
    bookings: isRefused ? undefined : query.data?.pages.flatMap(({ bookings }) => bookings),
    mayBook: !!first?.canManage && first.canBook,
    hasMore: query.hasNextPage,
    isLoadingMore: query.isFetchingNextPage,
    showMore: () => void query.fetchNextPage(),
  };
}

/** All of an event's confirmed bookings, however many have been made since. */
export const useConfirmedBookings = (eventId: string, type: TravelType) =>
  useQuery({
    queryKey: [...travelQueryRoot(eventId, type), "confirmed"],
    queryFn: async ({ signal }) => {
      // Gathers locally and returns at the end, so a failure on a later page fails the whole read
      // and no partial list passes for a full one.
      const all: TravelBooking[] = [];
      let after: string | null = null;
      do {
        const page: TravelBookingsPage = await travelClient.list(eventId, type, after, signal, "confirmed");
        all.push(...page.bookings);
        // An empty page ends the loop even if it names a cursor. With pages of 20, 5 and 0
        // bookings, the third request is the last and 25 are returned.
        after = page.bookings.length ? page.nextAfterId : null;
      } while (after);
      return all;
    },
  });

/**
 * The status isn't sent; it only decides whether the user is asked first.
 */
interface Removal {
  reference: string;
  restore: boolean;
  revision: number;
  status?: string;
}

/** Takes a booking off the event's list without cancelling it, or puts it back. */
export function useTravelListRemoval(eventId: string, type: TravelType) {
  const { t } = useTranslation("organisationTravel");
  const lists = listsOf(eventId, type);

  function moveInLists(answer: SentBooking, { reference, restore }: Removal): void {
    const booking = readBooking(answer);
    // The booking's own entry is updated too, so an open booking and the lists tell the same.
    queryClient.setQueryData<SentBooking>(bookingKey(eventId, type, reference), (held) =>
      keepNewerRevision(held, answer),
    );
    for (const { queryKey } of queryClient.getQueryCache().findAll({ queryKey: lists }))
      queryClient.setQueryData<InfiniteData<TravelBookingsPage>>(queryKey, (data) => {
        // Only the unfiltered list has a key as long as the prefix. A restored booking is put back
        // there alone, on top of the first page, because a filtered list may not fit its status.
        const isWhole = queryKey.length === lists.length;
        return (
          data && {
            ...data,
            pages: data.pages.map((page, index) => {
              // Taking the booking out first, even when restoring, keeps it from standing in a
              // list twice.
              const others = page.bookings.filter(({ bookingRef }) => bookingRef !== reference);
              return { ...page, bookings: restore && isWhole && !index ? [booking, ...others] : others };
            }),
          }
        );
      });
  }

  return useWrite({
    // The revision that the caller saw goes along with the action.
    write: ({ reference, restore, revision }: Removal) =>
      travelClient
        .action(eventId, type, reference, restore ? "restore" : "remove", { revision })
        .finally(() => void refresh({ path: travelPath(eventId, type) })),
    // Whoever takes a trip for cancelled pays for it, and no list shows it any more.
    confirm: ({ restore, status }) =>
      !restore && status === "confirmed"
        ? {
            title: t("removeTitle"),
            message: t("removeBody", { action: t("reviewCancellation") }),
            confirmLabel: t("remove"),
            cancelLabel: t("common:close"),
          }
        : undefined,
    onSuccess: moveInLists,
    // A removal gets no message of its own.
    success: (_, { restore }) => (restore ? t("historyReasons.restored_to_list") : undefined),
    failure: t("actionFailed"),
  });
}

/**
 * The "booking" part keeps these entries apart from the "list" ones, so a search for lists never
 * meets a single booking.
 */
export const bookingKey = (eventId: string, type: TravelType, reference: string): string[] => [
  ...travelQueryRoot(eventId, type),
  "booking",
  reference,
];
