/*
 * Gives a last look at an event, with warnings about what may keep it from selling, and offers to
 * publish it now or later. It doesn't change the status itself: both buttons call back to the
 * parent, which reports through `isPublishing`. `SaleNotices` and `Inventory` read the same three
 * lists through the same hooks, but the first makes do with empty ones while they load and the
 * second waits for them all. The warnings inform and don't disable the publish button.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useMoneyDestination } from "@/banking/useMoneyDestination";
import { useLatestIdentity, VERIFICATION_PATH } from "@/kernel/roles/identity-check";
import type { Event } from "@/kernel/events/event";
import { useEvent } from "@/kernel/events/event-query";
import { useAppSelector } from "@/kernel/store/store";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { isEventPast } from "@/kernel/events/event-time";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { Icon } from "@/kit/icons/Icon";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { CashBackNotice } from "@/marketing/CashBackNotice";
import { toAddOnEntries } from "@/tickets/add-on";
import { SeatChartNotice } from "@/tickets/SeatChartNotice";
import { SeatMapNotice } from "@/tickets/SeatMapNotice";
import { SlotDaysNotice } from "@/tickets/SlotDaysNotice";
import { useEventAddonsQuery, useEventTablesQuery, useEventTicketsQuery } from "@/tickets/inventory-queries";
import { sentenceGap } from "@/kit/values/sentences";
import { needsIdentityCheck } from "./process-event-publish";
import { PublishEventSummary } from "./PublishEventSummary";
import { PublishInventorySummary } from "./PublishInventorySummary";

interface PublishDialogProps {
  event: Event;
  isPublishing: boolean;
  onPublish: () => void;
  onSchedule: () => void;
  onClose: () => void;
}

export function PublishDialog({ event, isPublishing, onPublish, onSchedule, onClose }: PublishDialogProps) {
  const { t } = useTranslation("events");
  const mustVerify = useAppSelector((state) => needsIdentityCheck(state.auth.user, event));
  // Has the identity read again where the check seems to be needed. `mustVerify` comes from the
  // store, so the warning goes by itself once the store learns that the user has been verified.
  useLatestIdentity(mustVerify);
  // While publishing is under way, closing does nothing and scheduling is disabled, so the dialog
  // stays until the parent is done. The box around the warnings hides when it is empty, and its
  // margin goes with it.
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t("publish.title")}
      onClose={() => !isPublishing && onClose()}
      actions={
        <>
          <Button
            variant="tertiary"
            disabled={isPublishing}
            startIcon={<Icon name="calendar-2" />}
            onClick={onSchedule}
          >
            {t("scheduleModal.schedulePublish")}
          </Button>
          <Button data-confirms isLoading={isPublishing} startIcon={<Icon name="publish" />} onClick={onPublish}>
            {t("common:publish")}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-5">
        <PublishEventSummary event={event}>
          <div className="tw:mb-3 tw:flex tw:flex-col tw:gap-2 tw:empty:hidden">
            {mustVerify && (
              <Callout iconName="warning">
                {t("list.verifyAccountToPublish")}
                {sentenceGap()}
                <Link to={VERIFICATION_PATH} className="tw:link">
                  {t("publish.verifyFirst")}
                </Link>
              </Callout>
            )}
            {isEventPast(event) && <Callout iconName="warning">{t("dates.endPassed")}</Callout>}
            <SaleNotices event={event} onClose={onClose} />
          </div>
        </PublishEventSummary>
        <Inventory event={event} />
      </div>
    </BaseModal>
  );
}

function SaleNotices({ event, onClose }: Pick<PublishDialogProps, "event" | "onClose">) {
  // A list that is still loading or has failed counts as empty here and brings no notice;
  // `Inventory` is what shows the loading and the failure.
  const { data: tickets = [] } = useEventTicketsQuery(event.id);
  const { data: tables = [] } = useEventTablesQuery(event.id);
  const { data: addOns = [] } = useEventAddonsQuery(event.id);
  // A list's copy may leave out what two of them go by.
  const whole = useEvent(event.id).data;
  const types = [...tickets, ...tables];
  // A missing price becomes `NaN`, which isn't above 0 and so counts as free; a price given as
  // text, such as "12.50", counts as paid.
  const costs = ({ faceValue }: { faceValue?: unknown }) => Number(faceValue) > 0;
  // Add-ons are left out on purpose of the notice below: a paid add-on beside free tickets brings
  // the money warning, but no word of cash back.
  const isPaid = types.some(costs);
  return (
    <>
      {(isPaid || addOns.some(costs)) && <MoneyWarning event={event} />}
      {whole && types.some(({ seatMapId }) => seatMapId) && <SeatMapNotice event={whole} types={types} />}
      {whole && <SeatChartNotice event={whole} />}
      {whole && isPaid && <CashBackNotice event={whole} onLeave={onClose} />}
    </>
  );
}

/** What costs something sells also where nobody has said whom to pay. */
function MoneyWarning({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "publish" });
  const brandId = event.owner.id;
  const destination = useMoneyDestination(brandId, event);
  // Only a plain "none" warns; whatever else the hook answers shows nothing.
  if (destination !== "none") return null;
  return (
    <Callout iconName="warning">
      {t("noMoneyDestination")}
      {sentenceGap()}
      <Link to={`/brand/${brandId}/payments`} className="tw:link">
        {t("addPaymentMethod")}
      </Link>
    </Callout>
  );
}

function Inventory({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  const tickets = useEventTicketsQuery(event.id);
  const tables = useEventTablesQuery(event.id);
  const addOns = useEventAddonsQuery(event.id);
  const all = [tickets, tables, addOns];
  // Folds three queries into the one that `LoadState` takes. `data` stays undefined until all
  // three lists are there; an empty list is truthy, so an event without add-ons gets through. One
  // failed query is enough to make the whole count as failed.
  const inventory = {
    data: tickets.data &&
      tables.data &&
      addOns.data && { ticketTypes: tickets.data, tableTypes: tables.data, addOns: toAddOnEntries(addOns.data) },
    isError: all.some((query) => query.isError),
    error: null,
    isFetching: all.some((query) => query.isFetching),
    // Trying again reads all three, including those that had succeeded.
    refetch: () => Promise.all(all.map((query) => query.refetch())),
  };
  // Add-ons don't count as something to sell: an event that has nothing else still gets the
  // warning.
  return (
    <LoadState of={inventory} loading={<LoadingPanel />} failedTitle={t("publish.inventoryFailed")}>
      {(lists) => (
        <>
          {!lists.ticketTypes.length && !lists.tableTypes.length && (
            <Callout iconName="warning">{t("publish.nothingToSell")}</Callout>
          )}
          <SlotDaysNotice event={event} types={lists.ticketTypes} />
          <PublishInventorySummary event={event} {...lists} />
        </>
      )}
    </LoadState>
  );
}
