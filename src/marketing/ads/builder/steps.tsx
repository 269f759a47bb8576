/*
 * Draws the content of the five wizard steps. Each step reads the values of the surrounding form
 * through `useForm` and writes back through named fields or `patch`, so no step keeps a copy of
 * its own or saves anything. What is chosen early steers what comes later: the event sets the
 * currency and the end, and the networks and weights make up the split that the budget and the
 * review show.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import type { Event } from "@/kernel/events/event";
import { isDayUnknown, isEventUpcoming } from "@/kernel/events/event-time";
import { DatedEventName } from "@/kernel/events/DatedEventName";
import { useEvent } from "@/kernel/events/event-query";
import { readDate } from "@/kernel/format/dates";
import { useFormat } from "@/kernel/format/useFormat";
import { EventPicker, type EventOption } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { asMomentText } from "@/kit/date-picker/date-values";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Field } from "@/kit/form/Field";
import { CheckboxField, CheckboxGroupField, DateField, RadioField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { LoadState } from "@/kit/status/LoadState";
import { OBJECTIVES } from "../ads-records";
import { accountOn, useAdCreatives, useAdNetworkAccounts, useAdNetworks, useNetworkLabel } from "../ads-service";
import { BudgetSplitFields, BudgetSplitView, useBudgetText } from "../BudgetSplitView";
import { BudgetFields, DestinationFields } from "../campaign-fields";
import { destinationOf, splitOfValues, toMoment, type CampaignWizardValues } from "../campaign-values";
import { CreativeField } from "../CreativeField";
import { EventPageNotice } from "../EventPageNotice";

/**
 * Built anew from the form's values on each render, so the split follows typing before anything is
 * saved. Until the networks have loaded there are no descriptors, and all floors count as 0.
 */
function useSplitView() {
  const brandId = useOpenBrand().id;
  const { values } = useForm<CampaignWizardValues>();
  return { split: splitOfValues(values, useAdNetworks(brandId).data), getNetworkLabel: useNetworkLabel(brandId) };
}

/** Ads for an event that is over would go on costing money until somebody paused them. */
function endOf(event: Event): string {
  // The end is read in the event's timezone but written on the viewer's clock, as the date fields
  // expect: in January, 22:00 in New York becomes 04:00 of the next day for a viewer in Berlin. An
  // event that is over, has no known day or has no readable end gives an empty field.
  const end = isEventUpcoming(event) && !isDayUnknown(event) && readDate(event.endDate, event.timezone);
  return end ? asMomentText(end) : "";
}

/**
 * Asks for the event, the objective and an optional name. Choosing an event goes through
 * `chooseEvent` instead of a plain field, because the currency, the budget and the end depend on
 * it.
 */
export function GoalStep() {
  const { t } = useTranslation("ads");
  const brand = useOpenBrand();
  const { values, patch } = useForm<CampaignWizardValues>();

  function chooseEvent(eventId: string, option?: EventOption): void {
    // An event without a currency, or a cleared picker, keeps the one the campaign has.
    const currency = option?.event.currency?.currency || values.currency;
    // An amount means something else in another currency.
    const budgetCents = currency === values.currency ? values.budgetCents : null;
    // All dependent values change in one patch, so no render sees a new currency with the old
    // amount. With 5000 cents in USD, an event in EUR empties the budget, which the budget step
    // then asks for again, while another USD event leaves the 5000. The end is replaced each time,
    // even if it was typed by hand, and clearing the event empties it.
    patch({
      eventId,
      eventName: option?.label ?? "",
      currency,
      budgetCents,
      endsAt: option ? endOf(option.event) : "",
    });
  }

  const objectives = OBJECTIVES.map((value) => ({
    value,
    label: t(`objectives.${value}`),
    description: t(`objectiveHints.${value}`),
  }));
  return (
    <>
      <Field name="eventId" label={t("builder.event")} required={t("builder.pickEvent")}>
        {({ id }) => (
          <EventPicker id={id} brandId={brand.id} value={values.eventId} onChange={chooseEvent} isClearable />
        )}
      </Field>
      <div data-walkthrough="ads-builder-goal">
        <RadioField name="objective" label={t("builder.objective")} options={objectives} />
      </div>
      <TextField name="name" label={t("builder.name")} hint={t("builder.nameHint")} maxLength={120} />
    </>
  );
}

/**
 * Offers the networks as checkboxes, labelled with the state of the brand's account on each. The
 * descriptors and the accounts both have to be there first, since a label needs the two.
 */
