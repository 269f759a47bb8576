/*
 * Shows the form that creates or edits an auction of the open event, and saves it. The given
 * auction, or its absence, decides the texts, the starting values, whether the link follows the
 * name and whether the walkthrough runs. Values pass through `auctionProblems` for validation and
 * `toAuctionInput` for saving, both with the event's currency, so money is judged and sent by the
 * same rules. A link that is already taken comes back from the server as an error on its field.
 */
import { useTranslation } from "react-i18next";
import { failureCode, failureMessage, ShownFailure } from "@/kernel/api/failures";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { useWrite } from "@/kernel/form/useWrite";
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { cleanTypedSlug, slugify } from "@/kit/values/slug";
import { eventAuctionsFormWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { TicketField } from "../TicketPicker";
import { auctionProblems, auctionValuesOf, toAuctionInput, type AuctionFormValues, type EventAuction } from "./auction";
import { auctionsPath, saveAuction } from "./auction-service";

/**
 * Limits both the number that can be entered and the ticket fields drawn for it. Without the
 * second use, typing 9000 would render 9000 pickers before validation could object.
 */
const MOST_ITEMS = 50;

/**
 * The auction's own zone comes first, so it can be shown even if the browser doesn't list it, and
 * UTC is added for the same reason. The Set removes repeats: an own zone of "UTC" appears once.
 * Only the label loses its underscores, as in "America/New York"; the value stays
 * "America/New_York".
 */
const zoneOptions = (own: string) =>
  [...new Set([own, "UTC", ...Intl.supportedValuesOf("timeZone")])].map((value) => ({
    value,
    label: value.replaceAll("_", " "),
  }));

export function AuctionFormDialog({ auction, onClose }: { auction?: EventAuction; onClose: () => void }) {
  const { t } = useTranslation("eventAuctions", { keyPrefix: "form" });
  // A second translator, because the one above looks up its keys under `form`.
  const { t: common } = useTranslation("common");
  const event = useOpenEvent();
  const currency = event.currency?.currency ?? "";
  // Times need a zone to be read in, so an event without one falls back to UTC.
  const initialValues = auctionValuesOf(auction, currency, event.timezone || "UTC");
  const save = useWrite({
    // An auction without an id is created, one with an id is updated. `attempt` comes from
    // `useWrite` and is handed through to the service.
    write: (values: AuctionFormValues, attempt) =>
      saveAuction(event.id, auction?.id, toAuctionInput(values, currency), attempt).catch((cause: unknown) => {
        // Other failures are thrown on unchanged, so that `useWrite` can still recognise
        // `version_conflict` and show the text for it below.
        if (failureCode(cause) !== "slug_taken") throw cause;
        // Names `urlName` as the field at fault, so the message belongs to the input that has to
        // change. The original failure is kept as the cause.
        throw new ShownFailure(failureMessage(cause, t("errors.slugTaken")), { field: "urlName", cause });
      }),
    refreshes: { path: auctionsPath(event.id) },
    success: t(auction ? "toast.updated" : "toast.created"),
    failure: { version_conflict: t("errors.staleKeepDraft") },
  });
  // `auctionProblems` gives a key per field, not a text; each is looked up under `errors` here. No
  // problems give an empty object.
  const validate = (values: AuctionFormValues) =>
    Object.fromEntries(
      Object.entries(auctionProblems(values, currency)).map(([name, key]) => [name, t(`errors.${key}`)]),
    );
  const required = t("errors.required");
  // Runs only for a new auction; someone who edits one has been through the form.
  useWalkthrough(eventAuctionsFormWalkthrough, { enabled: !auction });

  // While creating, the link follows the name until the user changes it. `values.name` still holds
  // the old name when the handler runs: if the link equals its slug, it is replaced by the slug of
  // the new name, otherwise it was typed by hand and stays. An existing auction's link never
  // follows, as it may be shared already. One ticket field is drawn per item, named
  // `ticketTypeIds.0` onwards: 3 items give three, and an empty count still gives one.
  return (
    <FormDialog
      title={t(auction ? "editTitle" : "createTitle")}
      size="lg"
      draftPlace={auction && `auction/${auction.id}`}
      initialValues={initialValues}
      validate={validate}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values, set }) => (
        <>
          {!!auction?.bidCount && <Callout>{t("biddersNotTold")}</Callout>}
          <FieldRow data-walkthrough="event-auctions-form-name">
            <TextField
              name="name"
              label={t("name")}
              required={required}
              maxLength={160}
              isFirst
              onChange={(name) => !auction && values.urlName === slugify(values.name) && set("urlName", slugify(name))}
            />
            <TextField
              name="urlName"
              label={t("urlName")}
              hint={auction && values.urlName !== auction.urlName ? common("linkChanged") : t("urlNameHint")}
              required={required}
              clean={cleanTypedSlug}
            />
          </FieldRow>
          <TextAreaField name="description" label={t("description")} />
          <FieldRow data-walkthrough="event-auctions-form-schedule" className="tw:lg:grid-cols-3">
            <DateField name="startDate" label={t("startDate")} required={required} withTime />
            <DateField
              name="endDate"
              label={t("endDate")}
              required={required}
              withTime
              isEnd
              usualDay={values.startDate}
              wholeEnd={event.endDate}
            />
            <SelectField
              name="timezone"
              label={t("timezone")}
              required={required}
              isSearchable
              options={zoneOptions(initialValues.timezone)}
            />
          </FieldRow>
          <FieldRow data-walkthrough="event-auctions-form-bids" className="tw:sm:grid-cols-3">
            <MoneyField name="minimumBid" label={t("minimumBid")} currency={currency} required={required} />
            <MoneyField name="bidIncrement" label={t("bidIncrement")} currency={currency} required={required} />
            <MoneyField name="reserve" label={t("reserve")} hint={t("reserveHint")} currency={currency} />
          </FieldRow>
          <FieldRow data-walkthrough="event-auctions-form-ticket">
            <NumberField
              name="numItems"
              label={t("numItems")}
              hint={t("numItemsHint")}
              required={required}
              min={1}
              max={MOST_ITEMS}
            />
            <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
              {Array.from({ length: Math.min(values.numItems || 1, MOST_ITEMS) }, (_, item) => (
                <TicketField
                  key={item}
                  name={`ticketTypeIds.${item}`}
                  label={t("item", { number: item + 1 })}
                  eventId={event.id}
                  required={t("errors.itemType")}
                />
              ))}
            </div>
          </FieldRow>
          <ToggleField name="enabled" label={t("enabled")} />
          <ToggleField name="hideOnEventPage" label={t("hideOnEventPage")} />
        </>
      )}
    </FormDialog>
  );
}
