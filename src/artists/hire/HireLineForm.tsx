/*
 * One form for both adding an item to a list and editing an existing one, told apart by whether a
 * line is given. valuesOf turns a line, or none, into form values, and is used again for a stored
 * copy and for comparing with what is saved. On submit a new item is sent whole to addLine, while
 * an existing one sends only the form's changes to updateLine, together with its version. Quantity
 * and days can be set only when adding, and the period only when editing.
 */
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { readDate } from "@/kernel/format/dates";
import { Field, FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { useHireListsFormat } from "../useHireListsFormat";
import { HireLine, isPromised, type HireSupplier } from "./hire";
import { HireDaysSelect } from "./HireDaysSelect";
import { HireSupplierSelect } from "./HireSupplierSelect";
import type { HireListsActions, SupplierChoice } from "./useHireListsActions";

interface HireLineFormProps {
  /** None to add one. */
  line?: HireLine;
  /**
   * Also names the draft, so each list has its own; an existing line adds its id as the draft's
   * place.
   */
  list: string;
  suppliers: readonly HireSupplier[];
  /** Those that are offered for a new item. */
  days: readonly string[];
  /**
   * For the price field alone; it is not part of what is sent.
   */
  currency: string;
  mutations: Pick<HireListsActions, "addLine" | "updateLine">;
  onClose: () => void;
}

/**
 * Quantity and days start at 1 and none even for an existing line, because their fields are hidden
 * then. An empty string stands for missing text or dates, but a missing price stays null, which
 * keeps it apart from a price of 0.
 */
const valuesOf = (line: HireLine | undefined) => ({
  name: line?.name ?? "",
  quantity: 1 as number | null,
  days: [] as string[],
  category: line?.category ?? "",
  supplier: { supplierId: line?.supplier?.id ?? null, supplierName: line?.supplier?.name ?? "" } as SupplierChoice,
  unitCents: line?.unitCents ?? null,
  startsOn: line?.startsOn ?? "",
  endsOn: line?.endsOn ?? "",
  notes: line?.notes ?? "",
  version: line?.version,
});

/**
 * Compares the supplier by id, so a different name under the same id does not count. A unit price
 * going from 12000 to 12500 does.
 */
const isOtherOrder = (values: ReturnType<typeof valuesOf>, saved: typeof values): boolean =>
  values.supplier.supplierId !== saved.supplier.supplierId || values.unitCents !== saved.unitCents;

export function HireLineForm(props: HireLineFormProps) {
  const { line, list, suppliers, days, currency, mutations, onClose } = props;
  const { t } = useHireListsFormat();
  // The warning about a standing order appears only for a saved line that has a supplier, is
  // promised, and differs by isOtherOrder. The end date becomes required once a start is set, and
  // cannot be before it.
  return (
    <FormDialog
      title={line?.name ?? t("add.title")}
      draftName={list}
      draftPlace={line && `item/${line.id}`}
      submitLabel={line ? t("actions.save") : t("add.confirm")}
      cancelLabel={t("actions.cancel")}
      initialValues={valuesOf(line)}
      valuesOf={(copy) => valuesOf(parse(HireLine, copy))}
      onSubmit={({ quantity, days: chosen, supplier, version, ...values }, { changes }) => {
        // The supplier is one form value made of an id and a name, but the mutations take both at
        // the top level. Spreading an untouched supplier, which is undefined here, adds nothing.
        const { supplier: other, ...others } = changes;
        // The version comes from the form's values and not from the line, so that it stays paired
        // with the data the values were made from. It is set whenever there is a line, and the
        // quantity is a required field when there is none.
        return line
          ? mutations.updateLine({ line: { ...line, version: version! }, input: { ...others, ...other } })
          : mutations.addLine({ ...values, ...supplier, list, quantity: quantity!, days: chosen });
      }}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <TextField name="name" label={t("add.name")} required isFirst={!line} />
          {!line && (
            <FieldRow>
              <NumberField name="quantity" label={t("fields.quantity")} min={1} required />
              <Field<string[]> name="days" label={t("fields.days")}>
                {({ id, value, set }) => <HireDaysSelect id={id} days={days} value={value} onChange={set} />}
              </Field>
            </FieldRow>
          )}
          <FieldRow>
            <TextField name="category" label={t("groups.category")} />
            <MoneyField
              name="unitCents"
              label={t(list === "hospitality" ? "fields.price" : "fields.hirePrice")}
              currency={currency}
            />
          </FieldRow>
          <Field<SupplierChoice> name="supplier" label={t("fields.supplier")}>
            {({ id, value, set }) => <HireSupplierSelect id={id} suppliers={suppliers} value={value} onChange={set} />}
          </Field>
          {line?.supplier && isPromised(line) && isOtherOrder(values, valuesOf(line)) && (
            <Callout iconName="warning">{t("confirm.stillOrdered")}</Callout>
          )}
          {line && (
            <FieldRow>
              <DateField name="startsOn" label={t("fields.from")} hint={t("fields.periodHint")} />
              <DateField
                name="endsOn"
                label={t("fields.until")}
                minDate={readDate(values.startsOn)}
                required={!!values.startsOn}
              />
            </FieldRow>
          )}
          <TextAreaField name="notes" label={t("drawer.notes")} hint={t("fields.supplierSees")} />
        </>
      )}
    </FormDialog>
  );
}
