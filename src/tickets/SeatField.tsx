import { useQuery } from "@tanstack/react-query";
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { flag, list, record, text } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { noted } from "@/kit/values/sentences";
import { seatsPath } from "./seating/map/seat-service";

const FreeSeats = record({ isSeated: flag, names: list(text), wheelchairNames: list(text) });

interface SeatFieldProps {
  name: string;
  label: string;
  eventId: string;
  ticket: { ticketHash: string; seatName: string };
}

/** A ticket's seat by its name: one of the free seats where the event has a map, else any text. */
export function SeatField({ eventId, ticket, ...field }: SeatFieldProps) {
  const { t } = useTranslation();
  const read = { path: `${seatsPath(eventId)}/free`, params: { ticket: ticket.ticketHash }, of: FreeSeats };
  const { data, isPending, refetch } = useQuery({ ...recordQuery(read), gcTime: 0 });
  const { hasErrors: isRefused } = useForm();
  useEffect(() => {
    if (isRefused) void refetch();
  }, [isRefused, refetch]);
  // What is typed, and the focus, would go with the field that isn't the right one.
  if (!data?.isSeated) return <TextField key={String(isPending)} {...field} disabled={isPending} required isFirst />;
  const options = [ticket.seatName, ...data.names].filter(Boolean).map((name) => ({
    value: name,
    label: data.wheelchairNames.includes(name) ? noted(name, t("common:wheelchairPlace")) : name,
  }));
  return <SelectField {...field} required isSearchable options={options} />;
}
