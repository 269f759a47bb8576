/*
 * Offers the steps that a booking's status allows and sends the chosen one to the server. stepsOf
 * builds the entries; a click starts the shared write, which asks first when the step is a
 * cancellation, posts the step, puts the booking that comes back into the cache and refreshes the
 * inventory. The dialog with that question is handed to the caller to render.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readSaved } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import type { Actions } from "@/kit/actions/Actions";
import { sentenceList } from "@/kit/values/sentence-list";
import { basePath, Booking, bookingQuery, type Property } from "./accommodation";
import { usePolicyWords } from "./usePolicyWords";
import { inventoryOf, useInventoryFailure } from "./useInventoryActions";

/**
 * The keys are also the last part of the address that is posted to, so renaming one changes the
 * request.
 */
const TOASTS = { "check-in": "checkedInToast", "check-out": "checkedOutToast", cancel: "cancelledToast" } as const;

type Acted = Pick<Booking, "id" | "status" | "propertyName">;

/** Checks guests in and out, and cancels bookings. */
export function useBookingActions(properties: Property[]) {
  const { t } = useTranslation("accommodation", { keyPrefix: "bookings" });
  const { id: eventId } = useOpenEvent();
  const failureOr = useInventoryFailure();
  const wordsOf = usePolicyWords();
  /** What is due to a guest who cancels, where their property has terms of its own. */
  function termsOf({ propertyName }: Acted): string | undefined {
    // Properties are matched by name, so two with the same name leave it open whose terms apply;
    // the question then names no terms.
    const [property, namesake] = properties.filter(({ name }) => name === propertyName);
    const policy = !namesake && property?.cancellationPolicy;
    return policy ? t("cancelTerms", { terms: wordsOf(policy) }) : undefined;
  }
  const act = useWrite({
    write: async ({ booking: { id }, step }: { booking: Acted; step: keyof typeof TOASTS }, attempt) =>
      readSaved(Booking, await apiClient.post(`${basePath(eventId)}/bookings/${id}/${step}`, {}, attempt), undefined),
    confirm: ({ booking, step }) =>
      step === "cancel"
        ? {
            title: t("cancelConfirmTitle"),
            message: sentenceList(t("cancelConfirmMessage"), termsOf(booking)),
            confirmLabel: t("cancelConfirmAction"),
            tone: "danger",
          }
        : undefined,
    // The write may yield undefined; the cached booking is then left alone until the refresh.
    onSuccess: (booking) => booking && queryClient.setQueryData(bookingQuery(eventId, booking.id).queryKey, booking),
    refreshes: inventoryOf(eventId),
    success: (_, { step }) => t(TOASTS[step]),
    failure: failureOr(t("actionFailed")),
  });
  // A confirmed booking gives check-in, false and cancel, a checked-in one false, check-out and
  // false; with another status all three entries are false.
  const stepsOf = (booking: Acted): Actions => [
    booking.status === "confirmed" && {
      label: t("actions.checkIn"),
      onClick: () => act.start({ booking, step: "check-in" }),
    },
    booking.status === "checked_in" && {
      label: t("actions.checkOut"),
      onClick: () => act.start({ booking, step: "check-out" }),
    },
    booking.status === "confirmed" && {
      label: t("actions.cancel"),
      variant: "danger",
      onClick: () => act.start({ booking, step: "cancel" }),
    },
  ];
  return { stepsOf, isPending: act.isPending, dialog: act.dialog };
}
