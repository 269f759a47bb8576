/*
 * Makes a new offer or changes an existing one in a single form dialog. OfferFormDialog works out
 * the initial values, from the offer itself or from the event, hold, template and start details,
 * and VenueFormDialog holds them while the user types. The field groups below share that state
 * through useForm, so they have to be rendered inside the dialog. Choosing a template or a past
 * fee writes into the same values, and submitting passes them to saveOffer with the ids of the
 * offer and the hold.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useReadyText } from "@/kernel/form/useReadyText";
import { cn } from "@/kit/cn";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { Stack } from "@/kit/layout/Stack";
import { Callout } from "@/kit/status/Callout";
import { isValidEmail } from "@/kit/values/email-address";
import { SpaceTakenNotice } from "../calendar/SpaceTakenNotice";
import { VenueOffer, type OfferTemplate, type VenueHold } from "../work/records";
import type { OfferStart } from "../offer-address";
import { useVenueWork, useVenueWrite, VenueFormDialog } from "../work/venue-work";
import { VenueEventField } from "../work/VenueEventPicker";
import { VenueSpaceField } from "../spaces/VenueSpacePicker";
import { DealFields, PaymentFields, ShowFields, WordingFields } from "./deal-fields";
import { FeeHistoryPanel } from "./FeeHistoryPanel";
import { HoldStaysNotice } from "./HoldStaysNotice";
import {
  applyOfferSource,
  DEAL,
  emptyOffer,
  lastDayAfterMove,
  offerValuesFromHold,
  offerValuesOf,
  type OfferFormValues,
} from "./offer-form";
import { isAgreed, isOpen, saveOffer, templatesQuery, type SavedOffer } from "./offers";
import { ToCheckNotice } from "./ToCheckNotice";

/**
 * With an offer, the values come from it alone, and hold, template and start have no part in them.
 */
interface OfferFormDialogProps {
  /** The offer that is changed; without it, one is made. */
  offer?: VenueOffer;
  /** The hold that the new offer is made from. */
  hold?: VenueHold;
  /** The template that the new offer starts from. */
  template?: OfferTemplate;
  /** What the event knows of the performer. */
  start?: OfferStart;
  /**
   * Called with the saved offer, and skipped when the save returns nothing.
   */
  onSaved?: (offer: VenueOffer) => void;
  onClose: () => void;
}

/**
 * The templateId comes last so that it replaces whatever id the applied values carry.
 */
const fromTemplate = (template: OfferTemplate, values: OfferFormValues): OfferFormValues => ({
  ...applyOfferSource(template, values),
  templateId: template.id,
});

/**
 * The set of fields is fixed when the dialog mounts, whereas the callouts follow the offer's
 * current state. So a form opened before acceptance keeps its deal fields and gains a warning once
 * the offer is agreed.
 */
