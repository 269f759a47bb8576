import { useQuery } from "@tanstack/react-query";
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus, isAbortError, isPassingFailure } from "@/kernel/api/failures";
import { toNumberOr, readRecord, readText } from "@/kernel/api/loose-values";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { tabStorage } from "@/kit/browser/stored";
import { showToast } from "@/kit/popups/toast";
import { travelClient, travelPath, travelQueryRoot, type TravelBooking, type TravelType } from "./travel-client";
import type { TravelHoldRequest } from "./travellers";

/** Nobody knows whether the price is held: no answer came, or only a fault. */
const isUnresolved = (failure: unknown) => isPassingFailure(failure) && failureStatus(failure) !== 429;

const placeOf = (eventId: string, type: TravelType) => `travel-hold:${eventId}:${type}`;

/**
 * Holds an offer's price. Until the outcome is known, the same request goes out again under the same key. The tab keeps
 * that key, and nothing else of the attempt, so that the booking is found after a reload too.
 */
export function useHold(eventId: string, type: TravelType, onHeld: (booking: TravelBooking) => void) {
  const { t } = useTranslation("organisationTravel");
  const [refusal, setRefusal] = useState<{ words?: string; isOpen: boolean }>();
  const place = placeOf(eventId, type);
  const isHere = useRef(false);
  useEffect(() => {
    isHere.current = true;
    return () => void (isHere.current = false);
  }, []);
  const write = useWrite({
    async write(request: TravelHoldRequest, attempt) {
      tabStorage.write(place, JSON.stringify({ key: attempt.key, at: Date.now() }));
      try {
        const booking = await travelClient.hold(eventId, type, request, attempt);
        tabStorage.remove(place);
        return booking;
      } catch (failure) {
        if (!isUnresolved(failure)) tabStorage.remove(place);
        throw failure;
      }
    },
    refreshes: { path: travelPath(eventId, type) },
    unclear: t("holdUnresolved"),
    failure: t("actionFailed"),
    onSuccess(booking) {
      if (isHere.current) return onHeld(booking);
      // Whoever has gone on to another page stays there.
      const action = { label: t("viewBooking"), onClick: () => onHeld(booking) };
      return showToast(t("historyReasons.price_held"), "success", { autoClose: 10_000, action });
    },
  });
  return {
    isHolding: write.isPending,
    /** What the last attempt came to; `isOpen` while its outcome is unknown. */
    refusal,
    forgetRefusal: () => setRefusal(undefined),
    async hold(request: TravelHoldRequest): Promise<void> {
      try {
        await write(request);
      } catch (failure) {
        if (isAbortError(failure) || !isHere.current) return;
        const isOpen = isUnresolved(failure);
        const words = claimFailure(failure);
        setRefusal({ isOpen, words: isOpen ? t("holdUnresolved") : words });
      }
    },
  };
}

const NEVER_ARRIVED_MS = 60_000;

/** An attempt from before a reload: the booking that it leads to, once there is one; null where it never arrived. */
export function useLostHold(eventId: string, type: TravelType) {
  const place = placeOf(eventId, type);
  const [lost, setLost] = useState(() => readRecord(tabStorage.readJson(place)));
  const key = readText(lost.key) ?? "";
  const { data: booking } = useQuery({
    queryKey: [...travelQueryRoot(eventId, type), "hold", key],
    queryFn: async ({ signal }) => {
      try {
        return await travelClient.heldBy(eventId, type, key, signal);
      } catch (failure) {
        const isLate = Date.now() - toNumberOr(lost.at) > NEVER_ARRIVED_MS;
        if (isLate && failureStatus(failure) === 404) return null;
        throw failure;
      }
    },
    enabled: !!key,
    retry: false,
    gcTime: 0,
    refetchInterval: ({ state }) => state.data === undefined && 4000,
  });
  function forget(): void {
    tabStorage.remove(place);
    setLost({});
  }
  return { isLost: !!key, booking, forget };
}
