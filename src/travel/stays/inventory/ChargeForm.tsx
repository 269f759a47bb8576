/*
 * Edits a tax or fee of a property, or creates one when no charge is passed. The charge is turned
 * into form values, with the amount in minor units and the rate as a number, and turned back into
 * the request body on submit. Kind and calculation decide which fields are shown, and the submit
 * step applies the same conditions again, so values of hidden fields don't reach the request.
 * Saving itself is left to the caller.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { NumberField, RadioField, SelectField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { CALCS, type Charge, type RoomType } from "./accommodation";
import type { useInventoryActions } from "./useInventoryActions";

interface ChargeFormProps {
  propertyId: string;
  /**
   * Used both to read the stored amount into minor units and to write it back, so it has to be the
   * currency in which the charge is kept.
   */
  currency: string;
  roomTypes: RoomType[];
  /** None for a new one. */
  charge?: Charge;
  /**
   * Takes its type from the actions hook, so a change to what save accepts shows up here as a type
   * error.
   */
  onSave: ReturnType<typeof useInventoryActions>["save"];
  onClose: () => void;
}

export function ChargeForm({ propertyId, currency, roomTypes, charge, onSave, onClose }: ChargeFormProps) {
  const { t } = useTranslation("accommodation", { keyPrefix: "chargeForm" });
  const { t: tKind } = useTranslation("accommodation", { keyPrefix: "charges.kinds" });
  // Only an existing charge has a draft place, made from its id; a new one passes undefined. The
  // version is kept among the form values although no field shows it, because the submit step
  // needs it. The calculation, rate and amount are named as one undivided group, since a rate or
  // an amount means nothing without its calculation.
  return (
    <FormDialog
      title={t(charge ? "editTitle" : "createTitle")}
      draftPlace={charge && `charge/${charge.id}`}
      initialValues={{
        name: charge?.name ?? "",
        kind: charge?.kind ?? "tax",
        calc: charge?.calc ?? "percent",
        rate: charge?.rate ? Number(charge.rate) : null,
        amount: decimalToMinor(charge?.amount, currency),
        roomTypeId: charge?.roomTypeId ?? "",
        includedInPrice: charge?.includedInPrice ?? false,
        appliesToFees: charge?.appliesToFees ?? false,
        active: charge?.active ?? true,
        version: charge?.version ?? 0,
      }}
      undivided={[["calc", "rate", "amount"]]}
      onSubmit={({ version, ...values }) => {
        // Decides which of the two numbers is sent, and the other becomes null. A percent charge
        // of 7.5 gives the rate "7.5" and a null amount; a fixed charge gives a null rate and its
        // amount as a decimal. Whatever was typed before the calculation was switched is thus
        // dropped.
        const isPercent = values.calc === "percent";
        // The row with its id and version is present only for an existing charge, so its absence
        // marks a new one. Neither number is checked for null here: that rests on the rate and
        // amount fields being required while they are shown. The flag for fees is combined with
        // the conditions of its toggle, so one switched on before the kind changed to fee is saved
        // as false. Ids are strings in the form and numbers in the body, with null for a charge on
        // the whole property.
        return onSave({
          row: charge && { id: charge.id, version },
          body: {
            property_id: Number(propertyId),
            room_type_id: values.roomTypeId ? Number(values.roomTypeId) : null,
            name: values.name.trim(),
            kind: values.kind,
            calc: values.calc,
            rate: isPercent ? String(values.rate) : null,
            amount: isPercent ? null : minorToDecimal(values.amount!, currency),
            included_in_price: values.includedInPrice,
            applies_to_fees: isPercent && values.kind === "tax" && values.appliesToFees,
            active: values.active,
          },
        });
      }}
      onClose={onClose}
    >
      {({ values: { kind, calc } }) => (
        <>
          <TextField
            name="name"
            label={t("name")}
            placeholder={t("namePlaceholder")}
            required={t("nameRequired")}
            isFirst
          />
          <RadioField
            name="kind"
            label={t("kind")}
            options={["tax", "fee"].map((value) => ({ value, label: tKind(value) }))}
          />
          <SelectField
            name="calc"
            label={t("calc")}
            options={CALCS.map((value) => ({ value, label: t(`calcs.${value}`) }))}
            required
          />
          {calc === "percent" ? (
            <NumberField
              key="rate"
              name="rate"
              label={t("ratePercent")}
              placeholder={t("ratePlaceholder")}
              decimals={3}
              unreadable={t("percentInvalid")}
              required={t("percentInvalid")}
              check={(rate) => rate > 100 && t("percentInvalid")}
            />
          ) : (
            <MoneyField
              key="amount"
              name="amount"
              label={t("amountWithCurrency", { currency })}
              placeholder={t("amountPlaceholder")}
              currency={currency}
              unreadable={t("amountInvalid")}
              required={t("amountInvalid")}
              check={(amount) => amount <= 0 && t("amountInvalid")}
            />
          )}
          <DisclosurePanel title={t("moreOptions")}>
            <div className="tw:flex tw:flex-col tw:gap-4">
              <SelectField
                name="roomTypeId"
                label={t("appliesTo")}
                options={[
                  { value: "", label: t("wholeProperty") },
                  ...roomTypes.map(({ id, name }) => ({ value: id, label: name })),
                ]}
              />
              <ToggleField name="includedInPrice" label={t("includedInPrice")} hint={t("includedInPriceHelp")} />
              {kind === "tax" && calc === "percent" && (
                <ToggleField name="appliesToFees" label={t("appliesToFees")} hint={t("appliesToFeesHelp")} />
              )}
              <ToggleField name="active" label={t("active")} hint={t("activeHelp")} />
            </div>
          </DisclosurePanel>
        </>
      )}
    </FormDialog>
  );
}