export function OfferFormDialog({ offer, hold, template, start, onSaved, onClose }: OfferFormDialogProps) {
  const { t } = useTranslation("venueOps", { keyPrefix: "offers.form" });
  const { t: ofTerms } = useTranslation("venueOps", { keyPrefix: "offers.terms" });
  // Outside an event the id is an empty text, which the form takes as its starting value.
  const { brandId, eventId = "" } = useVenueWork();
  const { currency } = useOpenBrand();
  // Later spreads win: a hold's values replace the event and the brand's currency where it has
  // them, and start replaces the hold's. An unknown currency is left out, so that it doesn't
  // overwrite the one in emptyOffer.
  const fresh = {
    ...emptyOffer,
    eventId,
    ...(currency && { currency }),
    ...(hold && offerValuesFromHold(hold)),
    ...start,
  };
  const save = useVenueWrite({
    isLetter: true,
    // The attempt comes from useVenueWrite and has to be handed on to saveOffer.
    write: (draft: SavedOffer, attempt) => saveOffer(brandId, draft, attempt),
    success: t(offer ? "saved" : "created"),
  });
  // What was agreed has its own dialog, which keeps to what both sides have talked over. The fields stay while they are
  // filled in, also where a colleague marks the offer as accepted meanwhile.
  const [hasDeal] = useState(!offer || !isAgreed(offer));
  // Drafts count as open too, so they are excluded by name; the callout is meant for offers past
  // that stage.
  const isSent = !!offer && isOpen(offer) && offer.status !== "draft";
  // A template is laid over the fresh values, so it can build on the hold and the event. An
  // existing offer then replaces the result altogether.
  let initialValues = template ? fromTemplate(template, fresh) : fresh;
  if (offer) initialValues = offerValuesOf(offer);
  // In a wide container the fee history takes the right column over both rows, with the main
  // fields and the further fields stacked on the left. In a narrow one it falls between the two,
  // following the order of the markup. The last day is compared with the first as text, which
  // relies on day texts that sort by date; if either is empty, the check passes.
  return (
    <VenueFormDialog
      size={hasDeal ? "xl" : "lg"}
      title={t(offer ? "editTitle" : "title")}
      submitLabel={offer ? undefined : t("submit")}
      draftPlace={offer && `offer/${offer.id}`}
      initialValues={initialValues}
      valuesOf={(copy) => offerValuesOf(parse(VenueOffer, copy))}
      undivided={[DEAL]}
      validate={({ showDate, showEndDate }) => ({
        showEndDate: showDate && showEndDate && showEndDate < showDate && t("errors.dateOrder"),
      })}
      onSubmit={async (values) => {
        // A failed write that yields nothing leaves onSaved uncalled. The hold's id is sent along,
        // so that the new offer can be tied to it.
        const saved = await save({ values, offerId: offer?.id, holdId: hold?.id });
        if (saved) onSaved?.(saved);
      }}
      onClose={onClose}
    >
      {isSent && <Callout>{t("sentAlready")}</Callout>}
      {hasDeal && offer && isAgreed(offer) && <Callout iconName="warning">{ofTerms("intro")}</Callout>}
      <div className="tw:@container">
        <div
          className={cn(
            "tw:grid tw:items-start tw:gap-x-6 tw:gap-y-4",
            hasDeal && "tw:@3xl:grid-cols-[minmax(0,1fr)_minmax(0,360px)] tw:@3xl:grid-rows-[auto_1fr]",
          )}
        >
          <MainFields offer={offer} holdId={hold?.id ?? offer?.holdId} hasDeal={hasDeal} />
          <div className="tw:@3xl:row-span-2 tw:empty:hidden">{hasDeal && <PastFees ownId={offer?.id} />}</div>
          <FurtherFields hasDeal={hasDeal} />
        </div>
      </div>
    </VenueFormDialog>
  );
}

interface MainFieldsProps {
  /**
   * Undefined for a new offer, which gets the template choice where an existing one gets the
   * notice about its hold.
   */
  offer: VenueOffer | undefined;
  /**
   * The hold that the offer is being made from, or else the one that the existing offer names.
   */
  holdId: string | null | undefined;
  /**
   * False for an offer that was already agreed at opening: its deal, show, payment and expiry
   * fields are left out.
   */
  hasDeal: boolean;
}

/**
 * The performer hint appears once the typed name differs from that of an agreed offer.
 */
function MainFields({ offer, holdId, hasDeal }: MainFieldsProps) {
  const { t } = useTranslation("venueOps", { keyPrefix: "offers.form" });
  const { brandId } = useVenueWork();
  // Moving the first day patches both days in one step. The values still hold the former first day
  // then, which lastDayAfterMove needs next to the new one.
  const { values, patch } = useForm<OfferFormValues>();
  return (
    <Stack>
      <TextField
        name="performer"
        label={t("performer")}
        required={t("errors.performer")}
        hint={
          offer &&
          isAgreed(offer) &&
          values.performer !== offer.performerName &&
          t("dealStays", { name: offer.performerName })
        }
        isFirst
      />
      <FieldRow>
        <VenueSpaceField name="spaceId" label={t("space")} />
        <VenueEventField name="eventId" label={t("event")} />
        <DateField
          name="showDate"
          label={t("showDate")}
          onChange={(first) =>
            patch({ showDate: first, showEndDate: lastDayAfterMove(values.showEndDate, values.showDate, first) })
          }
        />
        <DateField name="showEndDate" label={t("showEndDate")} hint={t("showEndDateHint")} />
      </FieldRow>
      <SpaceTakenNotice
        isOpen
        brandId={brandId}
        spaceId={values.spaceId}
        firstDay={values.showDate}
        lastDay={values.showEndDate}
        name={values.performer}
        eventId={values.eventId}
        holdId={holdId}
      />
      {offer ? <HoldStaysNotice offer={offer} /> : <TemplateField />}
      {hasDeal && <DealFields />}
      <ToCheckNotice />
    </Stack>
  );
}

