/*
 * Creates or edits a quick-buy link in one dialog; whether a link is passed decides which. The
 * dialog fills the form from the link or the fixed event, and the two groups of fields inside it
 * read and change the shared form state through useForm instead of props. What is sold depends on
 * the event and on the type of target, so changing either of those clears the chosen target.
 * Saving passes both the new and the previously saved values to the service, then refreshes the
 * brand's links.
 */
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { asListed } from "@/kernel/form/as-listed";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { EventField } from "@/kernel/pickers/EventPicker";
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, SelectField, ToggleField } from "@/kit/form/fields";
import { FormControl } from "@/kit/form/FormControl";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { addOnOptionsOf } from "../add-on";
import { getEventCurrencyCodes } from "../event-currencies";
import { useEventAddonsQuery } from "../inventory-queries";
import { TicketField } from "../TicketPicker";
import { useOrderLimitHint } from "../form/useOrderLimitHint";
import { linkValuesOf, type QuickBuyLink, type QuickBuyLinkFormValues } from "./quick-buy-link";
import { linksPath, linksQuery, saveLink } from "./quick-buy-service";

interface Props {
  brandId: string;
  /** The event of a new link, where the page fixes it. */
  eventId?: string;
  /**
   * Without it the dialog creates a new link.
   */
  link?: QuickBuyLink;
  onClose: () => void;
}

export function QuickBuyLinkFormDialog({ brandId, eventId, link, onClose }: Props) {
  const { t } = useTranslation("quickBuyLinks");
  const save = useWrite({
    write: (edit: Record<"values" | "saved", QuickBuyLinkFormValues>, attempt) => saveLink(brandId, edit, attempt),
    refreshes: { path: linksPath(brandId) },
    success: t(link ? "toast.updated" : "toast.created"),
  });
  // Event, type and target are listed together as undivided because a target id means nothing
  // without the other two. When editing, no submit label is given, which leaves the wording to
  // FormDialog.
  return (
    <FormDialog
      title={t(link ? "form.editTitle" : "form.createTitle")}
      submitLabel={link ? undefined : t("list.create")}
      initialValues={linkValuesOf(link, eventId)}
      undivided={[["eventId", "targetType", "targetId"]]}
      now={asListed(linksQuery(brandId, eventId), link, linkValuesOf)}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      <TargetFields brandId={brandId} isEventLocked={!!eventId} />
      <DetailFields />
    </FormDialog>
  );
}

/**
 * With a locked event the picker isn't shown, but eventId is still in the form: the dialog puts it
 * into the initial values.
 */
function TargetFields({ brandId, isEventLocked }: { brandId: string; isEventLocked: boolean }) {
  const { t } = useTranslation("quickBuyLinks");
  const { values, patch } = useForm<QuickBuyLinkFormValues>();
  const { eventId, targetType } = values;
  // A hook can't be called conditionally, so the condition sits in the argument: the event's id is
  // passed only while an add-on is being sold.
  const addOns = useEventAddonsQuery(targetType === "add_on" ? eventId : "");
  // Shared by the ticket and the add-on field. Both write to targetId, so an id left over from one
  // type would otherwise turn up in the other's field. Until an event is chosen the field is
  // disabled and its placeholder asks for one.
  const target = {
    name: "targetId",
    required: t("validation.targetRequired"),
    disabled: !eventId,
    placeholder: t(eventId ? "form.targetPlaceholder" : "form.targetPickEventFirst"),
  };
  // Pressing the type that is already active does nothing, so the chosen target survives. The
  // ticket field is keyed by event, which mounts it afresh when the event changes and drops
  // whatever state it held for the old one. Selling the whole event needs no target, so neither
  // field is shown.
  return (
    <>
      {!isEventLocked && (
        <EventField
          name="eventId"
          label={t("form.event")}
          brandId={brandId}
          required={t("validation.eventRequired")}
          placeholder={t("form.eventPlaceholder")}
          onChange={() => patch({ targetId: "" })}
        />
      )}
      <FormControl label={t("form.sells")}>
        <SegmentedSwitch
          ariaLabel={t("form.sells")}
          isFullWidth
          options={[
            { value: "whole_event", label: t("form.targetTypeWholeEvent") },
            { value: "ticket_type", label: t("form.targetTypeTicket") },
            { value: "add_on", label: t("form.targetTypeAddOn") },
          ]}
          value={targetType}
          onChange={(next) => next !== targetType && patch({ targetType: next, targetId: "" })}
        />
      </FormControl>
      {targetType === "ticket_type" && (
        <TicketField key={eventId} {...target} label={t("form.ticketType")} eventId={eventId} />
      )}
      {targetType === "add_on" && (
        <SelectField
          {...target}
          label={t("form.addOn")}
          isSearchable
          isLoading={addOns.isLoading}
          options={addOnOptionsOf(addOns.data)}
        />
      )}
      {addOns.isLoadingError && <RetryPanel onRetry={addOns.refetch} />}
    </>
  );
}

function DetailFields() {
  const { t } = useTranslation("quickBuyLinks");
  const { eventId, targetType, currency, quantity } = useForm<QuickBuyLinkFormValues>().values;
  // A function that takes the quantity. Its hint is left out for add-ons.
  const limitHint = useOrderLimitHint(eventId);
  // The empty code comes first and stands for the automatic choice. The link's own currency is
  // added in case the event no longer lists it: with GBP and EUR on the event and USD on the link,
  // the options are automatic, GBP, EUR and USD. The set removes repeats.
  const codes = new Set(["", ...getEventCurrencyCodes(useEvent(eventId).data), currency]);
  // The maximum may equal the quantity but not be lower: with a quantity of 4, 4 passes and 3
  // fails. An empty quantity counts as 0, so it sets no lower bound on the maximum.
  return (
    <>
      <TextField name="label" label={t("form.label")} placeholder={t("form.labelPlaceholder")} maxLength={160} />
      <FieldRow>
        <NumberField
          name="quantity"
          label={t("form.quantity")}
          hint={targetType !== "add_on" && limitHint(quantity)}
          placeholder={t("form.quantityPlaceholder")}
          min={1}
        />
        <NumberField
          name="maxQuantity"
          label={t("form.maxQuantity")}
          placeholder={t("form.maxQuantityPlaceholder")}
          min={1}
          check={(most) => most < (quantity ?? 0) && t("validation.maxBelowQuantity")}
        />
        <TextField name="promoCode" label={t("form.promoCode")} />
        <SelectField
          name="currency"
          label={t("form.currency")}
          placeholder={t("form.currencyAuto")}
          options={[...codes].map((value) => ({ value, label: value || t("form.currencyAuto") }))}
        />
      </FieldRow>
      <DateField name="expiresAt" label={t("form.expiresAt")} hint={t("form.expiresAtHint")} withTime isEnd />
      <ToggleField name="active" label={t("form.active")} />
    </>
  );
}
