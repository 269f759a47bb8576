/*
 * Shows an act's trips, stays and other costs with their totals, and lets those who may manage the
 * event enter a price. A button stores only the key of its row, and the matching trip or stay is
 * looked up in the current data on each render. That target opens CostDialog, which saves through
 * the travel or the room action depending on which of the two it got.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { inCurrency } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { currencyOptions } from "@/kernel/places/currency-options";
import { Button } from "@/kit/actions/Button";
import { RecordRow } from "@/kit/display/RecordList";
import { SelectField } from "@/kit/form/fields";
import { useWorkspace } from "@/workspace/useWorkspace";
import { labelled } from "@/kit/values/labelled";
import { closeOnConflict } from "../contracts/close-on-conflict";
import { HubCard, HubNote } from "../HubCard";
import { actCostsQuery, hotelCostSummary, useActCostActions, type ActCosts, type Stay, type Trip } from "./act-costs";

interface ActCostsCardProps {
  eventId: string;
  bookingId: string;
}

/**
 * Exactly one of the two is set. The never on the other side lets both be destructured at once,
 * after which a check of trip is enough for TypeScript to know that stay is there.
 */
type Target = { trip: Trip; stay?: never } | { stay: Stay; trip?: never };

/**
 * The prefix keeps a trip and a stay with the same id apart: with the id 5 they become "trip-5"
 * and "stay-5".
 */
const keyOf = ({ trip, stay }: Target) => (trip ? `trip-${trip.id}` : `stay-${stay.id}`);
/**
 * Wraps both kinds alike, so that one search by key covers them. The other costs are left out, as
 * they can't be entered here.
 */
const targetsOf = ({ trips, stays }: ActCosts): Target[] => [
  ...trips.map((trip) => ({ trip })),
  ...stays.map((stay) => ({ stay })),
];

/** What an act costs with its trips and rooms. The amounts that are missing can be entered here. */
export function ActCostsCard({ eventId, bookingId }: ActCostsCardProps) {
  const { t } = useTranslation("eventCosts");
  const { t: words } = useTranslation("eventCosts", { keyPrefix: "summary" });
  const format = useFormat();
  const { canManage } = useWorkspace();
  const { data, isError, isFetching, refetch } = useQuery(actCostsQuery(eventId, bookingId));
  // Holds a key and not the record, which would go stale after a refetch. If the trip or stay is
  // gone from the data, no target is found and the dialog disappears.
  const [entered, setEntered] = useState<string>();
  // As it is by now, also after somebody else has changed it.
  const target = data && targetsOf(data).find((each) => keyOf(each) === entered);

  // Gives false without the right to manage, which React renders as nothing. A trip counts as
  // known once its cost isn't null, so 0 is known; a stay only when its price source is "own", so
  // a price from elsewhere still offers "enter". The label adds the row's name, since the visible
  // word is the same on many rows.
  const enter = (key: string, isKnown: boolean, name: string) =>
    canManage && (
      <Button
        size="xs"
        variant="tertiary"
        className="tw:print:hidden"
        aria-label={labelled(words(isKnown ? "change" : "enter"), name)}
        onClick={() => setEntered(key)}
      >
        {words(isKnown ? "change" : "enter")}
      </Button>
    );
  return (
    <HubCard title={t("card.title")} icon="money" data-walkthrough="em-act-costs-card">
      {!data && !isError && <HubNote>{t("card.loading")}</HubNote>}
      {!data && isError && (
        <RecordRow title={t("card.loadError")}>
          <Button size="xs" variant="tertiary" isLoading={isFetching} onClick={() => void refetch()}>
            {t("card.retry")}
          </Button>
        </RecordRow>
      )}
      {data && !data.trips.length && !data.stays.length && !data.others.length && <HubNote>{words("none")}</HubNote>}
      {data?.trips.map((trip) => (
        <RecordRow
          key={trip.id}
          title={trip.label}
          notes={[
            t(`direction.${trip.direction}`, { defaultValue: t("direction.other") }),
            trip.costCents === null ? words("noCost") : format.money(trip.costCents, trip.currency),
          ]}
        >
          {enter(keyOf({ trip }), trip.costCents !== null, trip.label)}
        </RecordRow>
      ))}
      {data?.stays.map((stay) => (
        <RecordRow key={stay.id} title={stay.label} notes={hotelCostSummary(stay, t, format.locale)}>
          {enter(keyOf({ stay }), stay.priceSource === "own", stay.label)}
        </RecordRow>
      ))}
      {data?.others.map(({ id, what, cents, currency }) => (
        <RecordRow key={`other-${id}`} title={t(`eventContracts:payments.what.${what}`, { defaultValue: what })}>
          {format.money(cents, currency)}
        </RecordRow>
      ))}
      {!!data?.totals.length && (
        <RecordRow title={words("total")}>
          <b className="tw:font-semibold tw:text-ink tw:tabular-nums">{format.moneyList(data.totals)}</b>
        </RecordRow>
      )}
      {target && <CostDialog {...{ eventId, bookingId, target }} onClose={() => setEntered(undefined)} />}
    </HubCard>
  );
}

/**
 * Edits one amount with its currency for either kind of target. When the currency changes, the
 * amount passes through inCurrency with the old and the new code, and both are patched together so
 * that they can't disagree.
 */
function CostDialog({
  eventId,
  bookingId,
  target,
  onClose,
}: ActCostsCardProps & { target: Target; onClose: () => void }) {
  const { t } = useTranslation("eventCosts");
  const { locale } = useFormat();
  // Fills in only where the record has no currency of its own: first the event's currency, then
  // GBP.
  const usual = useOpenEvent().currency?.currency ?? "GBP";
  const { setTravelCost, setRoomRate } = useActCostActions(eventId, bookingId, t);
  const { trip, stay } = target;
  return (
    <FormDialog
      title={t(trip ? "dialog.travelTitle" : "dialog.roomTitle")}
      submitLabel={t("dialog.save")}
      cancelLabel={t("dialog.cancel")}
      // The title doesn't say whose cost it was.
      draftName={false}
      initialValues={
        trip
          ? { minor: trip.costCents, currency: trip.currency || usual, version: trip.version }
          : { minor: stay.rateCents, currency: stay.rateCurrency || usual, version: stay.version }
      }
      onSubmit={({ version, ...cost }) => {
        // The version comes from the form's values, where it was put as an initial value, and
        // overrides the one in the target. A refetch can renew the target while the dialog is
        // open, and its newer version would hide that the user had started from older figures.
        const save = trip
          ? setTravelCost({ ...cost, trip: { ...trip, version } })
          : setRoomRate({ ...cost, stay: { ...stay, version } });
        // Returned so that the form can wait for the save, with a failure passing through
        // closeOnConflict first.
        return save.catch(closeOnConflict);
      }}
      onClose={onClose}
    >
      {({ values, patch }) => (
        <>
          <MoneyField
            name="minor"
            label={t(trip ? "dialog.amount" : "dialog.roomAmount")}
            currency={values.currency}
            required
          />
          <SelectField
            name="currency"
            label={t("dialog.currency")}
            isSearchable
            options={currencyOptions(locale)}
            onChange={(currency) => patch({ currency, minor: inCurrency(values.minor, values.currency, currency) })}
          />
        </>
      )}
    </FormDialog>
  );
}