/**
 * The wording, agent and notes stay editable for an agreed offer; the parts that belong to the
 * deal depend on hasDeal.
 */
function FurtherFields({ hasDeal }: { hasDeal: boolean }) {
  const { t } = useTranslation("venueOps", { keyPrefix: "offers.form" });
  const { t: common } = useTranslation();
  return (
    <Stack className="tw:@3xl:col-start-1">
      {hasDeal && (
        <>
          <DisclosurePanel title={t("parts.show")}>
            <ShowFields />
          </DisclosurePanel>
          <DisclosurePanel title={t("parts.payment")}>
            <PaymentFields />
          </DisclosurePanel>
        </>
      )}
      <DisclosurePanel title={t("parts.wording")}>
        <WordingFields />
      </DisclosurePanel>
      <FieldRow>
        <TextField name="agentName" label={t("agentName")} />
        <TextField
          name="agentEmail"
          type="email"
          label={t("agentEmail")}
          hint={hasDeal && t("agentEmailHint")}
          check={(email) => !isValidEmail(email.trim()) && common("invalidEmail")}
        />
        {hasDeal && <DateField name="expiresOn" label={t("expiresOn")} hint={t("expiresOnHint")} />}
      </FieldRow>
      <TextAreaField name="notes" label={t("notes")} hint={t("notesHint")} rows={2} />
    </Stack>
  );
}

/** Choosing a template fills in its terms. */
function TemplateField() {
  const { t } = useTranslation("venueOps", { keyPrefix: "offers.form" });
  // Defaults to an empty list, so the field stays away while the templates load and when there are
  // none.
  const { data: templates = [] } = useQuery(templatesQuery(useVenueWork().brandId));
  const { values } = useForm<OfferFormValues>();
  // Terms are filled in through put instead of patch, and undo has to be rendered for the user to
  // be able to take them back.
  const { put, undo } = useReadyText<OfferFormValues>();
  if (!templates.length) return null;
  return (
    <>
      <SelectField
        name="templateId"
        label={t("template")}
        placeholder={t("noTemplate")}
        isClearable
        options={templates.map(({ id, name }) => ({ value: id, label: name }))}
        onChange={(id) => {
          // Clearing the choice finds no template, so terms filled in earlier stay as they are. On
          // a match, values is from the render before the choice, so its templateId is still the
          // former one.
          const chosen = templates.find((template) => template.id === id);
          if (chosen) put(fromTemplate(chosen, values), { templateId: values.templateId });
        }}
      />
      {undo}
    </>
  );
}

/**
 * Looks up earlier fees for the performer as typed. The offer's own id is passed as the exception,
 * so that it isn't compared with itself.
 */
function PastFees({ ownId }: { ownId?: string }) {
  const { t } = useTranslation("venueOps", { keyPrefix: "offers.form" });
  const { values } = useForm<OfferFormValues>();
  const { put, undo } = useReadyText<OfferFormValues>();
  // The guarantee and ticket price are held in cents, so they go into the query, and the chosen
  // guarantee back into the form, without conversion.
  const { performer, currency, spaceId, capacity, guarantee, ticketPrice } = values;
  // A name of spaces counts as empty. The hint that takes the panel's place is hidden on small
  // screens.
  if (!performer.trim()) return <p className="tw:text-ink-soft tw:max-lg:hidden">{t("pastFeesHint")}</p>;
  return (
    <Stack>
      <FeeHistoryPanel
        query={{
          performer,
          currency,
          spaceId,
          capacity,
          guaranteeCents: guarantee,
          ticketPriceCents: ticketPrice,
          exceptOfferId: ownId,
        }}
        onUseGuarantee={(cents) => put({ guarantee: cents })}
        onReuse={(last) => put(applyOfferSource(last, values))}
      />
      {undo}
    </Stack>
  );
}
