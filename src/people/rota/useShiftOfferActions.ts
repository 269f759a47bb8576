/*
 * Sends offers for a shift's open places, withdraws them, asks people whether they still come, and
 * marks somebody as not arrived. The first three post to paths under the rota and share one
 * refresh and one failure text. The last goes through the status change that other place actions
 * use, so it shows in the lists at once and is undone if refused.
 */
import { apiClient } from "@/kernel/api/api-client";
import { isVersionConflict } from "@/kernel/api/failures";
import { isForbiddenError } from "@/kernel/api/http-errors";
import { list, number, readAnswer, record, text } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import type { ShiftPlace } from "../shifts";
import { usePeopleLabels } from "../usePeopleLabels";
import { rotaPath, type Candidate, type ShiftOffer } from "./rota";
import { toPersonRefs, useSetPlaceStatus } from "./usePlaceActions";

/**
 * Somebody can be skipped while others get their offer, so one answer can report both.
 */
const SentOffers = record({ offered: number, skipped: list(record({ name: text, reason: text })) });
const Asked = record({ asked: number });

/** Fills open places, and asks who still comes. */
export function useShiftOfferActions(eventId: string) {
  const { t, errorText } = usePeopleLabels();
  const path = rotaPath(eventId);
  const told = { refreshes: { path }, failure: errorText };

  // With 4 offered and 1 skipped the message gives both numbers; with nobody skipped it gives the
  // 4 alone.
  const send = useWrite({
    isLetter: true,
    write: async ({ shiftId, people }: { shiftId: string; people: Candidate[] }, attempt) =>
      readAnswer(
        SentOffers,
        await apiClient.post(`${path}/${shiftId}/offers`, { people: toPersonRefs(people) }, attempt),
      ),
    success: ({ offered, skipped }) =>
      skipped.length
        ? t("toasts.offersSentSkipped", { count: offered, skipped: skipped.length })
        : t("toasts.offersSent", { count: offered }),
    ...told,
  });
  const withdraw = useWrite({
    write: (offer: ShiftOffer, attempt) => apiClient.post(`${path}/offers/${offer.id}/withdraw`, undefined, attempt),
    success: t("toasts.offerWithdrawn"),
    ...told,
  });
  // Takes no input; the unused first parameter is there because the attempt comes second.
  const askStillComing = useWrite({
    isLetter: true,
    write: async (_: void, attempt) =>
      readAnswer(Asked, await apiClient.post(`${path}/still-coming`, undefined, { ...attempt, keyInBody: true })),
    success: ({ asked }) => t("toasts.stillComingAsked", { count: asked }),
    ...told,
  });
  const setStatus = useSetPlaceStatus(eventId, {
    success: t("toasts.markedNotArrived"),
    // A missing right and a place changed meanwhile have texts of their own; what remains falls to
    // the general one.
    failure(failure) {
      if (isForbiddenError(failure)) return t("errors.forbidden");
      return isVersionConflict(failure) ? t("errors.place_changed") : errorText(failure);
    },
  });
  // Once marked, the person no longer counts as holding the place. The marked place is known only
  // while its change is pending, so a list can tell which row is busy.
  const markNotArrived = (place: ShiftPlace) => setStatus({ place, status: "no_show" });
  return { send, withdraw, askStillComing, markNotArrived, markedPlace: setStatus.pendingInput?.place };
}
