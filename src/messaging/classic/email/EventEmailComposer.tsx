/*
 * Composes an email about one event and sends it at once, at a later time, or as a test to a
 * single address. The chosen audience decides which recipient field is shown. On submit, time-slot
 * filters are first turned into ticket ids; then `send` asks for a review, except for a test, and
 * posts the email. Review and request both derive their recipients from the draft through
 * `attributesOf`, so the user agrees to what is sent.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import type { Event } from "@/kernel/events/event";
import { hasPassed } from "@/kernel/events/event-time";
import { useDistinctName } from "@/kernel/events/namesakes";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { CheckboxField, DateField, SelectField, TagsField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { isValidEmail } from "@/kit/values/email-address";
import { messagingModalWalkthrough } from "@/kit/walkthrough/definitions/messaging";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { ticketTypesQuery } from "@/tickets/inventory-queries";
import { TicketsField } from "@/tickets/TicketPicker";
import { AddOnHoldersField } from "../AddOnHoldersField";
import { ChosenAudience } from "../ChosenAudience";
import { EmailBodyField } from "../EmailBodyField";
import { useMessagingWindow } from "../useMessagingWindow";
import { attributesOf, AUDIENCES, draftOf, goesLater, hasText, matchingSlotIds } from "./email-draft";
import type { EmailAttributes, EmailAudienceType, EmailDraft } from "./email-draft";
import { EmailReview } from "./EmailReview";
import { TemplateButtons } from "./TemplateButtons";
import { slotsOf, TimeSlotTicketFilter } from "./TimeSlotTicketFilter";

export interface EventEmailComposerProps {
  event: Event;
  /**
   * These have the shape of the request, not of the form; `draftOf` turns them into a draft and is
   * given a default subject and the user's own address for tests.
   */
  initialValues?: EmailAttributes;
  /** Not for a test. */
  onSent?: () => void;
  onClose: () => void;
}

/** The least time between scheduling and sending. */
const LEAD_MS = 15 * 60_000;

