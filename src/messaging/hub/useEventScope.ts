import { useTranslation } from "react-i18next";
import { useDistinctNames } from "@/kernel/events/namesakes";

/** The event that a message is about, with its day where others have its name. */
export function useEventScope(): (event: { id: string; name: string } | null) => string {
  const { t } = useTranslation("messaging");
  const distinctName = useDistinctNames();
  return (event) => (event && distinctName({ id: event.id, displayName: event.name })) || t("list.allFans");
}
