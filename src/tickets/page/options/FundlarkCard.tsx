/*
 * Shows the switch that turns an event's tickets into deposits and, inside it, the refund deadline
 * and the organiser's confirmation. The values live in the surrounding Formik form, so the card
 * works only below a Formik provider whose values are TicketOptions. Edits to the switch or the
 * deadline go through changeTerms, which also withdraws the confirmation, while the checkbox
 * writes the confirmation alone. The one piece of local state decides whether the deadline's
 * minutes are typed in a field or picked in the select.
 */
import { useFormikContext } from "formik";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FigureInput } from "@/kernel/form/FigureInput";
import type { Event } from "@/kernel/events/event";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { FormField } from "@/kit/form/FormField";
import { ToggleCard } from "@/kit/inputs/ToggleCard";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { DeadlineSelect } from "../../form/DeadlineSelect";
import { isOffsetMode } from "../../form/deposit";
import { lengthInMinutes, type TicketOptions } from "./ticket-options";

/** Makes every ticket of the event a deposit that checking in gives back. */
export function FundlarkCard({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  const { values, setValues } = useFormikContext<TicketOptions>();
  const { fundlarkDeadlineMode: mode, fundlarkDeadlineOffsetMinutes: offset } = values;
  // Not part of the form's values, so it is neither saved nor reset with them. After a fresh mount
  // it is false, and a saved figure such as "90" goes to the select first.
  const [wantsOwnMinutes, setWantsOwnMinutes] = useState(false);
  // A confirmation holds only for the terms that it was given for.
  const changeTerms = (terms: Partial<TicketOptions>) =>
    void setValues({ ...values, ...terms, fundlarkConfirmed: false });

  // An empty text and "0" both turn into 0, so an offset mode without a usable figure opens the
  // minutes field by itself. With "90" the field shows only if the user has asked for it. The
  // other modes never show it, whatever the local state says.
  const hasOwnMinutes = isOffsetMode(mode) && (wantsOwnMinutes || !Number(offset));

  return (
    <ToggleCard
      title={t("tickets.fundlarkTitle")}
      iconName="refund"
      checked={values.flagFundlarkEnabled}
      onChange={(flagFundlarkEnabled) => changeTerms({ flagFundlarkEnabled })}
      subText={t("tickets.fundlarkCardRequired")}
      footer={<span className="tw:text-ink-soft">{t("ticketOptions.fundlarkText")}</span>}
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <FormField
          name="fundlarkDeadline"
          label={t("tickets.refundDepositDeadline")}
          htmlFor="fundlarkDeadlineMode"
          hint={t("tickets.refundDepositDeadlineHelp")}
        >
          {() => (
            <div className="tw:grid tw:grid-cols-1 tw:gap-2">
              <DeadlineSelect
                id="fundlarkDeadlineMode"
                eventMinutes={lengthInMinutes(event)}
                mode={mode}
                minutes={hasOwnMinutes ? "" : offset}
                onChange={(fundlarkDeadlineMode, minutes) => {
                  // A choice that comes without minutes means that the user is to type them.
                  setWantsOwnMinutes(!minutes);
                  // Mode and minutes go in one call. changeTerms spreads the values of the current
                  // render, so a second call in the same handler would put back what the first had
                  // changed.
                  changeTerms({ fundlarkDeadlineMode, fundlarkDeadlineOffsetMinutes: minutes });
                }}
              />
              {mode === "specific_time" && (
                <DatePicker
                  isEnd
                  wholeEnd={event.endDate}
                  ariaLabel={t("tickets.refundDepositSpecificTime")}
                  value={values.fundlarkDeadline}
                  onChange={(fundlarkDeadline) => changeTerms({ fundlarkDeadline })}
                />
              )}
              {hasOwnMinutes && (
                <FigureInput
                  aria-label={t(`tickets.refundDepositMinutes${mode === "after_start" ? "AfterStart" : "BeforeEnd"}`)}
                  value={offset}
                  onChange={(fundlarkDeadlineOffsetMinutes) => {
                    // Without this the field would vanish while typing: after the first digit of
                    // "90" the offset is 9, which no longer counts as missing.
                    setWantsOwnMinutes(true);
                    changeTerms({ fundlarkDeadlineOffsetMinutes });
                  }}
                />
              )}
            </div>
          )}
        </FormField>
        <FormField<boolean> name="fundlarkConfirmed" hint={t("tickets.fundlarkConfirmationHelp")}>
          {({ field: { value, id }, helpers }) => (
            <TwCheckbox
              id={id}
              label={t("tickets.fundlarkConfirmation")}
              checked={value}
              onChange={({ target }) => helpers.setValue(target.checked)}
            />
          )}
        </FormField>
      </div>
    </ToggleCard>
  );
}
