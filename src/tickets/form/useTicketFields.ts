/*
 * Gives a section of the ticket form its values, a way to patch them and a label for the kind of
 * row, where time slots take precedence over tables.
 */
import { useTranslation } from "react-i18next";
import { useForm } from "@/kit/form/useForm";
import type { TicketKind } from "../ticket-type";
import type { TicketTypeFormValues } from "./ticket-values";

/** What the sections of the ticket form work with. */
export function useTicketFields(kind: TicketKind = "ticket") {
  const { t } = useTranslation("events");
  const { values, patch } = useForm<TicketTypeFormValues>();
  const row = values.flagTicketHasTimeSlots ? "timeSlot" : kind === "table" ? "tableType" : "ticketType";
  return {
    t,
    values,
    typeLabel: t(`ticket.rows.${row}`),
    change: patch,
  };
}
