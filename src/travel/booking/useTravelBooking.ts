/*
 * Reads a single booking, and the hotel's holder of one, and sends the changes made to them. What
 * is read lands in the query cache as it was sent, and readBooking turns it into the booking that
 * callers get. An answer to an action is merged into that same cache entry, so polling and
 * receipts share one state, and keepNewerRevision settles which of two copies stays. An entry
 * whose last read was refused takes no receipts.
 */
import { useQuery } from "@tanstack/react-query";
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { queryClient } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { useWrite } from "@/kernel/form/useWrite";
import {
  isRestingStatus,
  isTravelAccessError,
  keepNewerRevision,
  readBooking,
  travelClient,
  travelPath,
  type HotelHolder,
  type SentBooking,
  type TravelType,
} from "./travel-client";
import { bookingKey } from "./useTravelBookingsList";

/**
 * Either reason alone makes a booking busy: a resting booking whose services change is still
 * "requested" counts too.
 */
const isBusy = (sent: SentBooking) =>
  !isRestingStatus(readBooking(sent).status) || sent.services_change_state === "requested";

interface TravelAction {
  action: string;
  body: object;
  /** The key of the attempt, where the caller keeps one itself. */
  key?: string;
}

/**
 * Asks the cache itself, so a callback that runs late sees the present error and not that of an
 * earlier render.
 */
const isRefused = (queryKey: string[]) => isTravelAccessError(queryClient.getQueryState(queryKey)?.error);

export function useTravelBooking(eventId: string, type: TravelType, reference: string) {
  const { t } = useTranslation("organisationTravel");
  const queryKey = bookingKey(eventId, type, reference);
  const query = usePolledQuery<SentBooking, string[]>(
    {
      queryKey,
      queryFn: async ({ signal }) => {
        const sent = await travelClient.detail(eventId, type, reference, signal);
        // The held copy is looked up after the wait, so a receipt written while the request ran is
        // weighed too.
        return keepNewerRevision(queryClient.getQueryData<SentBooking>(queryKey), sent);
      },
      staleTime: 0,
    },
    { isBusy, every: 4000, limit: 180_000, thenEvery: 30_000 },
  );
  const { data } = query;
  // Keeps one booking object for as long as the cached answer stays the same.
  const booking = useMemo(() => data && readBooking(data), [data]);

  /** Shows what an answer tells before the booking is read again. */
  function writeReceipt(partial: SentBooking): void {
    // Writing data would turn the failed query into a successful one and bring a refused booking
    // back into view.
    if (isRefused(queryKey)) return;
    // A partial answer can't stand alone: it is laid over the held booking, and with none held
    // nothing is written.
    queryClient.setQueryData<SentBooking>(queryKey, (held) => held && keepNewerRevision(held, { ...held, ...partial }));
  }

  const act = useWrite({
    write: ({ action, body, key }: TravelAction, attempt) =>
      travelClient
        .action(eventId, type, reference, action, body, key ? { headers: requestKeyHeader(key) } : attempt)
        .finally(() => void refresh({ path: travelPath(eventId, type) })),
    // An answer may carry the payment form's secret.
    onSuccess({ payment: _payment, ...answer }) {
      // With "requested" or no state at all the held services_recovery stays; any other state,
      // being an outcome, clears it.
      const isSettled = !!answer.services_change_state && answer.services_change_state !== "requested";
      writeReceipt({ ...answer, ...(isSettled && { services_recovery: null }) });
    },
    failure: t("actionFailed"),
  });

  return { ...query, data: booking, act, writeReceipt };
}

/** The person whom the hotel knows for a booking. */
export function useHotelHolder(eventId: string, reference: string) {
  const { t } = useTranslation("organisationTravel");
  const queryKey = [...bookingKey(eventId, "hotels", reference), "holder"];
  const query = useQuery({
    queryKey,
    queryFn: async ({ signal }) =>
      keepNewerRevision(
        queryClient.getQueryData<HotelHolder>(queryKey),
        await travelClient.holder(eventId, reference, signal),
      ),
    staleTime: 0,
    retry: false,
  });
  const amend = useWrite({
    write: (body: object, attempt) => travelClient.amendHolder(eventId, reference, body, attempt),
    refreshes: { path: travelPath(eventId, "hotels") },
    // A refused holder stays refused here as well, for the same reason as in writeReceipt.
    onSuccess: (answer) =>
      isRefused(queryKey) || queryClient.setQueryData<HotelHolder>(queryKey, (held) => keepNewerRevision(held, answer)),
    failure: t("actionFailed"),
  });
  return { ...query, amend };
}
