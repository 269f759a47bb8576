import { MoneyField } from "@/kernel/form/MoneyField";
import { FieldRow } from "@/kit/form/Field";
import { useTraderLabels } from "./useTraderLabels";

/** What a trader has taken, of which the card and the cash may be told too. */
export function TakingsFields({ currency }: { currency: string }) {
  const { t } = useTraderLabels();
  return (
    <>
      <MoneyField
        name="grossCents"
        label={currency ? t("takings.fields.grossIn", { currency }) : t("takings.fields.gross")}
        currency={currency}
        required
      />
      <FieldRow>
        <MoneyField name="cardCents" label={t("takings.fields.cardOptional")} currency={currency} />
        <MoneyField name="cashCents" label={t("takings.fields.cashOptional")} currency={currency} />
      </FieldRow>
    </>
  );
}