export function EventEmailComposer({ event, initialValues = {}, onSent, onClose }: EventEmailComposerProps) {
  const { t } = useTranslation("events", { keyPrefix: "emailTicketHolders" });
  const { t: schedule } = useTranslation("events", { keyPrefix: "scheduleEmail" });
  const { t: common } = useTranslation();
  const format = useFormat();
  const { user } = useFrameNavigation().viewer;
  const { isClosed, notice } = useMessagingWindow(event);
  const { anchors } = messagingModalWalkthrough;
  useWalkthrough(messagingModalWalkthrough);

  // Until the ticket types have loaded there are no slots, so the plain ticket picker is shown
  // first and may give way to the slot filter.
  const types = useQuery(ticketTypesQuery(event.id));
  // Tickets that the caller chose are shown as they are, which filters can't always say.
  const slots = initialValues.toSelected?.length ? [] : slotsOf(types.data ?? []);
  // The first item of each audience's entry is its translation key. "all" has a second wording for
  // events without RSVP customers.
  const labelOf = (audience: EmailAudienceType) =>
    t(audience === "all" && !event.hasRsvpCustomer ? "audienceAllNoRsvp" : AUDIENCES[audience][0]);
  // The submit button and the review's confirm button both take their words from here, so they
  // can't disagree about sending now or later.
  const actionOf = (draft: EmailDraft) => (goesLater(draft) ? schedule("schedule") : t("sendEmail"));

  function reviewOf(draft: EmailDraft) {
    // The same conversion as in the write below. Reading recipients straight from the draft could
    // show some that the request doesn't contain.
    const { toSelected, toSelectedAddonHolders, specificEmailAddresses } = attributesOf(draft);
    const audience = (
      <ChosenAudience
        eventId={event.id}
        label={labelOf(draft.audience)}
        ticketIds={toSelected}
        addOnIds={toSelectedAddonHolders}
        emails={specificEmailAddresses}
      />
    );
    const facts: [string, ReactNode][] = [
      [t("reviewAudiencePrefix"), audience],
      [t("reviewSubjectPrefix"), draft.subject],
    ];
    // The time is listed just for a scheduled email; one that goes at once has two facts, audience
    // and subject.
    if (goesLater(draft)) facts.push([schedule("emailWillBeSent"), format.venueTime(draft.scheduleDate)]);
    return {
      title: t("modalReviewTitle"),
      message: <EmailReview question={t("confirmMessageToTicketHolders")} facts={facts} body={draft.body} />,
      confirmLabel: actionOf(draft),
    };
  }

  const send = useWrite({
    write(draft: EmailDraft, attempt) {
      const relationships = { event: { data: { type: "event", id: event.id } } };
      const data = { type: "email", attributes: attributesOf(draft), relationships };
      return apiClient.post("messaging/send_email", { data }, attempt);
    },
    // Event and draft together identify an email, so repeating an unchanged draft is the same
    // sending, and an edit makes it a new one.
    once: (draft) => [event.id, draft],
    // Without a question the write goes ahead at once, so a test skips the review.
    confirm: (draft) => (draft.audience === "test" ? undefined : reviewOf(draft)),
    refreshes: { path: `events/${event.id}/relationships`, brandId: event.owner.id },
    // A test must not count as sent for the caller, which may close or move on when told so.
    onSuccess: (_, { audience }) => audience !== "test" && onSent?.(),
    success(_, draft) {
      if (draft.audience === "test") return t("testSentTo", { email: draft.toTestEmail });
      return goesLater(draft) ? t("scheduled") : t("sent");
    },
  });

  // Reports the first bad address. With "nope" and "x" among the tags, the message names "nope";
  // "x" is named once that is corrected. When all are valid, `find` gives undefined, which means
  // no error.
  function checkAddresses(addresses: string[]) {
    const email = addresses.find((address) => !isValidEmail(address));
    return email && t("errorInvalidEmailAddress", { email });
  }

  const required = t("errorRequired");
  const name = useDistinctName(event);
  // Fields for recipients are mounted according to the audience, so each one's checks apply while
  // it is shown. The same goes for the date, which a test doesn't offer. Its check compares with
  // the present plus the 15-minute lead: at 09:50 the limit is 10:05, so 10:00 is refused and
  // 10:10 is accepted. As in the brand's form, the body is also checked for actual text.
  return (
    <FormDialog
      size="lg"
      title={common("quickActions.modalTitleWithName", { title: t("sendEmail"), name })}
      submitLabel={(draft) => <span data-walkthrough={anchors.send}>{actionOf(draft)}</span>}
      isSubmitDisabled={isClosed}
      initialValues={draftOf(initialValues, {
        subject: t("defaultSubject", { eventName: event.displayName }),
        testAddress: user.email,
      })}
      onSubmit={(draft, { keepEditing }) => {
        // Asked for before sending, so that the dialog stays open after a test and the same draft
        // can be corrected or sent to its real audience.
        if (draft.audience === "test") keepEditing();
        // The filters are resolved to ticket ids here, ahead of `send`, so the review, the repeat
        // key and the request all work with the same ids. Resolving them in the write would leave
        // the review without them. An event without slots, or a caller's own ticket choice, keeps
        // the draft as it is.
        return send(slots.length ? { ...draft, toSelected: matchingSlotIds(slots, draft.slotFilters) } : draft);
      }}
      onClose={onClose}
    >
      {({ values: { audience } }) => (
        <>
          {notice}
          <TemplateButtons origin={{ type: "events", id: event.id }} brandId={event.owner.id} />
          <SelectField
            name="audience"
            label={t("labelAudience")}
            options={(Object.keys(AUDIENCES) as EmailAudienceType[]).map((value) => ({ value, label: labelOf(value) }))}
          />
          {audience === "test" && (
            <TextField
              id="scroll-to-email-test-address"
              name="toTestEmail"
              type="email"
              label={t("labelSendTestTo")}
              required={required}
              check={(address) => !isValidEmail(address.trim()) && t("errorInvalidEmail")}
            />
          )}
          {audience === "specific_email_holders" && (
            <TagsField
              allowSpaces={false}
              id="scroll-to-email-specific-addresses"
              name="specificEmailAddresses"
              label={t("labelEmailAddresses")}
              placeholder={t("placeholderAddEmail")}
              required={required}
              check={checkAddresses}
            />
          )}
          {audience === "ticket_holders" && (
            <div id="scroll-to-email-ticket-types">
              {slots.length ? (
                <TimeSlotTicketFilter slots={slots} />
              ) : (
                <TicketsField
                  name="toSelected"
                  label={t("labelSelectTicketTypes")}
                  eventId={event.id}
                  withTables
                  required={required}
                />
              )}
            </div>
          )}
          {audience === "add_on_holders" && <AddOnHoldersField name="toSelectedAddonHolders" eventId={event.id} />}
          <TextField id="scroll-to-email-subject" name="subject" label={t("labelSubject")} required={required} />
          <CheckboxField
            id="scroll-to-email-marketing-disclaimer"
            name="marketingDisclaimer"
            label={t("marketingDisclaimerText")}
            required={required}
          />
          <div id="scroll-to-email-body">
            <EmailBodyField
              id="event-messaging-compose-email-body"
              name="body"
              label={t("labelMessage")}
              required={required}
              check={(body) => !hasText(body) && required}
            />
          </div>
          {audience !== "test" && (
            <ToggleField name="isScheduled" label={schedule("scheduleEmail")}>
              <DateField
                name="scheduleDate"
                label={schedule("emailWillBeSent")}
                hint={schedule("timezoneTimingHint")}
                withTime
                usualTime="10:00"
                required={required}
                check={(date) =>
                  hasPassed(date, event.timezone, Date.now() + LEAD_MS) && schedule("futureDateRequired")
                }
              />
            </ToggleField>
          )}
          {send.dialog}
        </>
      )}
    </FormDialog>
  );
}
