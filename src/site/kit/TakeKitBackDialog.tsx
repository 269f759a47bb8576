/*
 * Takes back kit that is on loan, with one form for two cases. A single loan can come back in
 * part, through `returnLoan`, while several go through `returnMany` with one condition for all and
 * no quantity.
 */
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { NumberField, RadioField } from "@/kit/form/fields";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";
import { loanedThing, stillOutOf, useKitActions, type KitLoan } from "./kit";
import { CONDITIONS } from "./KitFields";

/** Takes one loan back, whole or in part, or several at once. */
export function TakeKitBackDialog({ loans, onClose }: { loans: KitLoan[]; onClose: () => void }) {
  const { t, conditionLabel } = useLostPropertyLabels();
  const { returnLoan, returnMany } = useKitActions(useWorkspace().eventId);
  const [loan] = loans;
  // Holds the loan itself when there is exactly one and is falsy otherwise, so it both picks the
  // case and gives the loan to work with.
  const one = loans.length === 1 && loan;
  const title = one
    ? t("takeBack.title", { item: loanedThing(one), name: one.holderName })
    : t("takeBack.titleMany", { count: stillOutOf(loans) });
  // With three loans, no damaged one starts the form at "good", three start it at "damaged", and
  // one or two leave it blank, which the required field below doesn't accept.
  const damaged = loans.filter(({ itemCondition }) => itemCondition === "damaged").length;
  // One answer for things that went out in different conditions has to be the user's own.
  const condition = !damaged ? "good" : damaged === loans.length ? "damaged" : "";
  // Fixed at opening. The quantity field appears only if more than one was out then; for a single
  // thing the starting quantity of 1 is submitted without being shown.
  const [opened] = useState({ quantity: loan?.stillOut ?? null, condition });
  return (
    <FormDialog<{ quantity: number | null; condition: string }>
      size="sm"
      title={title}
      submitLabel={t("actions.takeBack")}
      draftName={false}
      initialValues={opened}
      // A colleague may have taken the same things back.
      restsOn={loans.map(({ stillOut }) => stillOut)}
      onSubmit={({ quantity, condition }) =>
        one ? returnLoan({ loan: one, input: { quantity: quantity!, condition } }) : returnMany({ loans, condition })
      }
      onClose={onClose}
    >
      {one && opened.quantity! > 1 && (
        <NumberField
          name="quantity"
          label={t("takeBack.quantity")}
          min={1}
          max={one.stillOut}
          required={t("errors.codes.invalid_return_quantity")}
        />
      )}
      <RadioField
        name="condition"
        label={t("list.condition")}
        required={t("errors.codes.invalid_condition")}
        options={CONDITIONS.map((value) => ({ value, label: conditionLabel(value) }))}
      />
    </FormDialog>
  );
}
