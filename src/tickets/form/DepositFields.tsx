/*
 * Lets a ticket's price be a deposit that is refunded on check-in, with a deadline and a
 * confirmation of the terms. All lasting values live in the ticket form, which both components
 * read and change through useTicketFields. The deadline's single select covers two form values,
 * and further inputs appear below it for typed minutes or for an exact time.
 */
import { useState } from "react";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { Link } from "react-router";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Field, FieldRow } from "@/kit/form/Field";
import { sentenceGap } from "@/kit/values/sentences";
import type { DepositDeadlineMode } from "../ticket-type";
import { DeadlineSelect } from "./DeadlineSelect";
import { areDepositTermsConfirmed, depositTermsHash, eventMinutes, isOffsetMode } from "./deposit";
import { DateField, FlagField } from "./fields";
import type { TicketFormContext } from "./ticket-form-context";
import { useTicketFields } from "./useTicketFields";

/** Makes the price a deposit that the holder gets back on check-in. */
export function DepositFields({ context }: { context: TicketFormContext }) {
  const { t, values, change, typeLabel } = useTicketFields();
  // Takes the place of the usual description while payments are not ready. The link needs an event
  // id for its path, so it is left out without one.
  const unavailable = (
    <span className="tw:text-ink-soft">
      {t("tickets.fundlarkCardUnavailable")}
      {sentenceGap()}
      {context.eventId && (
        <Link to={`/event/${context.eventId}/payment`} target="_blank" className="tw:text-accent tw:underline">
          {t("tickets.fundlarkOpenPayments")}
        </Link>
      )}
    </span>
  );
  // The flag is locked only while it is off and payments are not ready, so one that is already on
  // can still be turned off. Ticking the confirmation also stores a hash of the terms as they
  // stand, and the checkbox asks areDepositTermsConfirmed instead of reading the bare flag.
  return (
    <FlagField
      name="flagRefundedUponCheckIn"
      label={t("tickets.refundDepositOnCheckIn", { typeLabel })}
      description={context.fundlarkPaymentsReady ? t("tickets.refundDepositOnCheckInHelp", { typeLabel }) : unavailable}
      disabled={!context.fundlarkPaymentsReady && !values.flagRefundedUponCheckIn}
    >
      <DeadlineFields context={context} />
      <Field name="fundlarkConfirmed" hint={t("tickets.fundlarkConfirmationHelp")}>
        {() => (
          <TwCheckbox
            label={t("tickets.fundlarkConfirmation")}
            checked={areDepositTermsConfirmed(values)}
            onChange={({ target }) =>
              change({ fundlarkConfirmed: target.checked, fundlarkConfigurationHash: depositTermsHash(values) })
            }
          />
        )}
      </Field>
    </FlagField>
  );
}

function DeadlineFields({ context }: { context: TicketFormContext }) {
  const { t, values, change } = useTicketFields();
  const { flagRefundedUponCheckInDeadlineMode: mode, flagRefundedUponCheckInDeadlineOffsetMinutes: offset } = values;
  // Kept as state, because the offset stops being empty at the first digit typed. Derived from the
  // offset alone, the input would vanish at that moment.
  const [typesMinutes, setTypesMinutes] = useState(isOffsetMode(mode) && !offset);

  function choose(next: DepositDeadlineMode, minutes: string) {
    // A preset such as "after_start" with "30" hides the minutes input; an offset mode with empty
    // minutes shows it and clears the stored offset.
    setTypesMinutes(isOffsetMode(next) && !minutes);
    change({ flagRefundedUponCheckInDeadlineMode: next, flagRefundedUponCheckInDeadlineOffsetMinutes: minutes });
  }

  const offsetName = "flagRefundedUponCheckInDeadlineOffsetMinutes";
  // The offset's name belongs to one field at a time: to the select for a preset, and to the text
  // input while minutes are typed. The select then goes by the mode's name.
  return (
    <>
      <Field
        name={typesMinutes ? "flagRefundedUponCheckInDeadlineMode" : offsetName}
        label={t("tickets.refundDepositDeadline")}
        hint={t("tickets.refundDepositDeadlineHelp")}
      >
        {({ id }) => (
          <DeadlineSelect
            id={id}
            eventMinutes={eventMinutes(context)}
            mode={mode}
            minutes={typesMinutes ? "" : offset}
            onChange={choose}
          />
        )}
      </Field>
      {typesMinutes && (
        <FieldRow>
          <FigureTextField
            name={offsetName}
            label={t(`tickets.refundDepositMinutes${mode === "after_start" ? "AfterStart" : "BeforeEnd"}`)}
            required
          />
        </FieldRow>
      )}
      {mode === "specific_time" && (
        <FieldRow>
          <DateField
            isEnd
            wholeEnd={context.eventEndDate}
            name="flagRefundedUponCheckInDeadline"
            label={t("tickets.dateAndTime")}
            required
          />
        </FieldRow>
      )}
    </>
  );
}
