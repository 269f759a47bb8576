/*
 * Words the warning before a view is deleted, adding which tickets that frees or, when there are
 * none, that the event stays.
 */
import { useTranslation } from "react-i18next";
import { sentences } from "@/kit/values/sentences";
import { useFreedTickets } from "./useFreedTickets";

export function DeletionWarning({ eventId, viewId }: { eventId: string; viewId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "alternativeView" });
  const freedTickets = useFreedTickets(eventId)(viewId);
  return sentences(t("deleteWarning"), freedTickets === "" ? t("eventStays") : freedTickets);
}
