/*
 * Asks who takes a piece of kit, how many and when it is due back, and turns the answers into one
 * `checkOut` call. `KitHolderPicker` fills in the holder. An item with a tag gets no quantity
 * field, so it goes out with the starting quantity of 1.
 */
import { useState } from "react";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { fromFieldTime } from "@/kernel/format/dates";
import { DateField, NumberField } from "@/kit/form/fields";
import { availableOf, kitItems, type KitItem } from "./kit-items";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";
import { useKitActions, type KitHolder } from "./kit";
import { KitHolderPicker } from "./KitHolderPicker";

interface HandOutValues {
  /**
   * Null until somebody is chosen. The `!` marks in `onSubmit` count on the holder and quantity
   * fields being required.
   */
  holder: KitHolder | null;
  quantity: number | null;
  /**
   * The field's own text, which `fromFieldTime` converts only on submit; it may stay empty, as the
   * field isn't required.
   */
  dueBackAt: string;
}

const NOTHING: HandOutValues = { holder: null, quantity: 1, dueBackAt: "" };

export function HandOutDialog({ item, onClose }: { item: KitItem; onClose: () => void }) {
  const { t } = useLostPropertyLabels();
  const { id: eventId } = useOpenEvent();
  const { checkOut } = useKitActions(eventId);
  const available = availableOf(item);
  // Kept in state so that the usual day stays the same while the dialog is open, instead of moving
  // with each render.
  const [openedAt] = useState(() => new Date());
  return (
    <FormDialog<HandOutValues>
      size="sm"
      title={t("handOut.title", { item: kitItems.nameOf(item) })}
      submitLabel={t("actions.handOut")}
      draftName={false}
      initialValues={NOTHING}
      onSubmit={({ holder, quantity, dueBackAt }) =>
        checkOut({
          item,
          quantity: quantity!,
          holder: { ...holder!, name: holder!.name.trim() },
          dueBackAt: fromFieldTime(dueBackAt),
        })
      }
      onClose={onClose}
    >
      <KitHolderPicker eventId={eventId} />
      {!item.tag && (
        <NumberField
          name="quantity"
          label={t("addKit.quantity")}
          hint={t("handOut.available", { count: available })}
          min={1}
          required={t("errors.codes.invalid_quantity")}
        />
      )}
      <DateField name="dueBackAt" withTime isEnd usualDay={openedAt} label={t("handOut.dueBack")} />
    </FormDialog>
  );
}
