import type { ReadPerson } from "./advancing";
import { useAdvancePlanLabels } from "./useAdvancePlanLabels";

/** What is known of somebody in a travel party, beside their name. */
export function PersonLine({ person: { role, email, dietary, room } }: { person: ReadPerson }) {
  const { t, needLabel } = useAdvancePlanLabels();
  const parts = [role, email, dietary && needLabel(dietary), room && t("party.roomLabel", { room })].filter(Boolean);
  return parts.length ? <div className="tw:text-sm tw:wrap-anywhere tw:text-ink-soft">{parts.join(" · ")}</div> : null;
}
