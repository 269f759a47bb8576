/*
 * Holds the dialogs that create an invoice, edit its terms, and add or edit its lines. Creating
 * takes two requests, first the draft and then its lines, and the form remembers the draft in
 * between so that a second try continues it. Edits of existing data first read what the bank has
 * now and lay the user's changes over that, so that changes made elsewhere in the meantime aren't
 * simply overwritten. changeTerms serves both creation and editing, and useAddLines serves both
 * ways of adding lines.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, record } from "@/kernel/api/record";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { layOver, withEdits, type Undivided } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import type { Submission } from "@/kernel/form/useFormState";
import type { Attempt } from "@/kernel/form/useWrite";
import { currentOf } from "@/kernel/lists/current-of";
import { FieldRow } from "@/kit/form/Field";
import { NumberField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { fetchForSave } from "../requests/banking-reads";
import { currenciesForCountry } from "../currencies";
import { CurrencyField } from "../money/CurrencySelect";
import {
  BankingInvoice,
  billingKeys,
  billingPath,
  invoiceQuery,
  lineItemsQuery,
  type InvoiceLineItem,
} from "./billing";
import { CustomerField, LineFields, TermsFields } from "./invoice-fields";
import {
  invoiceBodyOf,
  invoiceDraftOf,
  lineBodyOf,
  NEW_LINE,
  type InvoiceDraft,
  type LineDraft,
} from "./invoice-rules";
import { useBrandWrite } from "../requests/useBrandWrite";

/**
 * The answer to creating or changing an invoice wraps it in an invoice field, unlike the detail
 * read, which is parsed as the invoice itself.
 */
const Saved = record({ invoice: BankingInvoice });

/**
 * These three fields together say when an invoice is due. They are named as one group for the
 * merges below, so that the type from one side doesn't end up beside a date or day count from the
 * other.
 */
const UNDIVIDED: Undivided<InvoiceDraft> = [["days_until_due_type", "days_until_due", "due_date_string"]];

/** The terms are sent whole, so the edits go onto what the bank has by now. Answers nothing where nothing has changed. */
async function changeTerms(brandId: string, id: string, edit: (now: InvoiceDraft) => InvoiceDraft, attempt: Attempt) {
  // The fresh draft serves twice: as the base that the edit is applied to, and as the one the
  // result is compared with. If both are equal the body is empty, no request goes out, and the
  // caller gets undefined.
  const now = invoiceDraftOf(await fetchForSave(invoiceQuery(brandId, id)));
  const body = invoiceBodyOf(edit(now), now);
  return Object.keys(body).length ? apiClient.put(billingPath(brandId, "invoices", id), body, attempt) : undefined;
}

/** A try whose answer was lost may have added its lines, which the next try would double. */
async function clearLines(brandId: string, invoiceId: string) {
  // The ids come from a fresh read, since the form doesn't know which lines an earlier try has
  // added. An invoice without lines sends no delete request.
  const { items } = await fetchForSave(lineItemsQuery(brandId, invoiceId));
  const body = { line_item_ids: items.map(({ id }) => id) };
  if (items.length) await apiClient.post(billingPath(brandId, "invoices", invoiceId, "delete-line-items"), body);
}

/**
 * The variables of one add request. AddLineModal uses this same shape as its form values, so its
 * submit can pass them straight on.
 */
interface NewLines {
  id: string;
  currency: string;
  lines: LineDraft[];
  /** What an earlier try added is gone, so its request key would leave the invoice empty. */
  wasCleared?: boolean;
}

function useAddLines(brandId: string, success: string) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices.line" });
  return useBrandWrite({
    brandId,
    // Normally the attempt goes along to identify a repeated request. After clearLines it is left
    // out, so that the lines are added anew instead of being taken for the earlier request.
    write({ id, currency, lines, wasCleared }: NewLines, attempt) {
      const body = { line_items: lines.map((line) => lineBodyOf(line, currency)) };
      return apiClient.post(
        billingPath(brandId, "invoices", id, "add-line-items"),
        body,
        wasCleared ? undefined : attempt,
      );
    },
    refreshes: { queryKey: billingKeys.invoicesRoot(brandId) },
    success,
    failure: t("addFailed"),
  });
}

