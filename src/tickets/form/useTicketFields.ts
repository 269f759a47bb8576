import { useFormikContext } from "formik";
import { useTranslation } from "react-i18next";
import type { TicketKind } from "../ticket-type";
import type { TicketTypeFormValues } from "./ticket-values";

/** What the sections of the ticket form work with. */
export function useTicketFields(kind: TicketKind = "ticket") {
  const { t } = useTranslation("events");
  const { values, initialValues, setValues } = useFormikContext<TicketTypeFormValues>();
  const row = values.flagTicketHasTimeSlots ? "timeSlot" : kind === "table" ? "tableType" : "ticketType";
  return {
    t,
    values,
    initialValues,
    typeLabel: t(`ticket.rows.${row}`),
    change: (changes: Partial<TicketTypeFormValues>) => void setValues((current) => ({ ...current, ...changes })),
  };
}
