import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { hasGuests, isEventPublished, type Event } from "@/kernel/events/event";
import { DatedEventName } from "@/kernel/events/DatedEventName";
import { eventQuery } from "@/kernel/events/event-query";
import { beginsBefore, dayAt, hasPassed, isDayUnknown } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { CLIENT_SUPPORT_EMAIL } from "@/kernel/support";
import type { ConfirmRequest } from "@/kit/dialogs/useConfirm";
import { sentenceList } from "@/kit/values/sentence-list";
import { sentences } from "@/kit/values/sentences";
import { clockTime } from "../form/wall-clock";
import { useTellBuyers } from "../useTellBuyers";
import { postponementOf, REMOVE_POSTPONEMENT, toPostponePayload, type PostponementValues } from "./postponement";

type StatusChange =
  | { to: "cancel" | "disclose" | "removePostponed" }
  /** `saved` is what the user's values were typed over, which may be older than the event that shows by now. */
  | { to: "postpone"; values: PostponementValues; saved: PostponementValues }
  | { to: "reinstate"; flagInvalidateResaleInvitations: boolean };

const PATHS: Partial<Record<StatusChange["to"], string>> = { disclose: "disclose-date", removePostponed: "postpone" };

function attributesOf(change: StatusChange): object {
  if (change.to === "postpone") return toPostponePayload(change.values);
  if (change.to === "removePostponed") return REMOVE_POSTPONEMENT;
  const { to: _to, ...attributes } = change;
  return attributes;
}

const showsNewDate = (change: StatusChange): boolean =>
  change.to === "postpone" && !!change.values.postponedStart && change.values.dateVisibility !== "hide";

/** Postpones, cancels or reinstates an event, after asking. */
export function useStatusChange(event: Event, onCalledOff: () => void) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions" });
  const format = useFormat();
  const tellBuyers = useTellBuyers(event.id);

  // Until its new date is shown, the event and its own times keep to the old one.
  const datesToMatch = t("postponeUpdateDatesContent", { email: CLIENT_SUPPORT_EMAIL });
  const hasOwnDeadline = event.flagFundlarkEnabled && event.fundlarkDeadlineMode === "specific_time";
  const ownDates = (hasOwnDeadline || event.venue?.hideUntil || event.reminderEmailDate) && t("postponeUpdateOwnDates");
  const salesEnd =
    event.salesEndDate &&
    !hasPassed(event.salesEndDate, event.timezone) &&
    t("salesEndStays", { date: format.venueTime(event.salesEndDate) });
  const questionsOf = (change: StatusChange): Record<Exclude<StatusChange["to"], "reinstate">, ConfirmRequest> => ({
    cancel: {
      title: t("cancelTitle"),
      message: [t("cancelWarning"), event.flagIsStripeConnected && t("cancelStripeWarning")].filter(Boolean).join("\n"),
      confirmLabel: t("cancelEvent"),
      cancelLabel: t("keepEvent"),
      tone: "danger",
    },
    postpone: {
      title: t(event.flagPostponed ? "updatePostponementTitle" : "postponeTitle"),
      message: sentenceList(
        showsNewDate(change) ? datesToMatch : salesEnd,
        ownDates,
        // Some may have been let in before it was called off, which still holds once its new date is known.
        event.hasSales &&
          beginsBefore({ ...event, flagPostponed: false }, dayAt(event.timezone, -1)) &&
          t("postponeCheckedIn"),
      ),
      confirmLabel: t(event.flagPostponed ? "updatePostponementConfirm" : "postponeConfirm"),
    },
    removePostponed: {
      title: t("removePostponedStatusTitle"),
      message: sentences(
        t(isEventPublished(event) ? "removePostponedContentVisible" : "removePostponedContentHidden"),
        t(isDayUnknown(event) ? "removePostponedOldDate" : "removePostponedNewDate", {
          date: format.venueTime(event.startDate),
        }),
        // While its day was unknown, its sales could be prolonged beyond the old one.
        isDayUnknown(event) && clockTime(event.salesEndDate) > clockTime(event.endDate) && salesEnd,
      ),
      confirmLabel: t("removePostponedStatus"),
    },
    disclose: {
      title: t("discloseEventDateTitle"),
      message: sentenceList(t("discloseWarning"), datesToMatch, ownDates),
      confirmLabel: t("discloseConfirm"),
    },
  });

  return useWrite({
    async write(change: StatusChange, attempt) {
      // A colleague may have moved or postponed it meanwhile, and buyers know that day.
      const { flagPostponed } = event;
      const seen =
        change.to === "postpone"
          ? { ...toPostponePayload(change.saved), startDate: change.saved.startDate, flagPostponed }
          : event;
      await checkUnchanged(eventQuery(event.id), seen, (now) => [postponementOf(now)]);
      return apiClient.post(
        `events/${event.id}/${PATHS[change.to] ?? change.to}/`,
        { data: { attributes: attributesOf(change) } },
        attempt,
      );
    },
    confirm(change) {
      // The dialog of a reinstatement asks by itself.
      if (change.to === "reinstate") return undefined;
      const { message, ...question } = questionsOf(change)[change.to];
      return {
        ...question,
        message: (
          <>
            <DatedEventName event={event} />
            {message}
          </>
        ),
      };
    },
    refreshes: { eventId: event.id },
    onSuccess(_, { to }) {
      if (to === "cancel" || to === "postpone") onCalledOff();
      // They were told that it has no day.
      if (/^(disclose|removePostponed)$/.test(to) && hasGuests(event) && isDayUnknown(event))
        tellBuyers(null, event.startDate ?? "");
    },
    success: (_, { to }) => t(`${to}Success`),
  });
}
