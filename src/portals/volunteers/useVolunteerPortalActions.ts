/*
 * Gathers the writes of a volunteer's portal page, all bound to one token. Each is a useLinkWrite
 * built on the same shared part, which names the page's link, what else to read again and how to
 * word a failure. Most add functions that look at the page: goesBy takes out the details that the
 * choice concerns, and isDone tells whether the page already shows the result.
 */
import { failureCode } from "@/kernel/api/failures";
import { refresh } from "@/kernel/cache/refresh";
import { myShiftsApi } from "@/people/my-shifts-api";
import { timesOf } from "@/people/shift-times";
import { useVolunteeringLabels } from "@/people/useVolunteeringLabels";
import { volunteeringApi, type ShiftChangeWish, type VolunteerPage } from "@/people/volunteering-api";
import { linkPath } from "../token-link";
import { lookAgainIfShown } from "../useLinkAction";
import { useLinkWrite } from "../page/useLinkWrite";

type OpenShift = VolunteerPage["openShifts"][number];

/**
 * Compares by content instead of by id. All four have to be equal; the zone isn't compared, so two
 * shifts that differ in nothing else count as the same.
 */
const isSameShift = (own: VolunteerPage["shifts"][number], open: OpenShift) =>
  (["startsAt", "endsAt", "department", "role"] as const).every((name) => own[name] === open[name]);

/** What volunteers do on their own page. */
export function useVolunteerPortalActions(token: string) {
  const { t, errorText } = useVolunteeringLabels();
  const shared = {
    link: volunteeringApi.view(token),
    readOthers() {
      // Not awaited, unlike the shifts page, whose promise is handed back. The path names no day.
      void refresh({ path: `${linkPath("volunteer", token)}/day-sheet` });
      return lookAgainIfShown(myShiftsApi.view(token));
    },
    // The text for the failure's code comes first and the general error text is the default. A
    // code of started, for instance, gets the same words as that reason in the list of open
    // shifts.
    failure: (failure: unknown) => t(`portal.reasons.${failureCode(failure) ?? ""}`, errorText(failure)),
  };
  // With no id, as when a shift is dropped and not swapped, nothing is found and timesOf gets
  // undefined.
  const openTimes = ({ openShifts }: VolunteerPage, shiftId?: string) =>
    timesOf(openShifts.find(({ id }) => id === shiftId));
  return {
    pick: useLinkWrite({
      ...shared,
      write: ({ id }: OpenShift, attempt) => volunteeringApi.pickShift(token, id, attempt),
      goesBy: (page, { id }) => openTimes(page, id),
      // While the shift is still listed, its reason decides. If it is gone from the list, one of
      // the volunteer's own shifts has to match it; being gone alone proves nothing, as others may
      // have taken the last place.
      isDone({ openShifts, shifts }, picked) {
        const open = openShifts.find(({ id }) => id === picked.id);
        // One that is full by now may be left out there.
        return open ? open.reason === "already_on_shift" : shifts.some((own) => isSameShift(own, picked));
      },
      success: t("portal.picked"),
    }),
    confirm: useLinkWrite({
      ...shared,
      write: (assignmentId: string, attempt) => volunteeringApi.confirmPlace(token, assignmentId, attempt),
      goesBy: ({ shifts }, placeId) => timesOf(shifts.find(({ assignmentId }) => assignmentId === placeId)),
      // A shift that has left the page gives undefined here, which doesn't count as confirmed.
      isDone: ({ shifts }, placeId) =>
        shifts.find(({ assignmentId }) => assignmentId === placeId)?.status === "confirmed",
      success: t("portal.confirmed"),
    }),
    request: useLinkWrite({
      ...shared,
      write: (wish: ShiftChangeWish, attempt) => volunteeringApi.requestChange(token, wish, attempt),
      goesBy: (page, { swapShiftId }) => openTimes(page, swapShiftId),
      success: t("portal.requestSent"),
    }),
    withdraw: useLinkWrite({
      ...shared,
      write: (requestId: string, attempt) => volunteeringApi.withdrawRequest(token, requestId, attempt),
      // Done once none of the shifts carries this request, which also holds if its shift is gone.
      isDone: ({ shifts }, requestId) => !shifts.some(({ request }) => request?.id === requestId),
      success: t("portal.requestWithdrawn"),
    }),
    induction: useLinkWrite({
      ...shared,
      write: (_: void, attempt) => volunteeringApi.confirmInduction(token, attempt),
      // The briefing's text is what is being confirmed, so that is what this goes by.
      goesBy: ({ induction }) => induction?.briefing,
      isDone: ({ induction }) => !!induction?.doneAt,
      success: t("portal.inductionDone"),
    }),
    document: useLinkWrite({
      ...shared,
      write: ({ kind, file }: { kind: string; file: File }, attempt) =>
        volunteeringApi.addDocument(token, kind, file, attempt),
      success: t("portal.documentAdded"),
    }),
  };
}
