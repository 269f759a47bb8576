/*
 * Adds a cost to one of the event's bookings. The bookings come from the artists collection and
 * fill the first select; the form keeps a draft, and submitting passes it with the event's
 * currency to `addCost`. Without any booking rows, loaded or not, the submit button stays
 * disabled, since a cost has to belong to a booking.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { DateField, SelectField, TextAreaField } from "@/kit/form/fields";
import { LoadState } from "@/kit/status/LoadState";
import { useCollection } from "@/workspace/useCollection";
import { artists } from "../artists";
import { useContractsLabels } from "../useContractsLabels";
import { usePaymentActions, type CostDraft } from "./usePaymentActions";

/**
 * Each value is both what the draft holds and the end of a text key, `payments.what.per_diem` for
 * example, so a new kind needs a text too.
 */
const KINDS = ["per_diem", "backline", "other"];
/**
 * The amount starts as null and not 0, so the required field begins unfilled. `what` has to be one
 * of `KINDS` for the select to show it.
 */
const EMPTY: CostDraft = { talentBookingId: "", what: "per_diem", amountCents: null, dueDate: "", description: "" };

interface AddCostDialogProps {
  eventId: string;
  /**
   * May be empty; the amount's label then names no currency.
   */
  currency: string;
  onClose: () => void;
}

/** What an act costs beside its fee. */
export function AddCostDialog({ eventId, currency, onClose }: AddCostDialogProps) {
  const { t } = useContractsLabels();
  // The same collection feeds the options and the disabled state of the button, so the two agree.
  const bookings = useCollection(artists);
  const { addCost } = usePaymentActions(eventId);
  return (
    <FormDialog
      title={t("payments.addCostTitle")}
      submitLabel={t("payments.addCostConfirm")}
      cancelLabel={t("actions.cancel")}
      isSubmitDisabled={!bookings.rows.length}
      initialValues={EMPTY}
      onSubmit={(draft) => addCost({ draft, currency })}
      onClose={onClose}
    >
      {({ values }) => (
        <LoadState of={bookings} empty={<p>{t("payments.noBookings")}</p>}>
          {(rows) => (
            <>
              <SelectField
                name="talentBookingId"
                label={t("payments.forWho")}
                required
                isSearchable
                options={rows.map(({ id: value, name: label }) => ({ value, label }))}
              />
              <SelectField
                name="what"
                label={t("payments.costKind")}
                options={KINDS.map((value) => ({ value, label: t(`payments.what.${value}`) }))}
              />
              <MoneyField
                name="amountCents"
                label={currency ? t("payments.amount", { currency }) : t("payments.amountNoCurrency")}
                hint={values.what === "per_diem" && t("payments.perDiemHint")}
                currency={currency}
                required
              />
              <DateField name="dueDate" label={t("payments.dueDate")} />
              <TextAreaField name="description" label={t("payments.description")} />
            </>
          )}
        </LoadState>
      )}
    </FormDialog>
  );
}
