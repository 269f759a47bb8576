/*
 * Turns a journey's tracking and travel papers into translated text. Tracking answers with one
 * line, readiness with a list that is empty when there is nothing to report.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { TravelReservation } from "../travel-reservations";

/** What a journey's row and its drawer both say of it. */
export function useTravelWords() {
  const { t, i18n } = useTranslation("eventManagement", { keyPrefix: "travel" });
  const format = useFormat();
  return {
    tracking({ trackingEnabled, trackingProvider, segments }: TravelReservation): string {
      if (!trackingEnabled) return t("tracking.disabled");
      if (trackingProvider === "manual") return t("tracking.manual");
      // Statuses without a text of their own are passed over, and the first leg that has one wins.
      // The lookup spells out namespace and prefix.
      const problem = segments
        .map(({ providerStatus }) => `trackingErrors.${providerStatus}`)
        .find((key) => i18n.exists(`eventManagement:travel.${key}`));
      if (problem) return t(problem);
      // Legs never tracked drop out. Stamps are sorted as text, so the last is the latest as long
      // as they share one format.
      const last = segments
        .flatMap(({ lastTrackedAt }) => lastTrackedAt ?? [])
        .toSorted()
        .at(-1);
      return last ? t("tracking.updatedAt", { time: format.moment(last) }) : t("tracking.notTrackedYet");
    },
    /** What keeps them from travelling, if anything. */
    readiness({ passportStatus, visaStatus, checkInStatus }: TravelReservation): string[] {
      return [
        !["not_required", "verified", "received"].includes(passportStatus) &&
          t("readiness.passport", { status: t(`documentStatus.${passportStatus}`) }),
        !["not_required", "approved"].includes(visaStatus) &&
          t("readiness.visa", { status: t(`visaStatus.${visaStatus}`) }),
        ["ready", "blocked"].includes(checkInStatus) &&
          t("readiness.checkIn", { status: t(`checkInStatus.${checkInStatus}`) }),
      ].filter((part) => part !== false);
    },
  };
}
