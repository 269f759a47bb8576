/*
 * Lists the time slots held in the form, and lets each be edited in a small dialog or removed
 * before the save. An empty quantity or price on a slot stands for the type's own figure: it is
 * filled in for the list and the dialog, and emptied again on submit if it still matches. Each
 * change hands a new timeSlots array to the form. The dialog is open for as long as edited holds a
 * slot.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { FieldRow } from "@/kit/form/Field";
import { useField } from "@/kit/form/useForm";
import { FormDialog } from "@/kernel/form/FormDialog";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { slotDayLabel, slotTimeLabel } from "../slot-groups";
import { checkAmount, checkCount, onlyErrors } from "./checks";
import { FlagField } from "./fields";
import { readAmount, toCurrencyPrices } from "./figures";
import { RowButton } from "./RowButton";
import type { TicketTypeFormValues } from "./ticket-values";
import type { TimeSlotValues } from "./time-slots";
import { useTicketFields } from "./useTicketFields";

/**
 * Limits the rows alone, not the count above them: 45 slots are counted as 45, with 30 rows and a
 * button that shows all.
 */
const SHOWN_AT_FIRST = 30;

/** The slots that the save will create; each can be changed or left out. */
export function TimeSlotList() {
  const { t, values, change } = useTicketFields();
  const format = useFormat();
  const [edited, setEdited] = useState<TimeSlotValues>();
  const [showsAll, setShowsAll] = useState(false);
  const { timeSlots: slots, selectedCurrency: currency } = values;
  // The cut has to start at the first slot, because the trash button uses the row's index as the
  // index in the full list.
  const shown = showsAll ? slots : slots.slice(0, SHOWN_AT_FIRST);

  return (
    <div className="tw:rounded-card tw:border tw:border-line tw:text-sm">
      <div className="tw:flex tw:flex-wrap tw:justify-between tw:gap-x-4 tw:px-3 tw:py-2">
        <output className="tw:font-medium">{t("tickets.slots.count", { count: slots.length })}</output>
        <span className="tw:text-ink-soft">{t("tickets.slots.rebuilt")}</span>
      </div>
      <ul className="tw:max-h-64 tw:overflow-y-auto">
        {shown.map((slot, index) => {
          const day = slotDayLabel(slot.checkInStart, format.locale);
          const time = `${slotTimeLabel(slot.checkInStart, format.locale)} – ${slotTimeLabel(slot.checkInEnd, format.locale)}`;
          // The figures are texts, so a slot price of "0" isn't empty and wins over a type price
          // of "15"; only an empty text falls back.
          const price = readAmount(slot.price || values.faceValue, currency);
          // Gives "20 × " and the formatted price when both are there. The price is tested against
          // null, so that an amount of 0 is still shown, while an unreadable one becomes false and
          // is filtered out, which leaves the quantity alone.
          const figures = [slot.maxInventory || values.maxInventory, price !== null && format.money(price, currency)];
          const name = `${day}, ${time}`;
          // The start is the key of the row, so slots in one list need different starts. A slot
          // that is switched off stays here, struck through; the trash button takes it out of the
          // list.
          return (
            <li
              key={slot.checkInStart}
              className="tw:flex tw:items-center tw:gap-1 tw:border-t tw:border-line tw:py-1 tw:pr-1.5 tw:pl-3"
            >
              <span
                className={cn(
                  "tw:flex tw:flex-1 tw:flex-wrap tw:justify-between tw:gap-x-4 tw:pr-2 tw:tabular-nums",
                  !slot.active && "tw:text-ink-faint tw:line-through",
                )}
              >
                <span>
                  {day}, <span className="tw:whitespace-nowrap">{time}</span>
                </span>
                <span className="tw:text-ink-soft">{figures.filter(Boolean).join(" × ")}</span>
              </span>
              <RowButton icon="edit" label={t("tickets.editNamed", { name })} onClick={() => setEdited(slot)} />
              <RowButton
                icon="trash"
                label={t("tickets.removeNamed", { name })}
                onClick={() => change({ timeSlots: slots.toSpliced(index, 1) })}
              />
            </li>
          );
        })}
        {shown.length < slots.length && (
          <li className="tw:border-t tw:border-line tw:p-1">
            <Button variant="ghost" size="sm" fullWidth onClick={() => setShowsAll(true)}>
              {t("tickets.slots.showAll")}
            </Button>
          </li>
        )}
      </ul>
      {edited && (
        <FormDialog
          size="sm"
          title={t("ticket.timeSlots.editTimeSlot")}
          submitLabel={t("common:update")}
          initialValues={{
            ...edited,
            maxInventory: edited.maxInventory || values.maxInventory,
            price: edited.price || values.faceValue,
          }}
          validate={({ maxInventory, price }) =>
            onlyErrors({
              maxInventory: checkCount(maxInventory, 1, t, { isRequired: true }),
              price: checkAmount(price, currency, t, { isRequired: true }),
            })
          }
          onSubmit={(slot) => {
            // A figure that equals the type's keeps following it.
            const maxInventory = slot.maxInventory === values.maxInventory ? "" : slot.maxInventory;
            // Compared as text: at a type price of "15", a slot submitted with "15" is stored
            // empty and moves along when the type goes to "18", while "15.00" would stay as the
            // slot's own price.
            const price = slot.price === values.faceValue ? "" : slot.price;
            // The slot is found by identity, so edited must be the very object in the list and not
            // a copy. A miss would give -1, which with takes as the last position, and the wrong
            // slot would be replaced.
            change({ timeSlots: slots.with(slots.indexOf(edited), { ...slot, maxInventory, price }) });
          }}
          onClose={() => setEdited(undefined)}
        >
          <FlagField name="active" label={t("common:enabled")} />
          <FieldRow>
            <FigureTextField name="maxInventory" label={t("ticket.timeSlots.maximumNumberOfSales")} required isFirst />
            <SlotPriceField type={values} />
          </FieldRow>
        </FormDialog>
      )}
    </div>
  );
}

/** A slot is created with a price in the event's own currency, and takes the others from its type. */
function SlotPriceField({ type }: { type: TicketTypeFormValues }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  // This is the price in the dialog's form, so the hint follows what is being typed. The type's
  // values come in as a prop for comparison.
  const { value } = useField<string>("price");
  // While the price equals the type's there is nothing to point out. Once it differs, say "12"
  // where the type has "15", the hint names the type's prices in its other currencies, which this
  // input leaves as they are.
  const others = value === type.faceValue ? [] : toCurrencyPrices(type.currencies);
  const hint = t("tickets.slots.otherPrices", {
    currencies: format.and(others.map(({ currency }) => currency)),
    prices: format.and(others.map(({ currency, faceValue }) => format.money(faceValue, currency))),
  });
  return (
    <FigureTextField
      name="price"
      label={t("common:price")}
      hint={others.length > 0 && hint}
      currency={type.selectedCurrency}
      required
    />
  );
}