export function NetworksStep() {
  const { t } = useTranslation("ads");
  const brandId = useOpenBrand().id;
  const networks = useAdNetworks(brandId);
  const accounts = useAdNetworkAccounts(brandId);
  const { values } = useForm<CampaignWizardValues>();
  // `isEmpty` is turned off for the accounts, because a brand without any still has to see the
  // list, with each network shown as not connected.
  return (
    <>
      <LoadState of={networks}>
        {(descriptors) => (
          <LoadState of={accounts} isEmpty={() => false}>
            {(connected) => (
              <CheckboxGroupField
                name="networks"
                label={t("builder.steps.networks")}
                options={descriptors.map(({ network, displayName }) => {
                  // A network for which the brand has no account at all is treated like one with
                  // the status "not_connected".
                  const status = accountOn(connected, network)?.status ?? "not_connected";
                  // A network without a connected account can't be newly chosen. One that is
                  // already chosen stays enabled, or a draft whose account was disconnected later
                  // could never drop it; once unticked, it is disabled like the others.
                  return {
                    value: network,
                    label: status === "connected" ? displayName : `${displayName} · ${t(`accounts.status.${status}`)}`,
                    disabled: status !== "connected" && !values.networks.includes(network),
                  };
                })}
              />
            )}
          </LoadState>
        )}
      </LoadState>
      <Link className="tw:link tw:self-start" to={`/brand/${brandId}/ads/accounts`}>
        {t("overview.manageNetworks")}
      </Link>
      <CheckboxField name="suppressPurchasers" label={t("builder.suppressPurchasers")} />
    </>
  );
}

export function BudgetStep() {
  return (
    <>
      <BudgetFields />
      <BudgetSplitFields {...useSplitView()} />
    </>
  );
}

/**
 * `destinationOf` gives null unless a custom address is filled in, so the creative field gets the
 * same destination that will be saved.
 */
export function CreativeStep() {
  const { values } = useForm<CampaignWizardValues>();
  return (
    <>
      <DestinationFields />
      <CreativeField eventId={values.eventId} objective={values.objective} destinationUrl={destinationOf(values)} />
    </>
  );
}

/**
 * Sums up the campaign and asks for the start. The name comes in as a prop because `values.name`
 * may be blank, while the page passes the name that will really be saved.
 */
export function ReviewStep({ name }: { name: string }) {
  const { t } = useTranslation("ads");
  const format = useFormat();
  const budgetText = useBudgetText();
  const { values, patch } = useForm<CampaignWizardValues>();
  // Until the event has loaded, its row falls back to the name kept in the form.
  const { data: event } = useEvent(values.eventId);
  // Three cases follow from this: a creative that is found shows its name, one that is chosen but
  // not found or not loaded yet shows a dash, and none chosen shows the text for adding it later.
  const creative = useAdCreatives(useOpenBrand().id).data?.find(({ id }) => id === values.creativeId);
  return (
    <>
      <DefinitionList layout="rows">
        <DefinitionItem label={t("builder.name")}>{name}</DefinitionItem>
        <DefinitionItem label={t("builder.event")}>
          {event ? <DatedEventName event={event} /> : values.eventName}
        </DefinitionItem>
        <DefinitionItem label={t("builder.objective")}>{t(`objectives.${values.objective}`)}</DefinitionItem>
        <DefinitionItem label={t("builder.budget")}>{budgetText(values)}</DefinitionItem>
        <DefinitionItem label={t("builder.endsAt")}>
          {values.endsAt ? format.moment(toMoment(values.endsAt)) : t("builder.endsOpen")}
        </DefinitionItem>
        <DefinitionItem label={t("builder.creative")}>
          {values.creativeId ? (creative?.name ?? "—") : t("builder.creativeLater")}
        </DefinitionItem>
        <DefinitionItem label={t("builder.destination")}>
          {destinationOf(values) ?? t("builder.destinations.event")}
        </DefinitionItem>
      </DefinitionList>
      <BudgetSplitView {...useSplitView()} />
      {!destinationOf(values) && <EventPageNotice eventId={values.eventId} />}
      <DateField name="startsAt" label={t("builder.startsAt")} hint={t("builder.scheduleHint")} withTime required />
      <Button variant="tertiary" fitContent onClick={() => patch({ startsAt: asMomentText(new Date()) })}>
        {t("builder.startNow")}
      </Button>
    </>
  );
}
