/*
 * Records what a team brings back from an equipment order, with a quantity and a condition for
 * each line that is still out. The form starts with everything returned, and the user lowers or
 * empties what isn't there. It keeps its own lines from the moment it opens, while names and
 * remaining counts are read from the current `order`, so the two are matched by line id.
 */
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField, TextAreaField } from "@/kit/form/fields";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { EquipmentOrder } from "../equipment";
import { useEquipmentLabels } from "../useEquipmentLabels";
import { kitItems } from "./kit-items";
import { useEquipmentOrderActions } from "./useEquipmentOrderActions";

/**
 * These values are sent as they are and also end the translation key `takeBack.conditions.…`, so
 * another condition needs a label under the same name.
 */
const CONDITIONS = ["good", "damaged", "lost"];

/** Takes back what an outside team still has of an order, all of it unless told otherwise. */
export function TakeBackDialog({ order, onClose }: { order: EquipmentOrder; onClose: () => void }) {
  const { t } = useEquipmentLabels();
  const { takeBack } = useEquipmentOrderActions(useWorkspace().eventId);
  // Only damaged kit that is partly or wholly out matters here. It is matched to the order's lines
  // by item name below, and a match leaves the condition blank.
  const damaged = useCollection(kitItems).rows.filter(({ condition, out }) => condition === "damaged" && out > 0);
  const lines = order.lines
    .filter(({ stillOut }) => stillOut > 0)
    .map(({ id, itemName, stillOut }) => ({
      lineId: id,
      quantity: stillOut as number | null,
      // Where the team may have a damaged one, whoever takes it back says how it is.
      condition: damaged.some(({ name }) => name === itemName) ? "" : "good",
    }));
  // State keeps the first set of lines, so a refresh of `order` doesn't change what the form
  // started from.
  const [opened] = useState({ lines, note: "" });
  // Lines with an empty or zero quantity are left out of what is sent: with 2 radios and an
  // emptied second line, just the radios go. That is why a condition is required only beside a
  // quantity. A note of nothing but spaces is sent as null.
  return (
    <FormDialog
      title={t("takeBack.title", { number: order.number, name: order.organisation.name })}
      submitLabel={t("takeBack.confirm")}
      cancelLabel={t("actions.back")}
      draftName={false}
      initialValues={opened}
      // A colleague may have taken the same things back.
      restsOn={order.lines.map(({ stillOut }) => stillOut)}
      onSubmit={(values) =>
        takeBack({
          orderId: order.id,
          input: {
            lines: values.lines.flatMap(({ quantity, ...line }) => (quantity ? { ...line, quantity } : [])),
            note: values.note.trim() || null,
          },
        })
      }
      onClose={onClose}
    >
      {({ values }) => (
        <>
          {/* By the form's own lines: a colleague may take some back meanwhile. */}
          {values.lines.map(({ lineId: id }, place) => {
            // The position in the form can't be used to look in the order, because lines with
            // nothing out were filtered away: if the order has 0 and 8 out, place 0 of the form is
            // the order's second line. A line that can't be found shows no name and a maximum of
            // 0.
            const { itemName = "", stillOut = 0 } = order.lines.find((line) => line.id === id) ?? {};
            return (
              <fieldset key={id} className="tw:border-0">
                <legend className="tw:mb-2">
                  <span className="tw:font-medium">{itemName}</span>{" "}
                  <span className="tw:text-ink-soft">{t("takeBack.stillOut", { count: stillOut })}</span>
                </legend>
                <FieldRow>
                  <NumberField
                    id={`take-back-${id}`}
                    name={`lines.${place}.quantity`}
                    label={t("takeBack.quantity")}
                    max={stillOut}
                  />
                  <SelectField
                    id={`take-back-condition-${id}`}
                    name={`lines.${place}.condition`}
                    label={t("takeBack.condition")}
                    required={!!values.lines[place]!.quantity}
                    options={CONDITIONS.map((value) => ({ value, label: t(`takeBack.conditions.${value}`) }))}
                  />
                </FieldRow>
              </fieldset>
            );
          })}
          <TextAreaField id="take-back-note" name="note" label={t("takeBack.note")} rows={2} />
        </>
      )}
    </FormDialog>
  );
}
