/*
 * Asks for an event and, if wanted, one of its agreed offers, and starts a settlement from them.
 * The form holds both ids; the offer field reads the chosen event from it and loads the offers to
 * pick from, so another event empties the offer. After a successful write, the caller gets the new
 * settlement or the user is led to it.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { agreedOffersQuery, unansweredOffersQuery } from "../offers/offers";
import type { VenueSettlement } from "../work/records";
import { useVenueWork, useVenueWrite, VenueFormDialog } from "../work/venue-work";
import { VenueEventField } from "../work/VenueEventPicker";
import { startSettlement, type NewSettlement } from "./settlements";

interface NewSettlementDialogProps {
  /** The event that is to be settled, and the offer, where the user comes from one. */
  eventId?: string;
  /**
   * Fits only together with the event it belongs to, as the choices are loaded for that event.
   */
  offerId?: string;
  /** In place of leading to the new settlement. */
  onCreated?: (settlement: VenueSettlement) => void;
  onClose: () => void;
}

/**
 * Both ids default to an empty string, which stands for nothing chosen: without an event the form
 * can't be sent, without an offer it can.
 */
export function NewSettlementDialog({ eventId = "", offerId = "", onCreated, onClose }: NewSettlementDialogProps) {
  const { t } = useTranslation("venueOps", { keyPrefix: "settlements" });
  const { brandId } = useVenueWork();
  const goOn = useGoOn();
  const start = useVenueWrite({
    write: (wanted: NewSettlement, attempt) => startSettlement(brandId, wanted, attempt),
    success: t("created"),
  });
  return (
    <VenueFormDialog
      title={t("new.title")}
      submitLabel={t("new.submit")}
      isSubmitDisabled={(values) => !values.eventId}
      draftName={false}
      initialValues={{ eventId, offerId }}
      onSubmit={async (values) => {
        // If this rejects, neither of the two ways on is taken.
        const made = await start(values);
        if (onCreated) onCreated(made);
        else await goOn(`/brand/${brandId}/event-operations/settlements?settlement=${made.id}`);
      }}
      onClose={onClose}
    >
      {({ set }) => (
        <>
          <p>{t("new.intro")}</p>
          <VenueEventField
            name="eventId"
            required
            noneLabel={t("new.chooseEvent")}
            onChange={() => set("offerId", "")}
          />
          <OfferField />
          <Callout>{t("new.sources")}</Callout>
        </>
      )}
    </VenueFormDialog>
  );
}

/**
 * Has to be rendered inside the form, as it takes the event from the form's values.
 */
function OfferField() {
  const { t } = useTranslation("venueOps", { keyPrefix: "settlements.new" });
  const { eventId } = useForm<NewSettlement>().values;
  const { brandId } = useVenueWork();
  const { data = [], isLoading } = useQuery({ ...agreedOffersQuery(brandId, eventId), enabled: !!eventId });
  const unanswered = useQuery({ ...unansweredOffersQuery(brandId, eventId), enabled: !!eventId }).data ?? [];
  const { and } = useFormat();
  // A query that isn't enabled can still hand out cached data, so without an event the list is
  // emptied here.
  const offers = eventId ? data : [];
  const isCounted = (name: string) => offers.some(({ performerName }) => performerName === name);
  // Compared by name, as a performer may have several offers: with A, A and B unanswered and B
  // agreed as well, only A is named, and only once.
  const uncounted = new Set(unanswered.map(({ performerName }) => performerName).filter((name) => !isCounted(name)));
  return (
    <>
      <SelectField
        name="offerId"
        label={t("offer")}
        hint={t("offerHint")}
        isLoading={isLoading}
        options={[
          { value: "", label: t("noOffer") },
          ...offers.map(({ id, performerName }) => ({ value: id, label: performerName })),
        ]}
      />
      {uncounted.size > 0 && <Callout iconName="warning">{t("unanswered", { names: and([...uncounted]) })}</Callout>}
    </>
  );
}
