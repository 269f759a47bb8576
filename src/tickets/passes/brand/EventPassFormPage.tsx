/*
 * Shows one form for both creating and editing an event pass, and goes to the pass's page after
 * saving. Whether the address holds a pass type id decides everything: the query, the titles, the
 * request and the button bar. Form values and request bodies are different shapes, so loaded types
 * pass through `toPassValues` on the way in and the values through `toPassBody` on the way out. An
 * edit hands over the names of the changed fields as well, whereas a new pass is sent from its
 * values alone.
 */
import { useQuery } from "@tanstack/react-query";
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { SeriesField } from "@/events/SeriesField";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { queryClient } from "@/kernel/cache/query-client";
import { Form, type FormProps } from "@/kernel/form/Form";
import { MoneyField } from "@/kernel/form/MoneyField";
import { CreateBar } from "@/kernel/form/CreateBar";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { useLocale } from "@/kernel/format/useLocale";
import { currencyOptions } from "@/kernel/places/currency-options";
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, RadioField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { eventPassFormWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { DEFAULT_CURRENCY } from "../../form/figures";
import { EventPassType, passesPage, passTypePath, passTypeQuery, passTypesPath } from "./event-passes";
import { newPassValues, samePriceIn, TOGETHER, toPassBody, toPassValues, type PassValues } from "./pass-values";

const { anchors } = eventPassFormWalkthrough;

/** Creates an event pass, or edits the one that the address names. */
export function EventPassFormPage() {
  const { t } = useTranslation("eventPasses");
  const brand = useOpenBrand();
  const goOn = useGoOn();
  // Empty on the address for a new pass. As an empty string is falsy, it switches the page to
  // creating.
  const { passTypeId = "" } = useParams();
  const pass = { brandId: brand.id, passTypeId };
  // Stays off for a new pass, for which there is nothing to load.
  const query = useQuery({ ...passTypeQuery(pass), enabled: !!passTypeId });
  // Passed to `toPassValues` both for the first values and for the later reading, so that the two
  // are built with the same currency and differ only where the pass itself does.
  const currency = brand.currency || DEFAULT_CURRENCY;
  // Creating and editing share this write, and both end with the pass type's id. That is why
  // `onSuccess` can lead to the detail page without knowing which of the two took place.
  const save = useWrite({
    async write(body: object, attempt) {
      // A new pass has no id until the server answers, so it is read from the response, which is
      // parsed as an `EventPassType` first.
      if (!passTypeId)
        return readAnswer(EventPassType, await apiClient.post(passTypesPath(brand.id), body, attempt)).id;
      // The answer to an edit isn't needed, because the id is already known from the address.
      await apiClient.patch(passTypePath(pass), body, attempt);
      return passTypeId;
    },
    refreshes: { path: passTypesPath(brand.id) },
    success: t(passTypeId ? "form.saved" : "form.created"),
    failure: t("form.saveFailed"),
    onSuccess: (id) => goOn(`${passesPage(brand.id)}/${id}`),
  });

  // An edit waits for the loaded type before the form is drawn, since its values are the form's
  // starting point. `now` fetches with a stale time of 0, which goes past the cache to what is
  // saved at that moment. A new pass has no saved state to compare with and so passes neither
  // `now` nor a draft place.
  return (
    <DashboardSectionShell
      title={t(passTypeId ? "form.editTitle" : "form.createTitle")}
      width="focused"
      back={{ to: passesPage(brand.id), label: t("detail.back") }}
    >
      {passTypeId ? (
        <LoadState of={query}>
          {(type) => (
            <PassForm
              brandId={brand.id}
              initialValues={toPassValues(type, currency)}
              draftPlace={`event-pass/${passTypeId}`}
              now={async () =>
                toPassValues(await queryClient.fetchQuery({ ...passTypeQuery(pass), staleTime: 0 }), currency)
              }
              onSubmit={(values, { changes }) => save(toPassBody(values, Object.keys(changes)))}
            />
          )}
        </LoadState>
      ) : (
        <PassForm
          brandId={brand.id}
          isNew
          initialValues={newPassValues(currency)}
          onSubmit={(values) => save(toPassBody(values))}
        />
      )}
    </DashboardSectionShell>
  );
}

/**
 * The form's own props are taken from `FormProps`, so `PassForm` can hand them on unchanged.
 * `isNew` picks the button bar and turns off the warning about changed terms.
 */
type PassFormProps = Pick<FormProps<PassValues>, "initialValues" | "draftPlace" | "now" | "onSubmit"> & {
  brandId: string;
  isNew?: boolean;
};

/** What each pass has of its own from the day that it is bought. */
const TERMS = ["creditsPerPass", "validityMode", "validUntil", "rollingMonths"] as const;
const FIELDS = "tw:flex tw:flex-col tw:gap-4";

/**
 * Draws the fields and compares their values with `initialValues` to decide which warnings show.
 * The warning on terms appears only for an existing pass and goes away again once the old values
 * are restored. The one on the series needs a series to have been set at first: choosing one where
 * there was none gives no warning, while clearing or replacing it does.
 */
function PassForm({ brandId, isNew, ...form }: PassFormProps) {
  const { t } = useTranslation("eventPasses", { keyPrefix: "form" });
  const locale = useLocale();
  // Rebuilt only when the locale changes, not on every keystroke that redraws the form.
  const currencies = useMemo(() => currencyOptions(locale), [locale]);
  useWalkthrough(eventPassFormWalkthrough);
  // Shared rules for a whole count from 1 up to `most`, with one message for a missing, an
  // unreadable and an out-of-range number. The form uses it with 100 for the credits and 120 for
  // the rolling months.
  const upTo = (most: number, key: string) => ({
    required: t(key),
    unreadable: t(key),
    // Gives the message if the count is out of range and false if it is fine. Both ends are
    // allowed: with a limit of 100, the counts 1 and 100 pass, while 0 and 101 are refused.
    check: (count: number) => (count < 1 || count > most) && t(key),
  });

  // Changing the currency also sets the price through `samePriceIn`, which gets the values from
  // before the change along with the next currency. The money field has the currency as its key,
  // so React mounts it afresh then, and no text typed under the old currency stays in it.
  return (
    <Form {...form} undivided={TOGETHER}>
      {({ values, set }) => (
        <>
          <Card contentClassName={FIELDS}>
            <FieldRow data-walkthrough={anchors.name}>
              <TextField
                name="name"
                label={t("name")}
                placeholder={t("namePlaceholder")}
                required={t("nameRequired")}
              />
              <NumberField
                name="creditsPerPass"
                label={t("credits")}
                placeholder={t("creditsPlaceholder")}
                hint={t("creditsHint")}
                {...upTo(100, "creditsInvalid")}
              />
            </FieldRow>
            <TextAreaField name="description" label={t("description")} placeholder={t("descriptionPlaceholder")} />
          </Card>
          <Card contentClassName={FIELDS} data-walkthrough={anchors.price}>
            <FieldRow>
              <MoneyField
                key={values.currency}
                name="price"
                label={t("priceLabel")}
                placeholder={t("pricePlaceholder")}
                hint={t("priceHint")}
                unreadable={t("priceInvalid")}
                currency={values.currency}
              />
              <SelectField
                name="currency"
                label={t("currencyLabel")}
                options={currencies}
                onChange={(next) => set("price", samePriceIn(values, next))}
                isDropdownSearchable
                required
              />
              <NumberField
                name="maxInventory"
                label={t("inventoryLabel")}
                placeholder={t("inventoryPlaceholder")}
                hint={t("inventoryHint")}
                unreadable={t("inventoryInvalid")}
              />
            </FieldRow>
          </Card>
          <Card contentClassName={FIELDS}>
            <RadioField
              name="validityMode"
              label={t("expiryLabel")}
              data-walkthrough={anchors.expiry}
              options={[
                { value: "none", label: t("expiryNone") },
                {
                  value: "fixed",
                  label: t("expiryFixed"),
                  component: (
                    <DateField
                      name="validUntil"
                      label={t("validUntilLabel")}
                      placeholder={t("validUntilPlaceholder")}
                      required={t("validUntilRequired")}
                    />
                  ),
                },
                {
                  value: "rolling",
                  label: t("expiryRolling"),
                  component: (
                    <NumberField
                      name="rollingMonths"
                      label={t("rollingMonthsLabel")}
                      hint={t("rollingMonthsHint")}
                      {...upTo(120, "rollingMonthsInvalid")}
                    />
                  ),
                },
              ]}
            />
            {!isNew && TERMS.some((name) => values[name] !== form.initialValues[name]) && (
              <Callout iconName="warning">{t("termsChanged")}</Callout>
            )}
          </Card>
          <Card contentClassName={FIELDS}>
            <SeriesField
              name="seriesId"
              brandId={brandId}
              label={t("seriesLabel")}
              hint={t("seriesHint")}
              placeholder={t("seriesNone")}
              data-walkthrough={anchors.series}
            />
            {form.initialValues.seriesId && values.seriesId !== form.initialValues.seriesId && (
              <Callout iconName="warning">{t("seriesChanged")}</Callout>
            )}
            <RadioField
              name="defaultTicketTypeStrategy"
              label={t("ticketChoiceLabel")}
              data-walkthrough={anchors.ticketChoice}
              options={[
                { value: "cheapest_public", label: t("ticketChoiceAuto"), description: t("ticketChoiceAutoHint") },
                { value: "mapped_only", label: t("ticketChoiceMapped"), description: t("ticketChoiceMappedHint") },
              ]}
            />
          </Card>
          {isNew ? <CreateBar>{t("createSubmit")}</CreateBar> : <SaveBar />}
        </>
      )}
    </Form>
  );
}
