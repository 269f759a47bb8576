import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { useMay } from "@/kernel/roles/useMay";
import { showToast } from "@/kit/popups/toast";
import { toFormClock } from "./form/wall-clock";

/** Asks whoever has given buyers another start, or other terms of entry, to tell them: no email does by itself. */
export function useTellBuyers(eventId: string) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions.notice" });
  const navigate = useNavigate();
  const mayWrite = useMay("event.messaging");
  return (startBefore: string | null | undefined, start: string, hasOtherEntry = false) => {
    const hasOtherStart = toFormClock(startBefore) !== toFormClock(start);
    if (!hasOtherStart && !hasOtherEntry) return;
    const openMessaging = { label: t("openMessaging"), onClick: () => void navigate(`/event/${eventId}/messaging`) };
    const change = hasOtherStart ? "newStart" : "newEntry";
    showToast(t(change), "warning", {
      id: `${change}-${eventId}`,
      autoClose: false,
      ...(mayWrite && { action: openMessaging }),
    });
  };
}
