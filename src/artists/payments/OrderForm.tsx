/*
 * Creates a purchase order or edits an existing one in the same form. An existing order is turned
 * into a draft by `draftOf`, a new one starts with one empty line. While the user types, the draft
 * is compared with the stored order to say what saving will lead to and whether an address is
 * needed. The version travels inside the draft to the update.
 */
import { useQuery } from "@tanstack/react-query";
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { isValidEmail } from "@/kit/values/email-address";
import { sentences } from "@/kit/values/sentences";
import { useContractsLabels } from "../useContractsLabels";
import { orderQuery, PurchaseOrder } from "./orders";
import { useOrderActions, type OrderDraft } from "./useOrderActions";

interface OrderFormProps {
  eventId: string;
  /** The event's, for a new order. */
  currency: string;
  /** None to make one. */
  order?: PurchaseOrder;
  /** The order can't go out without an address. */
  needsEmail?: boolean;
  /**
   * Called only after an order was created, with its new id.
   */
  onSaved: (orderId: string) => void;
  onClose: () => void;
}

/**
 * Serves as the first line of a new order and as each line added later. The price is null and not
 * 0, so that it has to be filled in.
 */
const NEW_LINE: OrderDraft["lines"][number] = { name: "", quantity: 1, unitCents: null };

/**
 * Used for the starting values and for a copy of the order that the form is given, so both have
 * the same shape. A null and an undefined address both become "", which is why `needsNewEmail` has
 * to look at the order and not at the draft.
 */
const draftOf = (order: PurchaseOrder): OrderDraft => ({
  supplierName: order.supplierName,
  supplierEmail: order.supplierEmail ?? "",
  currency: order.currency,
  deliveryDate: order.deliveryDate,
  lines: order.lines,
  version: order.version,
});

/** Whoever has another name or another address may still be the same. */
const isAnothers = (order: PurchaseOrder, { supplierName, supplierEmail }: OrderDraft): boolean =>
  supplierName.trim() !== order.supplierName && supplierEmail.trim() !== (order.supplierEmail ?? "");

/** Else it would go to the former supplier, whose address isn't shown. */
const needsNewEmail = (order: PurchaseOrder, { supplierName }: OrderDraft): boolean =>
  order.supplierEmail === undefined && supplierName.trim() !== order.supplierName;

/**
 * Whether there is an `order` decides between editing and creating throughout: the title, the
 * submit label, where the draft is kept, the hints and the request.
 */
export function OrderForm({ eventId, currency, order: opened, needsEmail, onSaved, onClose }: OrderFormProps) {
  const { t, money } = useContractsLabels();
  // The order that was passed in serves until the query has data, then the query's takes over. For
  // a new order the query is disabled, so its empty id is never asked for.
  const { data: order = opened } = useQuery({ ...orderQuery(eventId, opened?.id ?? ""), enabled: !!opened });
  const { create, update } = useOrderActions(eventId);
  const fresh = { supplierName: "", supplierEmail: "", currency, deliveryDate: "", lines: [NEW_LINE], version: 0 };
  // A new order always shows its lines. An existing one needs at least one line and a price on
  // each; the length is tested because `every` is true for an empty list. A single null price
  // hides both the rows and the total, but the lines remain in the draft.
  const hasPrices = !order || (order.lines.length > 0 && order.lines.every(({ unitCents }) => unitCents !== null));
  // Fields that are still empty count as 0, so the total can follow the typing: 2 at 1500 and 3
  // without a price give 3000.
  const totalOf = ({ lines }: OrderDraft) =>
    lines.reduce((total, { quantity, unitCents }) => total + (quantity ?? 0) * (unitCents ?? 0), 0);
  // The hints build on each other. An approved or sent order is said to need approval again. If
  // both name and address differ, the advice is to cancel first, and it takes the place of the
  // hint about sending again, which otherwise appears for a sent order. The address is required
  // when the caller says so, or when the supplier's name changes while the old address isn't
  // shown.
  return (
    <FormDialog<OrderDraft>
      size="lg"
      title={order ? t("orders.drawer.edit") : t("orders.new")}
      draftPlace={order && `purchase-order/${order.id}`}
      submitLabel={order ? undefined : t("orders.form.create")}
      initialValues={order ? draftOf(order) : fresh}
      valuesOf={(copy) => draftOf(parse(PurchaseOrder, copy))}
      onSubmit={async (draft, { saved }) => {
        // An update takes its id from the order and its version from the draft. A rejected request
        // stops here, so `onSaved` isn't called for an order that wasn't made.
        const { id } = await (order ? update({ orderId: order.id, draft, saved }) : create(draft));
        if (!order) onSaved(id);
      }}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          {order && (
            <p className="tw:empty:hidden">
              {sentences(
                /^(approved|sent)$/.test(order.status) && t("orders.form.approveAgain"),
                isAnothers(order, values)
                  ? t("orders.form.cancelFirst", { name: order.supplierName })
                  : order.status === "sent" && t("orders.form.sendAgain"),
              )}
            </p>
          )}
          <FieldRow>
            <TextField name="supplierName" label={t("orders.form.supplier")} required isFirst={!order} />
            <TextField
              name="supplierEmail"
              type="email"
              label={t("orders.form.email")}
              required={needsEmail || (order && needsNewEmail(order, values))}
              isFirst={needsEmail}
              check={(email) => !isValidEmail(email.trim()) && t("drawer.emailInvalid")}
            />
          </FieldRow>
          {hasPrices && (
            <>
              <RowsField
                name="lines"
                min={1}
                newRow={NEW_LINE}
                addLabel={t("orders.form.addLine")}
                removeLabel={() => t("orders.form.removeLine")}
              >
                {(at) => (
                  <>
                    <TextField name={`${at}.name`} label={t("orders.form.item")} required />
                    <NumberField name={`${at}.quantity`} label={t("orders.form.quantity")} min={1} required />
                    <MoneyField
                      name={`${at}.unitCents`}
                      label={t("orders.form.price")}
                      currency={values.currency}
                      required
                      check={(cents) => cents <= 0 && t("orders.form.noPrice")}
                    />
                  </>
                )}
              </RowsField>
              <p className="tw:font-medium" aria-live="polite">
                {t("orders.form.total", { amount: money(totalOf(values), values.currency) })}
              </p>
            </>
          )}
          <DateField name="deliveryDate" label={t("orders.form.deliveryDate")} />
        </>
      )}
    </FormDialog>
  );
}
