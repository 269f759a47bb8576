/*
 * Sets the number of rooms, the price or both for a range of nights of one room type. The form's
 * dates and scope are expanded into a list of nights, and each becomes one item of a single
 * request. The answer is turned into toasts, and the range is then stored so that the form returns
 * to the same nights with empty amounts.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { MoneyField } from "@/kernel/form/MoneyField";
import { useWrite } from "@/kernel/form/useWrite";
import { minorToDecimal } from "@/kernel/format/minor-units";
import { DateField, NumberField, SelectField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { showToast } from "@/kit/popups/toast";
import { basePath } from "./accommodation";
import { BulkResult, bulkResultMessages, MOST_NIGHTS, nightsInScope, SCOPES, type Scope } from "./bulk-nights";
import { inventoryOf } from "./useInventoryActions";

interface BulkNightsFormProps {
  roomTypeId: string;
  currency: string;
  /** Where the range starts. */
  firstNight: string;
}

/** Changes the rooms on sale and the price of many nights at once. */
export function BulkNightsForm({ roomTypeId, currency, firstNight }: BulkNightsFormProps) {
  const { t } = useTranslation("accommodation");
  const { id: eventId } = useOpenEvent();
  // The nights stay for the next change; only what was set is cleared.
  const [range, setRange] = useState({ from: firstNight, to: firstNight, scope: "All" as Scope });
  // Null means leave unchanged, which differs from 0. These values are built anew from the stored
  // range, so a reset form keeps the nights and loses the units and the price.
  const initialValues = { ...range, units: null as number | null, price: null as number | null };
  // The answer is read through BulkResult before it is used. After the write, the queries named by
  // inventoryOf are refreshed, which concerns the inventory of the event.
  const apply = useWrite({
    write: async (items: object[], attempt) =>
      readAnswer(BulkResult, await apiClient.post(`${basePath(eventId)}/inventory/bulk`, { items }, attempt)),
    refreshes: inventoryOf(eventId),
    failure: t("inventory.bulkFailed"),
  });

  async function submit({ units, price, ...nights }: typeof initialValues) {
    // A field left null is omitted from the item and not sent as null, while 0 units is sent. For
    // three nights with 5 units and no price, three items carry total_units 5 and neither a price
    // nor a currency. The currency travels only with a price.
    const items = nightsInScope(nights.from, nights.to, nights.scope).map((date) => ({
      room_type_id: Number(roomTypeId),
      date,
      ...(units !== null && { total_units: units }),
      ...(price !== null && { price_per_night: minorToDecimal(price, currency), currency }),
    }));
    const result = await apply(items);
    // One request can yield several messages, each with its own kind, so they are shown one by
    // one.
    for (const { kind, text } of bulkResultMessages(result, t)) showToast(text, kind);
    // Comes after the write, so a write that throws leaves the stored range as it was.
    setRange(nights);
  }

  return (
    <Card title={t("inventory.setNightlyDetails")} subtitle={t("inventory.bulkHelp")}>
      <Form initialValues={initialValues} onSubmit={submit} clearsOnSubmit draftName={false}>
        {({ values: { from, to, scope, units, price } }) => {
          // The same function builds the items on submit, so the count on the button matches what
          // is sent. The upper limit applies to the nights left by the scope: a longer range
          // passes if few enough of its days are in scope. The button also stays disabled while
          // both the units and the price are null.
          const nights = nightsInScope(from, to, scope);
          return (
            <>
              <div className="tw:grid tw:items-start tw:gap-4 tw:sm:grid-cols-2 tw:lg:grid-cols-5">
                <DateField name="from" label={t("inventory.bulkFrom")} required />
                <DateField
                  name="to"
                  label={t("inventory.bulkTo")}
                  required
                  check={() => nights.length > MOST_NIGHTS && t("inventory.bulkTooManyNights", { max: MOST_NIGHTS })}
                />
                <SelectField
                  name="scope"
                  label={t("inventory.bulkApplyTo")}
                  options={SCOPES.map((value) => ({ value, label: t(`inventory.bulkScope${value}`) }))}
                />
                <NumberField
                  name="units"
                  label={t("inventory.bulkUnits")}
                  placeholder={t("inventory.leaveUnchanged")}
                  unreadable={t("inventory.bulkUnitsInvalid")}
                />
                <MoneyField
                  name="price"
                  label={t("inventory.bulkPrice")}
                  placeholder={t("inventory.leaveUnchanged")}
                  currency={currency}
                  unreadable={t("inventory.bulkPriceInvalid")}
                />
              </div>
              <SubmitButton disabled={!nights.length || (units === null && price === null)}>
                {t("inventory.applyToNights", { count: nights.length })}
              </SubmitButton>
            </>
          );
        }}
      </Form>
    </Card>
  );
}
