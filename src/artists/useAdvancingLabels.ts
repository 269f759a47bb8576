import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";

type Text = string | null | undefined;

const ROLES = [
  "agent",
  "manager",
  "tourManager",
  "productionManager",
  "fohEngineer",
  "lightingDesigner",
  "driver",
  "assistant",
] as const;

const wordsOf = (key: string) =>
  key
    .replaceAll(/([a-z])([A-Z])/g, "$1 $2")
    .replaceAll("_", " ")
    .toLowerCase();

/** The texts of advancing, also on the page that the act's team opens. */
export function useAdvancingLabels() {
  const { t, i18n } = useTranslation("eventAdvancing");
  const format = useFormat();

  /** The text under a key, in the words for speakers where it has them. */
  function labelAt(key: string, participantKind: Text): string | undefined {
    const name = ["speakerLabel", "label"].find(
      (each) => (each === "label" || participantKind === "speaker") && i18n.exists(`eventAdvancing:${key}.${each}`),
    );
    return name && t(`${key}.${name}`);
  }

  return {
    t,
    sectionLabel: (section: { sectionKey: string; label?: string }, participantKind?: Text): string =>
      labelAt(`sections.${section.sectionKey}`, participantKind) ?? (section.label || section.sectionKey),
    fieldLabel(sectionKey: string, fieldKey: string, participantKind?: Text): string {
      const words = wordsOf(fieldKey);
      return (
        labelAt(`fields.${sectionKey}.${fieldKey}`, participantKind) ?? words.charAt(0).toUpperCase() + words.slice(1)
      );
    },
    /** A day or time on the event's clock, as it is written there. */
    formatDate(date: Text, withWeekday = false): string {
      if (!date) return "";
      if (!withWeekday)
        return format.venueDay(date, { day: "numeric", month: "short", year: "numeric", fallback: date });
      const write = date.length > 10 ? format.shortVenueTime : format.shortDay;
      return write(date, { fallback: date });
    },
    /** The day on which something happened or ends, on the viewer's clock. */
    formatInstantDay: (at: string): string => (at ? format.day(at, { fallback: at }) : ""),
    /** When something happened, on the viewer's clock. */
    formatInstant: (at: Text): string =>
      at ? format.moment(at, { day: "numeric", month: "short", hour: "2-digit", minute: "2-digit", fallback: at }) : "",
    daysToShow(days: number | null): string {
      if (days === null) return t("list.noDate");
      if (days < 0) return t("list.showPassed");
      return days ? t("list.daysToShow", { count: days }) : t("list.showToday");
    },
    /** A role is one of the usual ones, or in somebody's own words. */
    roleLabel(role: Text): string {
      if (!role) return t("contacts.noRole");
      const same = (text: string) => wordsOf(text) === wordsOf(role.trim());
      const known = ROLES.find((key) => same(key) || same(t(`roles.${key}`)));
      return known ? t(`roles.${known}`) : role;
    },
    roleLabels: ROLES.map((key) => t(`roles.${key}`)),
    sectionStatusLabel: (status: string) => t(`sectionStatus.${status}`),
    advanceStatusLabel: (status: string) => t(`advanceStatus.${status}`),
  };
}