export function CreateInvoiceModal({ onCreate, onClose }: { onCreate: (id: string) => void; onClose: () => void }) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices" });
  const { id: brandId, country } = useOpenBrand();
  const initialValues = {
    ...invoiceDraftOf(),
    currency: currenciesForCountry(country)[0] ?? "",
    lines: [NEW_LINE],
    // The lines are a second request. Should that fail, the next try goes on with the same draft, also after a reload.
    begun: undefined as BankingInvoice | undefined,
  };
  const saveDraft = useBrandWrite({
    brandId,
    // Creates the draft, or carries on with the one in begun. Carrying on first removes lines left
    // from the earlier try, then sends changed terms, and the lines themselves are added by the
    // caller afterwards.
    async write({ currency, begun, ...draft }: Omit<typeof initialValues, "lines">, attempt) {
      if (begun) {
        await clearLines(brandId, begun.id);
        // Compares the form with the invoice as it was when begun, and puts those differences onto
        // the current terms.
        const edit = (now: InvoiceDraft) => withEdits(now, invoiceDraftOf(begun), draft, UNDIVIDED);
        const changed = await changeTerms(brandId, begun.id, edit, attempt);
        // Unchanged terms give no answer to read, so the known invoice is returned and its id
        // still serves for the lines.
        return changed ? readAnswer(Saved, changed).invoice : begun;
      }
      // The currency is sent just here, when the draft is created. The branch above doesn't send
      // it, which is why the currency field is disabled once begun is set.
      const body = { ...invoiceBodyOf(draft), currency };
      return readAnswer(Saved, await apiClient.post(billingPath(brandId, "invoices"), body, attempt)).invoice;
    },
    refreshes: { queryKey: billingKeys.invoices(brandId) },
    failure: t("toast.createError"),
  });
  const addLines = useAddLines(brandId, t("toast.createSuccess"));

  // The order matters. On a first try begun is undefined: the draft is saved, then remembered,
  // then gets its lines. If adding the lines fails, onCreate isn't reached, and the next submit
  // arrives with begun set, clears the lines and adds them without the old request key.
  async function create({ lines, ...draft }: typeof initialValues, { form }: Submission<typeof initialValues>) {
    const invoice = await saveDraft(draft);
    // Must come before the lines are added: were it set afterwards, a failure there would leave
    // the form unaware of the draft, and the next try would create a second invoice.
    form.set("begun", invoice);
    // Looks at the submitted draft, not at the value set one line above, so it is false on the
    // first try.
    await addLines({ id: invoice.id, currency: draft.currency, lines, wasCleared: !!draft.begun });
    onCreate(invoice.id);
  }

  // The notice about a begun draft is held back while submitting, because begun is set midway
  // through a first try that may still succeed.
  return (
    <FormDialog
      size="xl"
      title={t("createModal.title")}
      submitLabel={t("createModal.submit")}
      initialValues={initialValues}
      onSubmit={create}
      onClose={onClose}
    >
      {({ values, set, isSubmitting }) => (
        <>
          <KeptInMemory hasDraft />
          {values.begun && !isSubmitting && <Callout>{t("createModal.begun")}</Callout>}
          <FieldRow>
            <CustomerField brandId={brandId} />
            <CurrencyField
              name="currency"
              required
              disabled={!!values.begun}
              onChange={(currency) => {
                // A catalogue price has one currency.
                const unpriced = (line: LineDraft) =>
                  line.price_id ? { ...line, price_id: "", unit_amount: "" } : line;
                // Choosing the same currency again leaves the lines alone. On a real change a line
                // with a catalogue price loses its price_id and unit_amount but keeps its other
                // fields, and a line without one stays as it is.
                if (currency !== values.currency) set("lines", values.lines.map(unpriced));
              }}
            />
          </FieldRow>
          <RowsField name="lines" min={1} newRow={NEW_LINE} addLabel={t("line.add")}>
            {(at, line) => <LineFields {...{ brandId, at, line }} currency={values.currency} />}
          </RowsField>
          <TermsFields />
        </>
      )}
    </FormDialog>
  );
}

