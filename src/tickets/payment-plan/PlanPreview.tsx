/*
 * Lets the user try a sample order against the payment plan settings and see the resulting plans.
 * A separate form holds the sample; the picked ticket or table and the counts become an order, and
 * the order and the settings together become a request. With a request, the answer is drawn by
 * `Scenarios`; without one, a hint says what stands in the way. The settings come in as props, so
 * changing them also changes the request.
 */
import { useTranslation } from "react-i18next";
import { Form } from "@/kernel/form/Form";
import { MoneyField } from "@/kernel/form/MoneyField";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { useEventTablesQuery, useEventTicketsQuery } from "../inventory-queries";
import { buildPaymentPlanPreviewRequest, type PaymentPlanSettings } from "./payment-plan";
import { usePaymentPlanPreview } from "./payment-plan-service";
import { Scenarios } from "./Scenarios";

interface Props {
  eventId: string;
  currency: string;
  settings: PaymentPlanSettings;
}

/**
 * Null means not filled in yet. The casts let the number fields be emptied again, although the
 * counts start at 1.
 */
const SAMPLE = {
  typeId: "",
  ticketPrice: null as number | null,
  ticketCount: 1 as number | null,
  guestCount: 1 as number | null,
};

/** What a customer would be charged. Its fields are a form of their own: trying an order changes no setting. */
export function PlanPreview(props: Props) {
  const { t } = useTranslation("events", { keyPrefix: "paymentPlanPreview" });
  return (
    <Card title={t("title")} subtitle={t("description")}>
      <Form
        initialValues={SAMPLE}
        onSubmit={(_, { keepEditing }) => keepEditing()}
        draftName={false}
        aria-label={t("title")}
      >
        <SampleOrder {...props} />
      </Form>
    </Card>
  );
}

function SampleOrder({ eventId, currency, settings }: Props) {
  const { t } = useTranslation("events", { keyPrefix: "paymentPlanPreview" });
  const { t: plan } = useTranslation("events", { keyPrefix: "paymentPlan" });
  const format = useFormat();
  // Reads the sample form that `PlanPreview` puts around this component, not the form of the
  // settings.
  const { values, patch } = useForm<typeof SAMPLE>();
  const tickets = useEventTicketsQuery(eventId);
  const tables = useEventTablesQuery(eventId);
  // Tickets and tables share one list, and an entry is a table if it came from the `tables` query,
  // which is compared by identity. A query without data adds nothing, so either kind can be picked
  // while the other is loading or has failed.
  const options = [tickets, tables].flatMap((types) =>
    (types.data ?? []).map((type) => ({ value: type.id, label: type.displayName, type, isTable: types === tables })),
  );
  const picked = options.find(({ value }) => value === values.typeId);
  const table = picked?.isTable ? picked.type : undefined;
  // A picked entry's own price beats the typed one. `??` keeps a zero: a price of 0 with a cost of
  // 20 gives 0, not 20. The typed price counts only while nothing is picked.
  const ticketPrice = picked ? (picked.type.price ?? picked.type.cost ?? 0) : values.ticketPrice;
  // The spread comes first so that the worked-out fields replace the form's. A table is ordered
  // once: if the form still says 4 tickets, the order says 1.
  const order = { ...values, currency, ticketPrice, table, ticketCount: table ? 1 : values.ticketCount };
  const request = buildPaymentPlanPreviewRequest(settings, order);
  // Called even without a request, since hooks must run on every render; the query is skipped once
  // the null has settled.
  const preview = usePaymentPlanPreview(eventId, request);

  function whyNot(): string {
    // The price is tested first, so a free table without a deposit is reported as free. Zero and
    // null both end up here.
    if (!ticketPrice) return t(table ? "tableFree" : picked ? "ticketFree" : "enterTicketPrice");
    // A deposit of null or 0 percent gets its own message, because filling in more fields would
    // not help.
    return t(table && !table.depositPercent ? "tableNoDeposit" : "fillInFields");
  }

  // Picking an entry resets the guests to its minimum: 4 for a table that needs 4, and 1 if it has
  // no minimum or the choice is cleared. The "guests" key makes React treat the guest and ticket
  // counts as separate inputs, although they take the same place.
  return (
    <>
      {tickets.isLoadingError && <RetryPanel title={plan("failedToLoadTicketTypes")} onRetry={tickets.refetch} />}
      {tables.isLoadingError && <RetryPanel title={plan("failedToLoadTables")} onRetry={tables.refetch} />}
      <SelectField
        name="typeId"
        label={t("ticketOrTable")}
        hint={
          picked
            ? t(table ? "tablePrice" : "price", { price: format.money(ticketPrice, currency) })
            : t("pickTicketOrTable")
        }
        placeholder={t("searchTicketsOrTables")}
        isSearchable
        isClearable
        isLoading={tickets.isLoading || tables.isLoading}
        options={options}
        formatOptionLabel={({ label, isTable }) => (
          <span className="tw:flex tw:min-w-0 tw:grow tw:items-center tw:justify-between tw:gap-2">
            <span className="tw:truncate">{label}</span>{" "}
            <Badge
              as="span"
              variant={isTable ? "pending" : "tertiary"}
              text={t(isTable ? "tableLabel" : "ticketLabel")}
            />
          </span>
        )}
        onChange={(id) => patch({ guestCount: options.find(({ value }) => value === id)?.type.minGuests || 1 })}
      />
      <FieldRow>
        {!picked && <MoneyField name="ticketPrice" label={t("ticketPrice")} currency={currency} />}
        {table ? (
          <NumberField
            key="guests"
            name="guestCount"
            label={t("numberOfGuests")}
            hint={t(table.maxGuests ? "minMaxGuests" : "minGuestsOnly", {
              min: table.minGuests || 1,
              max: table.maxGuests,
            })}
            min={table.minGuests || 1}
            max={table.maxGuests || undefined}
          />
        ) : (
          <NumberField name="ticketCount" label={t("ticketCount")} min={1} />
        )}
      </FieldRow>
      {request ? (
        <LoadState of={preview} failedTitle={plan("unableToGeneratePreview")}>
          {(shown) => <Scenarios preview={shown} currency={currency} depositPercent={table?.depositPercent} />}
        </LoadState>
      ) : (
        <Callout iconName="info">{whyNot()}</Callout>
      )}
    </>
  );
}
