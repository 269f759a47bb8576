import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";

type Text = string | null | undefined;

interface NamedPart {
  kind: string;
  title?: Text;
  /** "theirs", or whose day sheet it is. */
  sheetScope?: Text;
  dayDate?: Text;
}

/** The texts of packs, also on the page that a person's link opens. */
export function useDocumentPackLabels() {
  const { t } = useTranslation("eventDocumentPacks");
  const format = useFormat();
  const dayLabel = (day: Text) => format.shortDay(day?.slice(0, 10), { fallback: day ?? "" });
  return {
    t,
    dateTimeLabel: (moment: Text) =>
      format.moment(moment, { day: "numeric", month: "short", hour: "2-digit", minute: "2-digit", fallback: "" }),
    dayLabel,
    audienceLabel: (audience: string) => t(`audiences.${audience}`),
    kindLabel: (kind: string) => t(`kinds.${kind}`),
    /** `names` are those of the part's file, and of the team or stage whose day sheet it is. */
    partLabel(part: NamedPart, names: { file?: Text; scope?: Text } = {}): string {
      if (part.kind !== "day_sheet")
        return part.title || (part.kind === "file" && names.file) || t(`parts.${part.kind}`);
      const sheet =
        part.sheetScope === "theirs" ? t("parts.sheetTheirs") : t("parts.sheetOf", { name: names.scope ?? "" });
      return part.dayDate ? t("parts.sheetOnDay", { sheet, day: dayLabel(part.dayDate) }) : sheet;
    },
  };
}