interface Props {
  brandId: string;
  invoice: BankingInvoice;
  onClose: () => void;
}

/**
 * Edits the customer and the terms but not the lines, which have dialogs of their own. The draft
 * is kept per invoice id.
 */
export function EditInvoiceModal({ brandId, invoice, onClose }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices" });
  const save = useBrandWrite({
    brandId,
    // Three versions meet here: now from the bank, saved as the form's base, and values as
    // submitted. The merge runs inside changeTerms, after its fresh read.
    write: ({ values, saved }: Record<"values" | "saved", InvoiceDraft>, attempt) =>
      changeTerms(brandId, invoice.id, (now) => layOver(now, saved, values, undefined, UNDIVIDED), attempt),
    refreshes: { queryKey: billingKeys.invoicesRoot(brandId) },
    success: t("toast.updateSuccess"),
    failure: t("toast.updateError"),
  });
  return (
    <FormDialog
      size="lg"
      title={t("edit")}
      draftPlace={`invoice/${invoice.id}`}
      initialValues={invoiceDraftOf(invoice)}
      undivided={UNDIVIDED}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      <KeptInMemory hasDraft name={invoice.id} />
      <CustomerField brandId={brandId} />
      <TermsFields />
    </FormDialog>
  );
}

/**
 * Adds exactly one line, which is why the fields are bound to lines.0. The id and currency have no
 * fields of their own and simply travel along to the request. No lines are cleared here, so the
 * attempt is sent.
 */
export function AddLineModal({ brandId, invoice: { id, currency }, onClose }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices.line" });
  const addLines = useAddLines(brandId, t("added"));
  return (
    <FormDialog
      size="xl"
      title={t("add")}
      submitLabel={t("add")}
      initialValues={{ id, currency, lines: [NEW_LINE] }}
      onSubmit={addLines}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <KeptInMemory hasDraft name={`line:${id}`} />
          <LineFields {...{ brandId, currency }} at="lines.0" line={values.lines[0]!} />
        </>
      )}
    </FormDialog>
  );
}

export function EditLineModal({ brandId, invoice, line, onClose }: Props & { line: InvoiceLineItem }) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices.line" });
  // Turns the read model back into the bank's names. The text may have come from the line's label,
  // and it is then what the description field starts with. The id has no field but must stay, as
  // it tells the bank which line to update.
  const valuesOf = ({ id, text: description, quantity }: InvoiceLineItem) => ({ id, description, quantity });
  const save = useBrandWrite({
    brandId,
    async write({ values, saved }: Record<"values" | "saved", ReturnType<typeof valuesOf>>, attempt) {
      // Reads the lines again and merges into the current state of this one, so a quantity changed
      // elsewhere isn't reset by an edit of the description. The path takes a list, so the single
      // line is wrapped in one.
      const { items } = await fetchForSave(lineItemsQuery(brandId, invoice.id));
      const changed = layOver(valuesOf(currentOf(items, line)), saved, values);
      const path = billingPath(brandId, "invoices", invoice.id, "update-line-items");
      return apiClient.post(path, { line_items: [changed] }, attempt);
    },
    refreshes: { queryKey: billingKeys.invoicesRoot(brandId) },
    success: t("saved"),
    failure: t("saveFailed"),
  });
  return (
    <FormDialog
      title={t("edit")}
      initialValues={valuesOf(line)}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      <TextField name="description" label={t("description")} required isFirst />
      <NumberField name="quantity" label={t("quantity")} required min={1} max={100_000} />
    </FormDialog>
  );
}
