import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readSaved } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import type { Actions } from "@/kit/actions/Actions";
import { basePath, Booking, bookingQuery } from "./accommodation";
import { inventoryOf, useInventoryFailure } from "./useInventoryActions";

const TOASTS = { "check-in": "checkedInToast", "check-out": "checkedOutToast", cancel: "cancelledToast" } as const;

/** Checks guests in and out, and cancels bookings. */
export function useBookingActions() {
  const { t } = useTranslation("accommodation", { keyPrefix: "bookings" });
  const { id: eventId } = useOpenEvent();
  const failureOr = useInventoryFailure();
  const act = useWrite({
    write: async ({ id, step }: { id: string; step: keyof typeof TOASTS }, attempt) =>
      readSaved(Booking, await apiClient.post(`${basePath(eventId)}/bookings/${id}/${step}`, {}, attempt), undefined),
    confirm: ({ step }) =>
      step === "cancel"
        ? {
            title: t("cancelConfirmTitle"),
            message: t("cancelConfirmMessage"),
            confirmLabel: t("cancelConfirmAction"),
            tone: "danger",
          }
        : undefined,
    onSuccess: (booking) => booking && queryClient.setQueryData(bookingQuery(eventId, booking.id).queryKey, booking),
    refreshes: inventoryOf(eventId),
    success: (_, { step }) => t(TOASTS[step]),
    failure: failureOr(t("actionFailed")),
  });
  const stepsOf = ({ id, status }: Pick<Booking, "id" | "status">): Actions => [
    status === "confirmed" && { label: t("actions.checkIn"), onClick: () => act.start({ id, step: "check-in" }) },
    status === "checked_in" && { label: t("actions.checkOut"), onClick: () => act.start({ id, step: "check-out" }) },
    status === "confirmed" && {
      label: t("actions.cancel"),
      variant: "danger",
      onClick: () => act.start({ id, step: "cancel" }),
    },
  ];
  return { stepsOf, isPending: act.isPending, dialog: act.dialog };
}
