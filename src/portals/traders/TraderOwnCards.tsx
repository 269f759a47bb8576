/*
 * Holds the cards in which a trader keeps their own details, their products and their time to set
 * up. Each takes the token and the loaded page, shows what the page says, and writes through the
 * actions that useTraderPageActions makes for that token. A read-only page keeps the content
 * visible but takes the means to change it away, and a card with nothing to show or do renders
 * nothing.
 */
import { Form, SubmitButton } from "@/kernel/form/Form";
import { MoneyField } from "@/kernel/form/MoneyField";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, NumberField, RadioField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { ReadOnlySection } from "@/kit/layout/ReadOnlySection";
import { isValidEmail } from "@/kit/values/email-address";
import { isTrading } from "@/site/traders";
import { useVendorLabels } from "@/site/useTraderLabels";
import { SaveButton } from "../page/SaveButton";
import { currencyOf, type TraderCardProps } from "./trader-link";
import { useLoadInTimes } from "./useLoadInTimes";
import { useTraderPageActions } from "./useTraderPageActions";

/** Who they are, and what their pitch needs. */
export function TraderDetails({ token, page: { trader, readOnly } }: TraderCardProps) {
  const { t } = useVendorLabels();
  const { update } = useTraderPageActions(token);
  // The status is not the trader's to edit, so it is left out of the form's values. The version
  // stays among them, because the submit below reads it from saved.
  const { status: _, ...details } = trader;
  // A submit sends the changes rather than the whole form. The values they were made on go along
  // as seen, and the version is read from those same values, so that the two belong together. The
  // save button appears once something differs.
  return (
    <CollapsibleCard closed title={t("portalPage.details.title")}>
      <ReadOnlySection disabled={readOnly}>
        <Form
          draftPlace="details"
          initialValues={details}
          onSubmit={(_, { changes, saved }) => update({ changes, seen: saved, version: saved.version })}
        >
          {({ isDirty }) => (
            <>
              <TextField
                name="businessName"
                label={t("fields.businessName")}
                autoComplete="organization"
                required
                maxLength={200}
              />
              <TextAreaField name="offering" label={t("apply.offering")} rows={2} autoResize maxLength={1000} />
              <FieldRow>
                <TextField name="contactName" label={t("fields.contactName")} autoComplete="name" />
                <TextField name="phone" type="tel" label={t("fields.phone")} autoComplete="tel" />
              </FieldRow>
              <FieldRow>
                <TextField
                  name="email"
                  type="email"
                  label={t("fields.email")}
                  autoComplete="email"
                  check={(email) => !isValidEmail(email) && t("common:invalidEmail")}
                />
                <TextField name="website" label={t("fields.website")} inputMode="url" />
              </FieldRow>
              <NumberField name="powerAmps" label={t("fields.powerAmps")} hint={t("fields.powerAmpsHint")} />
              <CheckboxField name="needsWater" label={t("apply.needsWater")} />
              {isDirty && <SaveButton>{t("portalPage.details.save")}</SaveButton>}
            </>
          )}
        </Form>
      </ReadOnlySection>
    </CollapsibleCard>
  );
}

/** What they sell, at which price. */
export function Products({ token, page }: TraderCardProps) {
  const { products, readOnly } = page;
  const currency = currencyOf(page);
  const { t, format } = useVendorLabels();
  const { addProduct, removeProduct } = useTraderPageActions(token);
  // A read-only page without products would leave an empty card. The check stands after the hooks,
  // which React needs to run in the same order on every render.
  if (readOnly && !products.length) return null;
  // A price of null means that none was given and shows nothing, while 0 is shown as an amount.
  // With no products the status is false, so that no 0 appears beside the title. Only the row
  // being removed shows as loading, which works by comparing objects: start has to be given the
  // very product from the list, not a copy.
  return (
    <CollapsibleCard
      closed
      title={t("portalPage.products.title")}
      status={products.length > 0 && products.length}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <p className="tw:text-ink-soft">{t("portalPage.products.hint")}</p>
      <RecordList>
        {products.map((product) => (
          <RecordRow key={product.id} title={product.name}>
            {product.priceCents !== null && format.money(product.priceCents, currency)}
            {!readOnly && (
              <Button
                size="sm"
                variant="tertiary"
                aria-label={t("portalPage.products.remove", { name: product.name })}
                isLoading={removeProduct.pendingInput === product}
                onClick={() => removeProduct.start(product)}
              >
                {t("actions.remove")}
              </Button>
            )}
          </RecordRow>
        ))}
      </RecordList>
      {!readOnly && (
        <Form
          draftName="product"
          clearsOnSubmit
          initialValues={{ name: "", priceCents: null as number | null }}
          onSubmit={({ name, priceCents }) => addProduct({ name: name.trim(), priceCents })}
        >
          <FieldRow>
            <TextField name="name" label={t("portalPage.products.name")} required maxLength={200} />
            <MoneyField name="priceCents" label={t("portalPage.products.price")} currency={currency} />
          </FieldRow>
          <SubmitButton variant="tertiary">{t("portalPage.products.add")}</SubmitButton>
        </Form>
      )}
    </CollapsibleCard>
  );
}

/** When they arrive to set up. */
export function LoadInTime({ token, page }: TraderCardProps) {
  const { t } = useVendorLabels();
  const { bookLoadIn } = useTraderPageActions(token);
  const { describe, options } = useLoadInTimes(page);
  const { trader, loadInSlots, loadInSlotId, readOnly } = page;
  // Stays undefined when no slot is booked, and also when the booked id is not among the slots of
  // the page.
  const chosen = loadInSlots.find(({ id }) => id === loadInSlotId);
  // The card needs a trader who is trading and at least one slot. On a read-only page it also
  // needs a booked slot, since without one there would be only choices that nobody can make.
  if (!isTrading(trader) || !loadInSlots.length || (readOnly && !chosen)) return null;
  // The card starts closed once a slot is booked, with that time as its status, and open while the
  // choice is still to be made. An empty string stands for no slot in the form, and the button
  // appears when the selection differs from where it started.
  return (
    <CollapsibleCard
      id="load-in"
      closed={!!chosen}
      title={t("portalPage.loadIn.title")}
      status={chosen && describe(chosen)}
    >
      <Form
        draftPlace="load-in"
        initialValues={{ slotId: loadInSlotId ?? "" }}
        onSubmit={({ slotId }) => bookLoadIn(slotId)}
      >
        {({ isDirty }) => (
          <>
            <RadioField name="slotId" label={t("portalPage.loadIn.hint")} disabled={readOnly} options={options} />
            {isDirty && <SubmitButton>{t("portalPage.loadIn.book")}</SubmitButton>}
          </>
        )}
      </Form>
    </CollapsibleCard>
  );
}
