import { titled } from "@/kit/values/sentences";
import { myShiftsApi, type AvailableDay, type MyOffer, type MyPlace } from "@/people/my-shifts-api";
import { timesOf } from "@/people/shift-times";
import { usePeopleLabels } from "@/people/usePeopleLabels";
import { volunteeringApi } from "@/people/volunteering-api";
import { lookAgainIfShown } from "../useLinkAction";
import { useLinkWrite } from "../page/useLinkWrite";

interface Availability {
  eventId: string;
  days: AvailableDay[];
  note: string;
  version: number;
}

/** What people at work tell the team about their shifts. */
export function useMyShiftsActions(token: string) {
  const { t, errorText, when } = usePeopleLabels();
  const shared = {
    link: myShiftsApi.view(token),
    readOthers: () => lookAgainIfShown(volunteeringApi.view(token)),
    failure: errorText,
  };
  return {
    accept: useLinkWrite({
      ...shared,
      write: ({ offerId, isAgeConfirmed }: { offerId: string; isAgeConfirmed: boolean }, attempt) =>
        myShiftsApi.accept(token, offerId, isAgeConfirmed, attempt),
      goesBy: ({ offers }, { offerId }) => timesOf(offers.find(({ id }) => id === offerId)),
      isDone: ({ offers }, { offerId }) => offers.find(({ id }) => id === offerId)?.status === "accepted",
      success: t("mine.toasts.accepted"),
    }),
    decline: useLinkWrite({
      ...shared,
      write: (offer: MyOffer, attempt) => myShiftsApi.decline(token, offer.id, attempt),
      goesBy: ({ offers }, offer) => timesOf(offers.find(({ id }) => id === offer.id)),
      isDone: ({ offers }, offer) => !offers.some(({ id, status }) => id === offer.id && status !== "declined"),
      confirm: (offer) => ({
        title: t("mine.declineTitle"),
        message: titled(when(offer), t("mine.declineBody")),
        confirmLabel: t("mine.declineConfirm"),
        tone: "danger",
      }),
      success: t("mine.toasts.declined"),
    }),
    answer: useLinkWrite({
      ...shared,
      write: ({ place, answer }: { place: MyPlace; answer: "yes" | "no" }, attempt) =>
        myShiftsApi.answer(token, place.assignmentId, answer, attempt),
      goesBy: ({ places }, { place }) =>
        timesOf(places.find(({ assignmentId }) => assignmentId === place.assignmentId)),
      isDone({ places }, { place, answer }) {
        const now = places.find(({ assignmentId }) => assignmentId === place.assignmentId);
        if (answer === "no") return !now || now.stillComing.answer === "no";
        return now?.stillComing.answer === "yes" || (place.status === "invited" && now?.status === "confirmed");
      },
      confirm: ({ place, answer }) =>
        answer === "no"
          ? {
              title: t("mine.cannotComeTitle"),
              message: titled(when(place), t("mine.cannotComeBody")),
              confirmLabel: t("mine.cannotCome"),
              tone: "danger",
            }
          : undefined,
      success: (_, { answer }) => t(answer === "yes" ? "mine.toasts.coming" : "mine.toasts.notComing"),
    }),
    availability: useLinkWrite({
      ...shared,
      write: ({ eventId, version, ...said }: Availability, attempt) =>
        myShiftsApi.setAvailability(token, eventId, { ...said, expected_version: version }, attempt),
      success: t("mine.toasts.availabilitySaved"),
    }),
  };
}
