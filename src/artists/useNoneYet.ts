import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { titled } from "@/kit/values/sentences";
import { useWorkspace } from "@/workspace/useWorkspace";

/** What a field that offers an event's acts or stages says while there are none: "No stages yet. Add them under Stages." */
export function useNoneYet() {
  const { t } = useTranslation("eventManagement");
  const { participant, sectionName } = useWorkspace();
  const participants = useFormat().inSentence(participant.plural);
  return (section: "artists" | "stages", rows: unknown[]): string | undefined =>
    rows.length
      ? undefined
      : titled(t(`${section}.none`, { participants }), t("addUnder", { section: sectionName(section) }));
}
