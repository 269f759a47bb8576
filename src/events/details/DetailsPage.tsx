/*
 * Lays out the details page of the open event: its status, the form, and the cards that depend on
 * the configuration or on the event no longer being a draft. On the way in, it also turns an error
 * message carried in the address into a notice and then removes it from there.
 */
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { useLocation, useNavigate } from "react-router";
import { notifyError } from "@/kernel/store/notices";
import { useHashScroll } from "@/kit/browser/useHashScroll";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { eventEditWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { AlternativeViewsCard } from "../alternative-views/AlternativeViewsCard";
import { withoutParameter } from "../container/publish-link";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { eventFormConfig } from "../form/form-config";
import { EventStatusCard } from "../status/EventStatusCard";
import { EventStatusNotice } from "../status/EventStatusNotice";
import { EventForm } from "./EventForm";

export function DetailsPage() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  useWalkthrough(eventEditWalkthrough);
  useReturnedError();
  useHashScroll();

  const facts = [event.isOnlineEvent && t("container.online"), t("container.eventId", { id: event.id })];
  return (
    <DashboardSectionShell title={t("common:details")} subtitle={facts.filter(Boolean).join(" · ")} width="focused">
      <EventStatusNotice event={event} />
      <EventForm event={event} />
      {eventFormConfig().appearance?.showEventAlternativeViews !== false && <AlternativeViewsCard event={event} />}
      {!event.flagDraft && <EventStatusCard event={event} />}
    </DashboardSectionShell>
  );
}

function decodeBase64(text: string): string | undefined {
  try {
    // URLSearchParams reads "+" as a space, so the spaces are turned back before decoding. atob
    // gives one character per byte, which the decoder then joins: "w7w=" gives two bytes and ends
    // as "ü".
    const bytes = Uint8Array.from(atob(text.replaceAll(" ", "+")), (sign) => sign.charCodeAt(0));
    return new TextDecoder("utf-8", { fatal: true }).decode(bytes);
  } catch {
    // Broken base64 and invalid UTF-8 both end here, since the fatal option makes the decoder
    // throw.
    return undefined;
  }
}

/** Shows, once, the failure with which an outside flow has sent the user back. */
function useReturnedError(): void {
  const { search } = useLocation();
  const navigate = useNavigate();
  useEffect(() => {
    const encoded = new URLSearchParams(search).get("error_message");
    // Only a missing parameter stops here. An empty or unreadable one shows no notice but is still
    // removed below.
    if (encoded === null) return;
    const message = decodeBase64(encoded);
    if (message) notifyError(message, 5);
    // Replacing the history entry keeps the Back button from showing the message again. The
    // changed search runs the effect once more, which then finds no parameter and stops.
    void navigate({ search: withoutParameter(search, "error_message") }, { replace: true });
  }, [search, navigate]);
}
