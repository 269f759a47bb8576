import { useState } from "react";
import { Link } from "react-router";
import { Select } from "@/kit/Select";
import { TwCheckbox } from "@/kit/TwCheckbox";
import type { DepositDeadlineMode } from "../ticket-type";
import {
  areDepositTermsConfirmed,
  depositTermsHash,
  eventMinutes,
  isOffsetMode,
  refundDepositTimingOptions,
} from "./deposit";
import { CountField, DateField, Field, FieldRow, FlagField } from "./fields";
import { readCount } from "./figures";
import type { TicketFormContext } from "./ticket-form-context";
import { useTicketFields } from "./useTicketFields";

/** Makes the price a deposit that the holder gets back on check-in. */
export function DepositFields({ context }: { context: TicketFormContext }) {
  const { t, values, change, typeLabel } = useTicketFields();
  const isUnavailable = !context.fundlarkPaymentsReady && !values.flagRefundedUponCheckIn;
  const unavailable = (
    <span className="tw:text-ink-soft">
      {t("tickets.fundlarkCardUnavailable")}{" "}
      {context.eventId && (
        <Link to={`/event/${context.eventId}/payment`} target="_blank" className="tw:text-accent tw:underline">
          {t("tickets.fundlarkOpenPayments")}
        </Link>
      )}
    </span>
  );
  return (
    <FlagField
      name="flagRefundedUponCheckIn"
      label={t("tickets.refundDepositOnCheckIn", { typeLabel })}
      description={isUnavailable ? unavailable : t("tickets.refundDepositOnCheckInHelp", { typeLabel })}
      disabled={isUnavailable}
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
  const [typesMinutes, setTypesMinutes] = useState(isOffsetMode(mode) && !offset);
  const options = [
    { value: "none", label: t("tickets.refundDepositThroughoutEvent") },
    ...refundDepositTimingOptions(eventMinutes(context), mode, typesMinutes ? null : readCount(offset), t),
    { value: "specific_time", label: t("tickets.refundDepositSpecificTime") },
  ];
  const chosen = isOffsetMode(mode) ? `${mode}:${typesMinutes ? "" : offset}` : mode;

  function choose(value = "none") {
    const [side = "", minutes] = value.split(":");
    const next: DepositDeadlineMode = isOffsetMode(side) || side === "specific_time" ? side : "none";
    setTypesMinutes(minutes === "");
    change({ flagRefundedUponCheckInDeadlineMode: next, flagRefundedUponCheckInDeadlineOffsetMinutes: minutes ?? "" });
  }

  const offsetName = "flagRefundedUponCheckInDeadlineOffsetMinutes";
  return (
    <>
      <Field
        name={typesMinutes ? "flagRefundedUponCheckInDeadlineMode" : offsetName}
        label={t("tickets.refundDepositDeadline")}
        hint={t("tickets.refundDepositDeadlineHelp")}
      >
        {({ id }) => (
          <Select
            id={id}
            options={options}
            value={options.find(({ value }) => value === chosen)}
            onChange={(option) => choose(option?.value)}
          />
        )}
      </Field>
      {typesMinutes && (
        <FieldRow>
          <CountField
            name={offsetName}
            label={t(`tickets.refundDepositMinutes${mode === "after_start" ? "AfterStart" : "BeforeEnd"}`)}
            required
          />
        </FieldRow>
      )}
      {mode === "specific_time" && (
        <FieldRow>
          <DateField name="flagRefundedUponCheckInDeadline" label={t("tickets.dateAndTime")} required />
        </FieldRow>
      )}
    </>
  );
}
