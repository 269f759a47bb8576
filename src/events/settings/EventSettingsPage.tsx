/*
 * Puts the event's settings into one form with one save bar, spread over many cards. The open
 * event gives the initial values; on submit, the changed values are turned into attributes and
 * saved, and the event is refreshed. Roles, the domain and the brand's tracking codes decide which
 * cards appear and what is checked. Some cards get the event's id as well, since what they show
 * isn't part of these values.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { readRecord } from "@/kernel/api/loose-values";
import { eventBrandQuery } from "@/kernel/brands/brand-service";
import { hasGuests, normalizeEventResource } from "@/kernel/events/event";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Form } from "@/kernel/form/Form";
import { layOver } from "@/kernel/form/form-values";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { useMay } from "@/kernel/roles/useMay";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { eventSettingsWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useIsVlDomain } from "../form/form-config";
import { useTellOfAge } from "../useTellBuyers";
import { AgreementCard } from "./agreement/AgreementCard";
import { AccessCard } from "./cards/AccessCard";
import { ListingCard, NftTicketsCard, OptionsCard, SeatsCard } from "./cards/selling-cards";
import { SellingChannelsCard } from "./cards/SellingChannelsCard";
import { CustomFieldsCard } from "./custom-fields/CustomFieldsCard";
import { refreshOf, saveSettings } from "./event-save";
import { BuyerCopyCard } from "./previews/BuyerCopyCard";
import { TicketDesignCard } from "./previews/TicketDesignCard";
import { changedAttributes, settingsOf, settingsProblems, type Settings } from "./settings-values";
import { MetaPixelsCard } from "./tracking/MetaPixelsCard";
import { SalesTrackingCard } from "./tracking/SalesTrackingCard";
import { AdvancedOptionsCard, TrackingPixelsCard } from "./tracking/tracking-cards";
import { trackingCodesOf } from "./tracking/tracking-codes";
import { WalletPassesCard } from "./wallet/WalletPassesCard";

export function EventSettingsPage() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  const isVlDomain = useIsVlDomain();
  // Used twice: it shows the wallet card and is handed to the validation, so both go by the same
  // permission.
  const hasWalletPasses = useMay("event.walletPasses");
  const canManage = useMay("event.manage");
  // Undefined until the query has answered, so what is made of it below has to cope with a missing
  // brand.
  const brand = useQuery(eventBrandQuery(event.id)).data;
  const brandCodes = trackingCodesOf(brand);
  const save = useWrite({
    // Takes the edited values alone, not the whole form. The event is passed along so that the
    // attributes are worked out against its present state.
    write: (edits: Partial<Settings>) => saveSettings(event, changedAttributes(edits, event)),
    refreshes: refreshOf(event),
    success: t("eventSettings.saved"),
  });
  const tellOfAge = useTellOfAge(event.id);
  useWalkthrough(eventSettingsWalkthrough);

  // The draft is kept under the event's id, so drafts of two events don't mix. A copy of the event
  // as a raw record passes through the same normalizing and settingsOf as the initial values,
  // which makes the two comparable field by field. The validation turns pairs of field and
  // translation key into an object of messages by field; an empty object means nothing is wrong.
  return (
    <DashboardSectionShell title={t("eventSettings.title")} subtitle={t("eventSettings.subtitle")} width="focused">
      <Form
        aria-label={t("eventSettings.title")}
        initialValues={settingsOf(event)}
        draftPlace={`event-settings/${event.id}`}
        valuesOf={(copy) => settingsOf(normalizeEventResource(readRecord(copy)))}
        validate={(values) =>
          Object.fromEntries(
            settingsProblems(values, { event, brandCodes, hasWalletPasses }).map(([name, key]) => [name, t(key)]),
          )
        }
        onSubmit={async (values, { changes, saved }) => {
          // The save names the event's version of this moment, which may be newer than what the form began with.
          layOver(settingsOf(event), saved, values);
          // Goes by the event that the save returns. If the save fails, the await throws and
          // buyers are not brought up. The two ages are the one the form held as saved and the one
          // just submitted.
          if (hasGuests(await save(changes))) tellOfAge(saved.minimumAge, values.minimumAge);
        }}
      >
        <OptionsCard />
        <AccessCard />
        {isVlDomain && <ListingCard />}
        {hasWalletPasses && <WalletPassesCard />}
        <TicketDesignCard />
        <SeatsCard />
        <BuyerCopyCard />
        <AgreementCard />
        <CustomFieldsCard eventId={event.id} />
        <SellingChannelsCard eventId={event.id} brandId={event.owner.id} canManage={canManage} />
        <SalesTrackingCard eventId={event.id} />
        <NftTicketsCard />
        <MetaPixelsCard brandPixels={brand?.pixels ?? []} />
        <TrackingPixelsCard />
        <AdvancedOptionsCard brandCodes={brandCodes} />
        <p data-walkthrough="event-settings-save" className="tw:text-sm tw:text-ink-soft">
          {t("eventSettings.saveNote")}
        </p>
        <SaveBar />
      </Form>
    </DashboardSectionShell>
  );
}
