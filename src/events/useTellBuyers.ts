import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { useMay } from "@/kernel/roles/useMay";
import { showToast } from "@/kit/popups/toast";
import { sentences } from "@/kit/values/sentences";
import { holdersAddress } from "@/messaging/holders-address";
import { sectionAddress } from "@/workspace/sections";
import { toFormClock } from "./form/wall-clock";

type Changed = "event" | "ticketType" | "seasonDay";

function useAsk(eventId: string, changed: Changed = "event") {
  const { t } = useTranslation("events", { keyPrefix: "statusActions.notice" });
  const navigate = useNavigate();
  const holders = holdersAddress(eventId, changed === "ticketType" ? "event_ticket_types" : "event_all");
  const toHolders = useMay("event.messaging") && holders;
  return (change: string, link = "openMessaging", address: string | false = toHolders) =>
    showToast(sentences(t(change), changed === "seasonDay" && t("nameDay")), "warning", {
      id: `${change}-${eventId}`,
      autoClose: false,
      ...(address && { action: { label: t(link), onClick: () => void navigate(address) } }),
    });
}

/**
 * Asks whoever has given buyers another start, or other terms of entry, to tell them: no email does by itself. One does
 * about another place, but only to buyers. Where it concerns a ticket type, whoever writes chooses the types. No message
 * goes to the holders of a single day of a season, so it has to name the day.
 */
export function useTellBuyers(eventId: string, changed?: Changed) {
  const ask = useAsk(eventId, changed);
  const mayWriteToCrew = useMay("event.workspace");
  return (startBefore: string | null | undefined, start: string, hasOtherEntry = false, knowsOtherPlace = false) => {
    const hasOtherStart = toFormClock(startBefore) !== toFormClock(start);
    if (hasOtherStart || hasOtherEntry) ask(hasOtherStart ? "newStart" : "newEntry");
    if (knowsOtherPlace && !hasOtherStart && mayWriteToCrew)
      ask("crewToDo", "openCrewMessages", sectionAddress(eventId, "messages"));
  };
}

/** The same for a minimum age that some buyers may not have reached. */
export function useTellOfAge(eventId: string) {
  const ask = useAsk(eventId);
  return (before: string, age: string) => void (Number(age) > Number(before) && ask("higherAge"));
}
