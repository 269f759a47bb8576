/*
 * Issues gift certificates of one type to typed or uploaded recipients. On submit the form's
 * values are turned into recipients, the issued list is checked once more, and then a single
 * request carries the whole list. The issued list loaded here is shared by three steps: it tells
 * the recipient fields who holds a certificate, it is the state the check compares with, and its
 * length goes into the key of the write. Whether the chosen type has a ticket group decides which
 * worth is asked for and sent.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { isEventCancelled, isEventPast } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField, TextAreaField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { emailTemplatesQuery, useEventEmailTemplatesQuery } from "@/messaging/email-template-service";
import { issuedBefore } from "../issued-before";
import { RecipientFields } from "../recipients/RecipientFields";
import { holderOf, NO_RECIPIENTS, recipientsOf } from "../recipients/recipients";
import { giftCardsPath, ISSUE_GIFT_CARD, issuedGiftCardsQuery, type GiftCardType } from "./gift-cards";
import { useGiftCardWords } from "./useGiftCardWords";

export function IssueGiftCardsDialog({ types, onClose }: { types: GiftCardType[]; onClose: () => void }) {
  const { t } = useTranslation("events", { keyPrefix: "giftCard" });
  const { eventId, money, worthOf } = useGiftCardWords();
  // An empty list stands in until the query has data, so nobody counts as a holder before then.
  const issued = useQuery(issuedGiftCardsQuery(eventId)).data ?? [];
  const templates = useEventEmailTemplatesQuery(eventId);
  const event = useOpenEvent();
  const brandId = event.owner.id;
  // An event's admin may have no role on its brand, and then chooses among the event's own.
  const ofBrand = useQuery({ ...emailTemplatesQuery({ type: "brand", id: brandId }), enabled: !!brandId });
  // The brand's templates are offered if enabled, the event's own without that test. Either list
  // may arrive later than the other, and the choice grows with it.
  const offered = [...(templates.data ?? []), ...(ofBrand.data ?? []).filter(({ enabled }) => enabled)];
  // The first match wins: an event both cancelled and over reads "eventCancelled". With neither,
  // this is false and no callout is drawn.
  const caution = (isEventCancelled(event) && "eventCancelled") || (isEventPast(event) && "eventOver");
  // A lone type is chosen from the start. With two or more the id begins empty, which keeps the
  // choice of amounts disabled until a type is picked.
  const blank = {
    ...NO_RECIPIENTS,
    giftCardId: types.length === 1 ? types[0]!.id : "",
    amount: "",
    quantity: 1,
    emailTemplateId: "",
    note: "",
  };
  // Undefined while no type is chosen. The callers allow for that, and the form then shows the
  // amount field with no options.
  const cardOf = ({ giftCardId }: typeof blank) => types.find(({ id }) => id === giftCardId);
  const issue = useWrite({
    async write(values: typeof blank, attempt) {
      const { giftCardId, amount, quantity, emailTemplateId, note } = values;
      // The check below asks about these recipients alone, so a certificate issued meanwhile to
      // somebody outside this list leaves its answer as it was.
      const recipients = recipientsOf(values);
      // A colleague may have issued the same list since.
      await checkUnchanged(issuedGiftCardsQuery(eventId), issued, (now) => [
        issuedBefore(recipients, holderOf, now.map(holderOf)),
      ]);
      // Just the worth of the chosen kind is sent. A type with a ticket group and quantity 2 gives
      // { quantity: 2 }, while the amount "35.5" gives { amount: 35.5 }, a number in major units.
      const worth = cardOf(values)?.ticketGroupId ? { quantity } : { amount: Number(amount) };
      return ISSUE_GIFT_CARD(
        eventId,
        { giftCardId, ...worth, emailTemplateId: emailTemplateId || null, note, recipients },
        attempt,
      );
    },
    // The same values make another key once the issued list has grown, say from 3 to 4 rows.
    once: (values) => [eventId, values, issued.length],
    refreshes: { path: giftCardsPath(eventId) },
    // Counts recipients, not tickets: one person given 3 tickets reads as 1.
    success: (_, values) => t("issuedCount", { count: recipientsOf(values).length }),
  });

  return (
    <FormDialog
      title={t("issueGiftCertificates")}
      submitLabel={({ recipients_mode }) =>
        t(recipients_mode === "csv" ? "issueGiftCertificates" : "issueGiftCertificate")
      }
      initialValues={blank}
      onSubmit={issue}
      onClose={onClose}
    >
      {({ values, set }) => (
        <>
          {caution && <Callout iconName="warning">{t(caution)}</Callout>}
          <FieldRow>
            <SelectField
              name="giftCardId"
              label={t("certificateType")}
              options={types.map((card) => ({ value: card.id, label: worthOf(card) }))}
              required
              onChange={() => set("amount", "")}
            />
            {cardOf(values)?.ticketGroupId ? (
              <NumberField name="quantity" label={t("numberOfTickets")} min={1} required />
            ) : (
              <SelectField
                name="amount"
                label={t("certificateAmounts")}
                options={(cardOf(values)?.amount ?? []).map((value) => ({ value, label: money(value) }))}
                disabled={!values.giftCardId}
                required
              />
            )}
          </FieldRow>
          <RecipientFields emptyText={t("noCsvUploadedYet")} holders={issued} />
          <SelectField
            name="emailTemplateId"
            label={t("emailTemplates")}
            placeholder={t("standardEmail")}
            hint={
              <Link className="tw:link" to={`/event/${eventId}/email-templates/classic`} target="_blank">
                {t("addNewTemplate")}
              </Link>
            }
            isClearable
            isLoading={templates.isLoading}
            options={offered.map(({ id, name }) => ({ value: id, label: name }))}
          />
          <TextAreaField name="note" label={t("note")} rows={2} />
        </>
      )}
    </FormDialog>
  );
}
