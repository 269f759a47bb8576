import { useTranslation } from "react-i18next";
import { toFormClock } from "./form/wall-clock";

/** Tells whoever gives ticket sales another start that what was to announce it doesn't move with it. */
export function useSalesStartHint(salesStart: string | undefined, saved: string | undefined): string | undefined {
  const { t } = useTranslation("events");
  const isMoved = !!salesStart && !!saved && toFormClock(salesStart) !== toFormClock(saved);
  return isMoved ? t("dates.announcementsStay") : undefined;
}
