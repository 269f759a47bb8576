import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { useMay } from "@/kernel/roles/useMay";
import { showToast } from "@/kit/popups/toast";
import { sentences } from "@/kit/values/sentences";
import { holdersAddress } from "@/messaging/holders-address";
import { sectionAddress } from "@/workspace/sections";
import { toFormClock } from "./form/wall-clock";

/**
 * Asks whoever has given buyers another start, or other terms of entry, to tell them: no email does by itself. One does
 * about another place, but only to buyers. Where it concerns a ticket type, whoever writes chooses the types. No message
 * goes to the holders of a single day of a season, so it has to name the day.
 */
export function useTellBuyers(eventId: string, changed: "event" | "ticketType" | "seasonDay" = "event") {
  const { t } = useTranslation("events", { keyPrefix: "statusActions.notice" });
  const navigate = useNavigate();
  const [mayWrite, mayWriteToCrew] = [useMay("event.messaging"), useMay("event.workspace")];
  const ask = (change: string, link: string, address: string | false) =>
    showToast(sentences(t(change), changed === "seasonDay" && t("nameDay")), "warning", {
      id: `${change}-${eventId}`,
      autoClose: false,
      ...(address && { action: { label: t(link), onClick: () => void navigate(address) } }),
    });
  return (startBefore: string | null | undefined, start: string, hasOtherEntry = false, knowsOtherPlace = false) => {
    const hasOtherStart = toFormClock(startBefore) !== toFormClock(start);
    if (hasOtherStart || hasOtherEntry)
      ask(
        hasOtherStart ? "newStart" : "newEntry",
        "openMessaging",
        mayWrite && holdersAddress(eventId, changed === "ticketType" ? "event_ticket_types" : "event_all"),
      );
    if (knowsOtherPlace && !hasOtherStart && mayWriteToCrew)
      ask("crewToDo", "openCrewMessages", sectionAddress(eventId, "messages"));
  };
}
